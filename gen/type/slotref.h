#pragma once

#include "gen/holders/cenum.h"

class IObject;
class Slot;

// Refers by name to a slot of a type that isn't at hand yet. The objects that are passed may be of several
// kinds of one family (cmap.h). A kind that lacks the slot has no value there; a name that no kind of the
// family has is a wrong declaration.
class ASlotRef {
public:
    explicit ASlotRef(const char* name = nullptr) : name(name) {}

    Slot* lookupSlot(IObject* object) const;     // null: the object's kind lacks the slot
    const void* memberIn(IObject* object) const; // likewise
    template<class T> const T& valueIn(IObject* object) const {
        static const T none{};
        const void* value = memberIn(object);
        return value ? *static_cast<const T*>(value) : none;
    }

    const char* name;             // null: `slot` was given, and not its name
    mutable Slot* slot = nullptr; // the slot that was found last
};

// A predicate on an object: `inner` holds for the value of the object's slot of that name. It fails for an
// object whose kind lacks the slot.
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
