#pragma once

#include "gen/type/ctype.h"

// The base of queries and actions, which bundle several types: the type itself declares the arguments, and
// further types declare what comes back. The calls below go to the type itself until reply() or status()
// switches them to one of the further types.
template<class Kind> class CCompoundType : public CTypeAtPath<Kind> {
public:
    Kind& add(Slot& slot) { return after(target->add(slot)); }
    Kind& add(bool present, Slot& slot) { return after(target->add(present, slot)); }
    Kind& add(SlotCondition& condition) { return after(target->add(condition)); }
    Kind& add(const SlotList& list) { return after(target->add(list)); }
    template<class SlotOrName> Kind& name(const char* objectTitle, SlotOrName slot, const char* prefix) {
        return after(target->name(objectTitle, slot, prefix));
    }
    Kind& iconOn(const char* slotName) { return after(target->iconOn(slotName)); }
    Kind& icon(const void* module, int resourceId, unsigned key) {
        return after(target->icon(module, resourceId, key));
    }
    Kind& icon(int resourceId, unsigned key) { return after(target->icon(resourceId, key)); }
    Kind& icons(CIconList& list) { return after(target->icons(list)); }

protected:
    Kind& goOnWith(CType* part) { return after(*(target = part)); }

private:
    Kind& after(CType&) { return static_cast<Kind&>(*this); }

    CType* target = this;
};
