#include "gen/type/ctype.h"

#include "base/check.h"
#include "base/log.h"
#include "base/predicate.h"
#include "gen/holders/iconlist.h"
#include "gen/type/alltypes.h"
#include "gen/type/condition.h"
#include "gen/type/genericpacker.h"
#include "gen/type/record.h"
#include "gen/type/slotlist.h"
#include "wtk/drawing/drawingobjects.h"

static bool isNamed(const char* name, const char* wanted) { return name && std::strcmp(name, wanted) == 0; }

// Like check(), but first logs the name of the slot, type or condition that is wrong.
static void checkDeclared(bool holds, const char* before, const char* name, const char* after,
                          unsigned line = __builtin_LINE()) {
    if (!holds) cout << before << " <" << (name ? name : "") << "> " << after << endl;
    check(holds, __builtin_FILE(), line);
}

static vector<CType*>& realizedTypes() {
    static auto& types = *new vector<CType*>;
    return types;
}

const vector<CType*>& getAllTypes() { return realizedTypes(); }

CType& ctype() { return declare<CType>(); }

CType::CType() : layout(sizeof(RecordObject)) {}
CType::~CType() = default;

// Declaring

CType& CType::inherit(CType* realizedBase) {
    check(slots.empty() && conditions.empty());
    checkDeclared(realizedBase->realized, "type", realizedBase->typeName,
                  "is inherited before it is realized");
    base = realizedBase;
    slots = base->slots;
    routerPath = base->routerPath;
    return *this;
}

CType& CType::add(Slot& added) {
    checkDeclared(added.index == Slot::noIndex, "slot", added.name, "is added twice");
    const Slot* replaced = added.override ? slot(added.label()) : nullptr;
    checkDeclared(replaced || !added.override, "slot", added.name, "overrides nothing");
    added.index = replaced ? replaced->index : slots.size();
    slots.push_back(&added);
    return *this;
}

CType& CType::add(bool present, Slot& added) { return present ? add(added) : *this; }

CType& CType::add(SlotCondition& added) {
    conditions.push_back(&added);
    return *this;
}

CType& CType::add(const SlotList& list) {
    for (Slot* each : list.slots) add(*each);
    for (SlotCondition* each : list.conditions) add(*each);
    return *this;
}

CType& CType::name(const char* objectTitle, Slot* naming, const char* prefix) {
    title = objectTitle;
    nameSlot = naming;
    if (naming && prefix) namePrefix = prefix;
    if (naming && naming->index == Slot::noIndex) add(*naming);
    return *this;
}

CType& CType::name(const char* objectTitle, const char* slotName, const char* prefix) {
    Slot* naming = slotName ? slot(slotName) : nullptr;
    if (slotName && !naming) refuseDeclaration({"non existing name slot for ", objectTitle, ": ", slotName});
    return name(objectTitle, naming, prefix);
}

CType& CType::alias(const char* slotName) {
    aliasSlot = slot(slotName);
    if (!aliasSlot) refuseDeclaration({"non existing alias slot: ", slotName});
    return *this;
}

CType& CType::treeOn(const char* slotName) {
    treeSlotName = slotName;
    return *this;
}

CType& CType::iconOn(const char* slotName) {
    iconSlotName = slotName;
    return *this;
}

CType& CType::icon(const void* module, int resourceId, unsigned key) {
    if (!iconList) iconList = &createIconList();
    iconList->add(module, resourceId, key);
    return *this;
}

CType& CType::icon(int resourceId, unsigned key) { return icon(getModule(), resourceId, key); }

CType& CType::icons(CIconList& list) {
    check(!iconList);
    iconList = &list;
    return *this;
}

CType& CType::color(const char* conditionName, int colour) {
    colourRules.push_back({conditionName, nullptr, colour});
    return *this;
}

void CType::titleAfterType() {
    if (!title && !nameSlot) title = typeName;
}

// For the type's slots

void CType::allocate(Slot* placed, unsigned size, unsigned alignment, bool init, bool release) {
    if (placed != realizing) placed->partOf = realizing;
    if (!placed->override) return layout.place(placed, size, alignment, init, release);
    Slot* replaced = slots[placed->index];
    checkDeclared(replaced->size == size, "slot", placed->name, "overrides one of another kind");
    layout.placeOver(placed, replaced, init, release);
}

void CType::registerSlot(Slot* moved, bool readOnlySlot, bool optional) {
    if (!packer) return;
    checkDeclared(moved->binder || moved->override || moved->parent, "slot", moved->name, "has no id");
    if (moved->parent && !moved->parent->packChildren()) return;
    if (moved->binder) packer->addSlot(moved, readOnlySlot, optional);
}

void CType::addChild(Slot* parent, Slot* child) {
    if (!child->name) child->name = parent->name;
    child->parent = parent;
    add(*child);
}

Slot* CType::slot(const char* slotName) {
    for (Slot* each : slots)
        if (each && isNamed(each->name, slotName) && !each->isAlias()) return each;
    return nullptr;
}

SlotCondition* CType::condition(const char* conditionName) const {
    for (SlotCondition* each : conditions)
        if (isNamed(each->name, conditionName)) return each;
    return nullptr;
}

SlotCondition& CType::readOnlyCondition() {
    if (!roCondition) add(*(roCondition = &scond("ro")));
    return *roCondition;
}

void CType::shareMember(Slot* aliasSlot, Slot* target) {
    check(target);
    aliasSlot->offset = target->offset;
}

void CType::addGenerated(Slot* generated) { addGenerated(generated, nullptr); }

void CType::addGenerated(Slot* generated, Slot* source) {
    if (packer) packer->addGenerated(generated, source);
}

void CType::addFlagSlot(Slot* marking) { flagSlots.push_back(marking); }

// Realizing

void CType::realize() {
    if (base) takeFromBase();
    if (routerPath) packer = new GenericPacker(base ? base->packer.get() : nullptr);
    // Both lists may grow during this loop: containers add their children, and slots may add conditions.
    for (unsigned i = base ? base->slots.size() : 0; i < slots.size(); ++i) realizeSlot(i);
    for (unsigned i = base ? base->conditions.size() : 0; i < conditions.size(); ++i) {
        conditions[i]->index = i;
        conditions[i]->resolve(*this);
    }
    resolveNames();
    if (base) paneColumns = std::max(paneColumns, base->paneColumns);
    realized = true;
    realizedTypes().push_back(this);
}

void CType::takeFromBase() {
    layout = base->layout;
    if (!nameSlot && !title) {
        nameSlot = base->nameSlot;
        title = base->title;
    }
    if (!treeSlotName) treeSlotName = base->treeSlotName;
    if (!attrConditionName) attrConditionName = base->attrConditionName;
    conditions.insert(conditions.begin(), base->conditions.begin(), base->conditions.end());
}

void CType::realizeSlot(unsigned position) {
    Slot* own = slots[position];
    if (own->condName) {
        own->cond = condition(own->condName);
        if (!own->cond)
            refuseDeclaration(
                {"ERRROR: could not find cond <", own->condName, ">", " for <", own->name, ">"});
    } else if (own->parent) {
        own->cond = own->parent->cond;
    }
    realizing = own;
    own->realize(this);
    if (own->override && !own->hidden) slots[own->index] = std::exchange(slots[position], nullptr);
}

// What a slot with that tag must hold; null for a tag that is no StandardAttribute.
static const member_type* typeOfAttribute(int tag) {
    switch (tag) {
    case enabledAttribute:
    case dynamicAttribute:
    case invalidAttribute:
    case presetAttribute:
        return mbr_type<bool>();
    case commentAttribute:
        return mbr_type<string>();
    case subtypeAttribute:
        return mbr_type<unsigned>();
    case aboutAttribute:
        return mbr_type<vector<string>>();
    default:
        return nullptr;
    }
}

// An option (sopt) without an id moves its value's field, and so carries the attribute for it.
bool CType::carriesItsTag(Slot& tagged) const {
    const member_type* const wanted = tagged.binder ? typeOfAttribute(tagged.tag) : nullptr;
    const auto holds = [&](Slot* slot) {
        const bool isValue = slot == &tagged || (slot && slot->parent == &tagged && !tagged.packChildren());
        return isValue && slot->getMbr().type == wanted;
    };
    return !wanted || std::any_of(slots.begin(), slots.end(), holds);
}

void CType::resolveNames() {
    auto numberSlot = [this](const char* slotName) {
        Slot* found = slotName ? slot(slotName) : nullptr;
        checkDeclared(found || !slotName, "slot", slotName, "does not exist");
        checkDeclared(!found || found->size == sizeof(unsigned), "slot", slotName, "holds no number");
        return found;
    };
    auto namedCondition = [this](const char* conditionName) {
        SlotCondition* found = conditionName ? condition(conditionName) : nullptr;
        checkDeclared(found || !conditionName, "cond", conditionName, "does not exist");
        return found;
    };
    for (Slot* each : slots) {
        if (!each) continue;
        if (!aliasSlot && each->tag == commentAttribute) aliasSlot = each;
        checkDeclared(carriesItsTag(*each), "slot", each->name,
                      "has the tag of an attribute of another type");
    }
    iconSlot = numberSlot(iconSlotName);
    treeSlot = numberSlot(treeSlotName);
    attrCondition = namedCondition(attrConditionName);
    for (ColourRule& rule : colourRules) rule.condition = namedCondition(rule.conditionName);
}

bool CType::isAvailable() const { return !predicate || predicate->test(nullptr); }

IPacker* CType::getPacker() const { return packer; }
