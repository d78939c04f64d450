#include "gen/type/record.h"

#include "api/object/savechange.h"
#include "base/check.h"
#include "base/textattrs.h"
#include "gen/holders/iconlist.h"
#include "gen/type/condition.h"
#include "gen/type/ctype.h"

IObject* CType::create() { return new (::operator new(layout.size())) RecordObject(this); }

unsigned CType::setValues(IObject* record, const unsigned char* bytes, unsigned count) {
    check(layout.isPlain());
    const unsigned taken = std::min<unsigned>(count, layout.size() - sizeof(RecordObject));
    std::copy_n(bytes, taken, reinterpret_cast<unsigned char*>(record) + sizeof(RecordObject));
    return taken;
}

RecordObject::RecordObject(CType* type) : type(type) { type->layout.construct(this); }

RecordObject::~RecordObject() { type->layout.destroy(this); }

void RecordObject::setToDefaults() {
    endChanges(this);
    type->layout.destroy(this);
    type->layout.construct(this);
}

IBase* RecordObject::createWindow() { return type->createWindow(this, false); }
string RecordObject::getSubtype() { return type->getSubtype(this); }
bool RecordObject::canClone() { return type->canClone(); }
bool RecordObject::canRemove() { return type->canRemove(); }
IPacker* RecordObject::getPacker() { return type->getPacker(); }

string RecordObject::toString() { return type->nameSlot ? type->nameSlot->toString(this) : string(); }

string RecordObject::getName() {
    const string title = type->title ? type->title : "";
    if (!type->nameSlot) return title;
    if (type->nameSlot->isOmitted(this)) return {};
    return hasID() ? title + " <" + toString() + ">" : "New " + title;
}

string RecordObject::getAlias() {
    Slot* slot = type->aliasSlot;
    return slot && hasID() && !slot->isOmitted(this) ? slot->toString(this) : string();
}

void RecordObject::addFlagsOf(const CType* declaring, vector<IFlag*>& flags) {
    if (declaring->base) addFlagsOf(declaring->base, flags);
    for (Slot* slot : declaring->flagSlots) slot->addFlags(flags, this);
}

IIcon* RecordObject::getIcon() {
    const CType* declaring = type;
    while (declaring && !declaring->iconList) declaring = declaring->base;
    if (!declaring) return nullptr;
    Slot* keySlot = declaring->iconSlot;
    if (keySlot) keySlot->generate(this);
    return declaring->iconList->lookup(keySlot ? keySlot->valueIn<unsigned>(this) : 0);
}

Color RecordObject::getColor() {
    for (const auto& rule : type->colourRules)
        if (rule.condition->holdsAny(this)) return Color(COLORREF(rule.colour));
    return IObject::getColor();
}

unsigned RecordObject::getAttrs() {
    return type->attrCondition && type->attrCondition->holdsAny(this) ? italicAttrs : plainAttrs;
}

unsigned RecordObject::getParentID() {
    return type->treeSlot ? type->treeSlot->valueIn<unsigned>(this) : noID;
}
