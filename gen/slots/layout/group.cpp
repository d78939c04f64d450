#include "gen/slots/layout/group.h"

#include <cstring>

#include "api/packer/field.h"
#include "gen/slots/compound/tuple.h"
#include "gen/slots/kit/neighbours.h"
#include "gen/slots/kit/valueslot.h"
#include "gen/slots/single/choice.h"
#include "gen/type/views.h"
#include "ui/columns/columns.h"
#include "ui/objwin/iobjectpane.h"

SGroup& sgroup(const char* name) { return declareSlot<SGroup>(name); }

SGroup& SGroup::id(nv::bool_id field) { return bound(*this, createBoolField(getMbr(), field)); }

SGroup& SGroup::add(ASlot& slot) {
    members.push_back(&slot);
    return *this;
}

SGroup& SGroup::add(bool present, ASlot& slot) { return present ? add(slot) : *this; }

SGroup& SGroup::key(const char* memberName) {
    for (ASlot* slot : members)
        if (slot->name && !std::strcmp(slot->name, memberName)) {
            keys.push_back(slot);
            return *this;
        }
    refuseDeclaration({"no sgroup slot for key ", memberName});
}

void SGroup::realize(SlotMaster* master) {
    formPart = FormPart::row;
    master->allocateFor<bool>(this, false);
    if (binder) master->registerSlot(this, false, false);
    for (ASlot* slot : members) master->addChild(this, slot);
}

member SGroup::getMbr() { return {offset, mbr_type<bool>()}; }

void SGroup::copy(void* to, const void* from) { valueIn<bool>(to) = valueIn<bool>(from); }

string SGroup::toString(void* record) {
    if (members.empty() || (binder && !valueIn<bool>(record))) return {};
    return members[0]->toString(record);
}

// An senum's convertor calls every named value "set", even a name for "nothing" such as "unlimited". So where
// the senum has an otherSlot, that slot's convertor judges whether the key has a value.
static void addTriggers(CollapsibleSection* section, Slot* key, void* record) {
    if (auto* tuple = dynamic_cast<STuple*>(key)) {
        for (Slot* part : tuple->children) addTriggers(section, part, record);
        return;
    }
    auto* choice = dynamic_cast<SEnum*>(key);
    IConvertor* judge = (choice && choice->otherSlot ? choice->otherSlot : key)->getConvertor();
    if (judge) section->addTrigger(judge, key->shownIn(record));
}

void SGroup::addView(IObjectPane* pane, void* record, bool readOnly, Views& views) {
    CollapsibleSection* section = pane->addSection(label(), binder ? &valueIn<bool>(record) : nullptr);
    views.add(this, section);
    if (readOnly) section->setEnabled(false);
    for (ASlot* slot : members) {
        if (slot->isOmitted(record)) continue;
        const bool locked = isLocked(slot, record, readOnly);
        if (IView* view = slot->createView(pane, record, locked, views))
            section->addView(view, slot->unit && !slot->readOnly && !locked ? slot->unit : "");
    }
    for (ASlot* slot : keys) addTriggers(section, slot, record);
}

void SGroup::addColumn(ITablePane* pane) {
    if (width == noColumn) return;
    struct Shown {
        ASlot* slot;
        Reference<IColumn> column;
    };
    vector<Shown> all;
    for (ASlot* slot : members)
        if (IColumn* column = slot->name && !slot->isOmitted(nullptr) ? slot->createColumn() : nullptr)
            all.push_back({slot, column});

    const string prefix = name && all.size() > 1 ? string(name) + "/" : string();
    for (const auto& [slot, column] : all)
        slot->addColumnAs(pane, binder ? createGuardedColumn(getMbr(), column) : column.get(),
                          prefix + slot->name);
}
