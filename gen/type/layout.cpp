#include "gen/type/layout.h"

#include "gen/type/slot.h"

static unsigned roundUp(unsigned number, unsigned step) { return (number + step - 1) / step * step; }

static void eraseFirst(vector<Slot*>& slots, Slot* slot) {
    Slot** found = std::find(slots.begin(), slots.end(), slot);
    if (found != slots.end()) slots.erase(found);
}

void RecordLayout::place(Slot* slot, unsigned size, unsigned alignment, bool init, bool release) {
    slot->offset = roundUp(end, alignment);
    slot->size = size;
    end = slot->offset + size;
    widestAlignment = std::max(widestAlignment, alignment);
    enter(slot, init, release);
}

void RecordLayout::placeOver(Slot* slot, Slot* replaced, bool init, bool release) {
    slot->offset = replaced->offset;
    slot->size = replaced->size;
    // A hidden slot that overrides doesn't take the replaced slot's place in CType::slots, so the member may
    // by now belong to another slot than `replaced`. Hence the search by offset.
    for (Slot* earlier : vector<Slot*>(placed)) {
        if (earlier->offset != slot->offset) continue;
        for (vector<Slot*>* list : {&placed, &initSlots, &releaseSlots}) eraseFirst(*list, earlier);
    }
    enter(slot, init, release);
}

void RecordLayout::enter(Slot* slot, bool init, bool release) {
    placed.push_back(slot);
    if (init) initSlots.push_back(slot);
    if (release) releaseSlots.push_back(slot);
}

unsigned RecordLayout::stride() const { return roundUp(std::max(end, 1u), widestAlignment); }

void RecordLayout::construct(void* record) const {
    std::memset(static_cast<char*>(record) + start, 0, end - start);
    for (Slot* slot : initSlots) slot->ctor(record);
}

void RecordLayout::destroy(void* record) const {
    for (Slot* slot : releaseSlots) slot->dtor(record);
}

void RecordLayout::copy(void* to, const void* from) const {
    for (Slot* slot : placed) slot->copy(to, from);
}
