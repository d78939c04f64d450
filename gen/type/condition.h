#pragma once

#include "base/vector.h"

class CType;
class Predicate;
class Slot;

// Says when slots apply to an object. A condition holds while all its terms pass, or while its alternative
// (orOn) holds. Slots, colours and filters refer to a condition of their own type by name; the name is looked
// up when the type is realized.
//
// With omitUnless or readOnlyUnless a condition is decided once, when a form is built. With neither it is
// "live": the form follows what the user edits, and disables or hides the views of the condition's slots.
class SlotCondition {
public:
    struct Term {
        const char* slotName = nullptr;
        Slot* slot = nullptr; // null: the predicate asks about the router or the client
        const char* ownerName = nullptr;
        Slot* owner = nullptr; // a slot, such as sstatus, that holds `slot` in a record of its own
        Predicate* predicate = nullptr;
    };

    explicit SlotCondition(const char* name) : name(name) {}

    // Each `on` adds a term: about the router or the client, about a slot's value, or about the value of a
    // slot that lies in the slot `ownerName`.
    SlotCondition& on(Predicate* predicate);
    SlotCondition& on(Slot* slot, Predicate* predicate);
    SlotCondition& on(const char* slotName, Predicate* predicate);
    SlotCondition& on(const char* ownerName, const char* slotName, Predicate* predicate);
    SlotCondition& orOn(const char* conditionName);

    void resolve(CType& type);

    // With a null record only the terms before the first term on a slot are tested; the rest count as passed.
    bool holds(const void* record) const; // tests the condition's own terms, not its alternatives
    // These look at the alternatives too.
    bool holdsAny(const void* record) const;
    bool omits(const void* record) const; // a condition with omitUnless fails
    bool locks(const void* record) const; // a condition with readOnlyUnless fails
    bool isLive() const;
    bool hasOmit() const;

    bool isDecidedOnce() const { return omitUnless || readOnlyUnless; } // ignores the alternatives

    const char* const name;
    // Where the condition fails, its slots have no view, aren't sent, and give the object no name or alias.
    bool omitUnless = false;
    bool readOnlyUnless = false; // where the condition fails, the views of its slots are read-only
    // A live condition hides the views instead of disabling them, and does so in a read-only form too.
    bool hideViews = false;
    // While a live condition fails, the values of its slots go back to the router as they came. Without this,
    // the optional values among them are unset when the form is saved.
    bool keepsValues = false;

    vector<Term> terms;
    unsigned index = 0;           // among its type's conditions
    const char* orName = nullptr; // the name of the alternative, as given to orOn
    SlotCondition* orCondition = nullptr;
};

SlotCondition& scond(const char* name);
