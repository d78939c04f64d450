#include "gen/type/condition.h"

#include "base/predicate.h"
#include "gen/type/ctype.h"

SlotCondition& scond(const char* name) { return declare<SlotCondition>(name); }

SlotCondition& SlotCondition::on(Predicate* predicate) { return on(nullptr, nullptr, predicate); }

SlotCondition& SlotCondition::on(Slot* slot, Predicate* predicate) {
    terms.push_back({.slot = slot, .predicate = predicate});
    return *this;
}

SlotCondition& SlotCondition::on(const char* slotName, Predicate* predicate) {
    return on(nullptr, slotName, predicate);
}

SlotCondition& SlotCondition::on(const char* ownerName, const char* slotName, Predicate* predicate) {
    terms.push_back({.slotName = slotName, .ownerName = ownerName, .predicate = predicate});
    return *this;
}

SlotCondition& SlotCondition::orOn(const char* conditionName) {
    orName = conditionName;
    return *this;
}

void SlotCondition::resolve(CType& type) {
    auto require = [this](auto* found, const char* what, const char* wanted) {
        if (!found) refuseDeclaration({"no ", what, " <", wanted, "> found for cond <", name, ">"});
        return found;
    };
    for (Term& term : terms) {
        if (!term.slotName) continue;
        if (term.ownerName) term.owner = require(type.slot(term.ownerName), "owner slot", term.slotName);
        term.slot = require(term.owner ? term.owner->lookupSlot(term.slotName) : type.slot(term.slotName),
                            "slot", term.slotName);
    }
    if (orName) orCondition = require(type.condition(orName), "cond", orName);
}

bool SlotCondition::holds(const void* record) const {
    for (const Term& term : terms) {
        if (term.slot && !record) return true;
        const void* holder = term.owner ? term.owner->remap(const_cast<void*>(record)) : record;
        if (!term.predicate->test(term.slot ? term.slot->memberIn(holder) : nullptr)) return false;
    }
    return true;
}

// Whether the test holds for the condition or for one of its alternatives.
template<class Test> static bool anyOf(const SlotCondition* chain, Test test) {
    for (; chain; chain = chain->orCondition)
        if (test(*chain)) return true;
    return false;
}

bool SlotCondition::holdsAny(const void* record) const {
    return anyOf(this, [=](auto& each) { return each.holds(record); });
}

bool SlotCondition::omits(const void* record) const {
    return anyOf(this, [=](auto& each) { return each.omitUnless && !each.holds(record); });
}

bool SlotCondition::locks(const void* record) const {
    return anyOf(this, [=](auto& each) { return each.readOnlyUnless && !each.holds(record); });
}

bool SlotCondition::isLive() const {
    return anyOf(this, [](auto& each) { return !each.isDecidedOnce(); });
}

bool SlotCondition::hasOmit() const {
    return anyOf(this, [](auto& each) { return each.omitUnless; });
}
