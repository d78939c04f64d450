/*
 * Turns a field of a record into letters in front of its table row, and into filters of the table.
 * Each slot registers itself with its type in realize, as a flag slot, and addFlags then picks for
 * one record among flags that were made beforehand: SFlag makes them in realize, SNumFlag already
 * in add(). So addFlags must not run on an SFlag before realize.
 */
#include "gen/slots/status/flag.h"

#include <algorithm>
#include <cctype>

#include "gen/type/ctype.h"
#include "ui/tablepane/itablepane.h"
#include "values/filters/filters.h"
#include "wtk/widget/iflag.h"

static string filterNameOf(string text) {
    // The cast matters: toupper is undefined for a negative char, which a letter outside ASCII can
    // be.
    if (!text.empty()) text[0] = char(std::toupper(static_cast<unsigned char>(text[0])));
    return text;
}

SFlag& sflag(const char* name, char letter) { return declareSlot<SFlag>(name, letter); }

// A read-only, optional slot is reset before each load, so a message without the field removes the letter.
SFlag::SFlag(char letter) : letter(letter) { readOnly = optional = true; }
SFlag::~SFlag() = default;

SFlag& SFlag::id(nv::bool_id field) { return bound(*this, createBoolField(getMbr(), field)); }
SFlag& SFlag::idInv(nv::bool_id field) { return bound(*this, createInvBoolField(getMbr(), field)); }
SFlag& SFlag::id(nv::u32_id field, unsigned value) {
    return bound(*this, createFlagField(getMbr(), field, value));
}

void SFlag::realize(SlotMaster* master) {
    AValueSlot::realize(master);
    master->getType()->addFlagSlot(this);
    // The group travels as the flag's number, by which addFlags sees that a letter of the same
    // group is there already.
    onFlag = createFlag(letter, label(), Color(0, 0, 0), int(group));
    if (!group) offFlag = createFlag(0, label(), Color(180, 180, 180), 0);
}

// Adds a filter, not a column. Its "yes" finds the rows that show the letter.
void SFlag::addColumn(ITablePane* pane) {
    pane->insertColumn(filterNameOf(label()), inverted ? invBoolFilter(getMbr()) : boolFilter(getMbr()));
}

void SFlag::addFlags(vector<IFlag*>& flags, void* record) {
    // With inverted set, a stored false gives false != true, so the letter shows. The initial
    // value equals inverted, so a fresh record shows no letter.
    const bool isSet = valueOf(record) != inverted;
    const auto isOfGroup = [this](IFlag* flag) { return flag->getNumber() == int(group); };
    // Without a group the slot adds exactly one flag to every row, which keeps the letters of
    // later slots aligned. A grouped slot adds one or none, and the order in which the slots are
    // asked decides which of them wins.
    if (!group)
        flags.push_back(isSet ? onFlag : offFlag);
    else if (isSet && std::none_of(flags.begin(), flags.end(), isOfGroup))
        flags.push_back(onFlag);
}

SNumFlag& snumflag() { return declare<SNumFlag>(); }

SNumFlag::SNumFlag() { readOnly = true; }
SNumFlag::~SNumFlag() = default;

SNumFlag& SNumFlag::id(nv::u32_id field) { return bound(*this, createU32Field(getMbr(), field)); }

SNumFlag& SNumFlag::add(unsigned value, const char* text, char letter) {
    markers.push_back({createFlag(letter, text, Color(0, 0, 0), 0), value});
    return *this;
}

void SNumFlag::realize(SlotMaster* master) {
    AValueSlot::realize(master);
    master->getType()->addFlagSlot(this);
}

void SNumFlag::addColumn(ITablePane* pane) {
    for (const auto& [flag, value] : markers)
        pane->insertColumn(filterNameOf(flag->getText()), bitFilter(getMbr(), value));
}

// The first marker with the record's number wins, so of a value that was added twice only the
// first letter shows. A number without a marker adds nothing, not even a blank.
void SNumFlag::addFlags(vector<IFlag*>& flags, void* record) {
    for (const auto& [flag, value] : markers)
        if (value == valueOf(record)) return flags.push_back(flag);
}
