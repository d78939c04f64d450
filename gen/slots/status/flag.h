#pragma once

#include "gen/slots/kit/valueslot.h"

// A menu's own letters in front of a row, after the standard letters. Only the router sets them. A table can
// be filtered by each letter.

// A letter that shows while its field is true. A message without the field takes it away.
class SFlag : public AValueSlot<bool, ASlot> {
public:
    explicit SFlag(char letter);
    ~SFlag() override;

    SFlag& id(nv::bool_id field);
    SFlag& idInv(nv::bool_id field);             // true while the field is false
    SFlag& id(nv::u32_id field, unsigned value); // true while the number is exactly this

    void realize(SlotMaster* master) override;
    void addColumn(ITablePane* pane) override;
    void addFlags(vector<IFlag*>& flags, void* record) override;

    unsigned group = 0; // not 0: of the flags in the same group, only the first that is set shows
    char letter;
    bool inverted = false; // the letter shows while the value is false

private:
    bool initial() override { return inverted; }

    Reference<IFlag> onFlag;
    Reference<IFlag> offFlag; // a blank that keeps the letter's place; null for a flag in a group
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
