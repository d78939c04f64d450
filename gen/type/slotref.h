#pragma once

#include "gen/holders/cenum.h"

class IObject;
class Slot;

// Names a slot of a type that isn't at hand yet. The first object tells the type, and the slot is kept: one
// reference serves the objects of one type and of the kinds that inherit from it.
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

// A predicate on an object: `inner` holds for the value of its slot.
Predicate* pslot(const char* name, Predicate* inner);

// Value lists that read slots of the object in a form, as those of formenums.h.

// The object brings its own list, in two slots: one with numbers and one with as many texts. Tables get none.
struct slotenum {
    const char* values;
    const char* names;
};

// The base's list, where a value's tooltip is its sum with the number in the slot, unless that is 0.
struct offsetenum {
    offsetenum(ValueList base, const char* slot) : base(base.holder), slot(slot) {}

    CEnum* base;
    const char* slot;
};

CEnum* cenum(const slotenum& list);
CEnum* cenum(const offsetenum& list);
