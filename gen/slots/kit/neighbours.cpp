#include "gen/slots/kit/neighbours.h"

#include "gen/type/condition.h"
#include "gen/type/ctype.h"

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

bool isLocked(const Slot* slot, const void* record, bool readOnlyForm) {
    return readOnlyForm || (slot->cond && slot->cond->locks(record));
}
