#pragma once

#include "gen/holders/cenum.h"

class IObject;
class Slot;

// Refers by name to a slot of a type that isn't at hand yet. The slot is looked up in the type of the first
// object that is passed, and then remembered. So one ASlotRef serves only the objects of one type and of the
// kinds that inherit from that type.
class ASlotRef {
public:
    explicit ASlotRef(const char* name = nullptr) : name(name) {}

    Slot* lookupSlot(IObject* object) const; // a type without that slot is a wrong declaration
    const void* memberIn(IObject* object) const;
    template<class T> const T& valueIn(IObject* object) const {
        return *static_cast<const T*>(memberIn(object));
    }

    const char* name;
    mutable Slot* slot = nullptr;
};

// A predicate on an object: `inner` holds for the value of the object's slot of that name.
Predicate* pslot(const char* name, Predicate* inner);

// Value lists that read slots of the object in a form. They work like the lists of gen/holders/formenums.h.

// The object brings its own list, in the two slots named here: `values` holds the numbers, and `names` as
// many texts. In tables the list is empty.
struct slotenum {
    const char* values;
    const char* names;
};

// The list of `base`, with a tooltip for each value: the value plus the number in the object's slot. There
// are no tooltips while that number is 0.
struct offsetenum {
    offsetenum(ValueList base, const char* slot) : base(base.holder), slot(slot) {}

    CEnum* base;
    const char* slot;
};

CEnum* cenum(const slotenum& list);
CEnum* cenum(const offsetenum& list);
