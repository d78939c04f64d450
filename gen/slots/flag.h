#pragma once

#include "gen/slots/valueslot.h"

// A menu's own letters in front of a row, behind the standard ones. The router alone sets them; a table can
// be filtered by each.

// A letter that shows while its field is true. A message without the field takes it away.
class SFlag : public AValueSlot<bool, ASlot> {
public:
    explicit SFlag(char letter);
    ~SFlag() override;

    SFlag& id(nv::bool_id field);
    SFlag& idInv(nv::bool_id field);
    SFlag& id(nv::u32_id field, unsigned value); // true while the number is exactly this

    void realize(SlotMaster* master) override;
    void addColumn(ITablePane* pane) override;
    void addFlags(vector<IFlag*>& flags, void* record) override;

    unsigned group = 0; // of the flags with one number above 0, only the first that is set shows
    char letter;
    bool inverted = false; // it shows while the value is false

private:
    bool initial() override { return inverted; }

    Reference<IFlag> onFlag;
    Reference<IFlag> offFlag; // keeps the letter's place; none in a group
};

SFlag& sflag(const char* name, char letter);

// A number with a letter for each of some values.
class SNumFlag : public AValueSlot<unsigned, ASlot> {
public:
    SNumFlag();
    ~SNumFlag() override;

    SNumFlag& id(nv::u32_id field);
    SNumFlag& add(unsigned value, const char* text, char letter);

    void realize(SlotMaster* master) override;
    void addColumn(ITablePane* pane) override;
    void addFlags(vector<IFlag*>& flags, void* record) override;

private:
    struct Marker {
        Reference<IFlag> flag;
        unsigned value;
    };
    vector<Marker> markers;
};

SNumFlag& snumflag();
