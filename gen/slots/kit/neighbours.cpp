/*
 * Resolves what one slot needs from others: slots and conditions by name, and the convertor and
 * lock state of a slot used as a part. A name that is null or unknown refuses the declaration, so
 * callers get a reference and need no check.
 */
#include "gen/slots/kit/neighbours.h"

#include "gen/type/condition.h"
#include "gen/type/ctype.h"
#include "values/kit/wrapper.h"

Slot& slotNamed(SlotMaster* master, const char* name, const char* asker) {
    Slot* slot = name ? master->slot(name) : nullptr;
    if (!slot) refuseDeclaration({"no slot <", name, "> found for ", asker});
    return *slot;
}

SlotCondition& conditionNamed(SlotMaster* master, const char* name, const char* asker) {
    SlotCondition* condition = name ? master->getType()->condition(name) : nullptr;
    if (!condition) refuseDeclaration({"no cond <", name, "> found for ", asker});
    return *condition;
}

namespace {

class ConditionalPart : public Wrapper {
public:
    explicit ConditionalPart(Slot* part) : Wrapper(part->getConvertor()), part(part) {}

    string toString(const void* value) override { return belongs(value) ? inner->toString(value) : string(); }
    bool isSet(const void* value) override { return belongs(value) && inner->isSet(value); }
    void setNoValue(void* value) override { inner->setNoValue(value); }
    bool hasTypedForm(const void* value) override { return inner->hasTypedForm(value); }

private:
    bool belongs(const void* value) const {
        // The condition is about the whole record, so its start is computed from the member's
        // address: with offset 24, a value at 1024 gives 1000. The value must therefore lie in its
        // record, not in a loose copy.
        return !part->isOmitted(static_cast<const char*>(value) - part->getMbr().offset);
    }

    Slot* const part;
};

bool isOnlyShown(Slot* part) {
    auto* const value = dynamic_cast<ASlot*>(part);
    auto* const text = dynamic_cast<ATextSlot*>(part);
    return (value && value->readOnly) || (text && !text->canBeTyped());
}

} // namespace

IConvertor* convertorOfPart(Slot* part) {
    IConvertor* text = part->getConvertor();
    if (!text) return nullptr;
    if (part->cond && part->cond->hasOmit()) text = new ConditionalPart(part);
    return text->takesText() && isOnlyShown(part) ? new ShownWrapper(text) : text;
}

// The slot's own readOnly isn't looked at here. The record is consulted only when the form itself
// isn't read-only.
bool isLocked(const Slot* slot, const void* record, bool readOnlyForm) {
    return readOnlyForm || (slot->cond && slot->cond->locks(record));
}
