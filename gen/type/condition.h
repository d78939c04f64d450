#pragma once

#include "base/vector.h"

class CType;
class Predicate;
class Slot;

// Says when slots apply to an object: while all its terms pass, or its alternative holds. Slots, colours and
// filters name a condition of their own type, which finds it when it is realized.
//
// With omitUnless or readOnlyUnless it is decided once, when a form is built. With neither it is live: the
// form follows what the user edits, and disables or hides the views of its slots.
class SlotCondition {
public:
    struct Term {
        const char* slotName = nullptr;
        Slot* slot = nullptr; // none: a question about the router or the client
        const char* ownerName = nullptr;
        Slot* owner = nullptr; // the container in whose own record the slot lies
        Predicate* predicate = nullptr;
    };

    explicit SlotCondition(const char* name) : name(name) {}

    SlotCondition& on(Predicate* predicate);
    SlotCondition& on(Slot* slot, Predicate* predicate);
    SlotCondition& on(const char* slotName, Predicate* predicate);
    SlotCondition& on(const char* ownerName, const char* slotName, Predicate* predicate);
    SlotCondition& orOn(const char* conditionName);

    void resolve(CType& type);

    // Without a record, the first term on a slot passes, and so do all behind it.
    bool holds(const void* record) const; // its own terms
    // These look at its alternatives too.
    bool holdsAny(const void* record) const;
    bool omits(const void* record) const;
    bool locks(const void* record) const;
    bool isLive() const;
    bool hasOmit() const;

    bool isDecidedOnce() const { return omitUnless || readOnlyUnless; } // itself, whatever its alternatives

    const char* const name;
    bool omitUnless = false;     // where it fails its slots have no view, aren't sent and name nothing
    bool readOnlyUnless = false; // where it fails their views are read-only
    bool hideViews = false;      // a live one hides them in place of disabling, also in a read-only form
    bool keepsValues = false;    // a live one leaves their values as they came; else options go off

    vector<Term> terms;
    unsigned index = 0; // among its type's conditions
    const char* orName = nullptr;
    SlotCondition* orCondition = nullptr;
};

SlotCondition& scond(const char* name);
