#include "gen/type/slotlist.h"

#include "gen/type/condition.h"

SlotList& slotList() { return declare<SlotList>(); }

SlotList& SlotList::add(Slot& slot) {
    slots.push_back(&slot);
    return *this;
}

SlotList& SlotList::add(SlotCondition& condition) {
    conditions.push_back(&condition);
    return *this;
}

SlotList& SlotList::add(const SlotList& other) {
    slots.insert(slots.end(), other.slots.begin(), other.slots.end());
    conditions.insert(conditions.end(), other.conditions.begin(), other.conditions.end());
    return *this;
}

SlotList SlotRow::gather(std::initializer_list<SlotRow> rows) {
    SlotList all;
    for (const SlotRow& row : rows) {
        if (row.slot) all.add(*row.slot);
        if (row.condition) all.add(*row.condition);
        if (row.list) all.add(*row.list);
    }
    return all;
}

void SlotRow::refuse(const Slot* misplaced) {
    refuseDeclaration({"slot <", misplaced->name, "> is of a kind that its container doesn't take"});
}

void SlotRow::refuse(const SlotCondition* misplaced) {
    refuseDeclaration({"cond <", misplaced->name, "> stands in a container that takes none"});
}
