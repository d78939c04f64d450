#pragma once

#include "gen/type/slot.h"

// Helpers for a slot that refers to other slots of its type, or holds other slots.

// These look a name up in the master. An unknown name is a wrong declaration, which is logged with `asker`.
Slot& slotNamed(SlotMaster* master, const char* name, const char* asker);
SlotCondition& conditionNamed(SlotMaster* master, const char* name, const char* asker);

// The parts of a slot that belong to the record: not those that their own conditions leave out.
template<class Part> vector<Part*> partsIn(const void* record, const vector<Part*>& all) {
    vector<Part*> parts;
    for (Part* part : all)
        if (!part->isOmitted(record)) parts.push_back(part);
    return parts;
}

// The part's convertor, for the text of the whole slot. Where the part doesn't belong to the record, it has
// no text and isn't set. A part that is only read takes no text, since it isn't sent.
IConvertor* convertorOfPart(Slot* part);

// Whether the slot's view of the record is read-only: the whole form is, or the slot's condition locks it.
bool isLocked(const Slot* slot, const void* record, bool readOnlyForm);
