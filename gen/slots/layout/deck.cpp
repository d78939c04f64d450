#include "gen/slots/layout/deck.h"

#include <cstring>
#include <string>

#include "api/object/iobject.h"
#include "base/contains.h"
#include "base/map.h"
#include "gen/slots/kit/neighbours.h"
#include "gen/type/condition.h"
#include "gen/type/ctype.h"
#include "gen/type/views.h"
#include "ui/columns/columns.h"
#include "ui/columns/guardcolumn.h"
#include "ui/objwin/iobjectpane.h"

namespace {

// Shows a page's column in the rows whose selector has one of the values.
class DeckColumn : public GuardColumn {
public:
    DeckColumn(IColumn* inner, const member& selector) : GuardColumn(inner), selector(selector) {}

    void addValues(const vector<unsigned>& more) { values.insert(values.end(), more.begin(), more.end()); }
    bool hasValue(void* row) override { return holds(row) && inner->hasValue(row); }

private:
    bool holds(void* row) override {
        if (const bool* flag = memberPtr<bool>(row, selector)) return contains(values, unsigned(*flag));
        const unsigned* value = memberPtr<unsigned>(row, selector);
        return value && contains(values, *value);
    }

    const member selector;
    vector<unsigned> values;
};

class ConditionPageColumn : public GuardColumn {
public:
    ConditionPageColumn(IColumn* inner, SlotCondition* condition)
        : GuardColumn(inner), condition(condition) {}

private:
    bool holds(void* row) override { return condition->holdsAny(row); }

    SlotCondition* const condition;
};

void addCase(DeckView* deck, DeckPaneDecl* page, bool isFlag) {
    if (page->paneCondition) {
        const auto holds = [](const void* object, void* condition) {
            return static_cast<SlotCondition*>(condition)->holdsAny(object);
        };
        deck->addCase(+holds, static_cast<void*>(page->paneCondition));
    } else if (page->predicate) {
        const auto accepts = [](const void* value, void* declared) {
            return static_cast<DeckPaneDecl*>(declared)->predicate(const_cast<void*>(value));
        };
        deck->addCase(+accepts, static_cast<void*>(page));
    } else if (isFlag) {
        const auto lists = [](const void* flag, void* declared) {
            return contains(static_cast<DeckPaneDecl*>(declared)->values,
                            unsigned(*static_cast<const bool*>(flag)));
        };
        deck->addCase(+lists, static_cast<void*>(page));
    } else {
        deck->addCase(page->values);
    }
}

// Whether every form puts the editor of the one slot below the other slot.
bool standsAfter(const Slot& edited, const Slot& slot) {
    const Slot* row = &edited;
    for (; row->parent; row = row->parent)
        if (row->condName) return false;
    return row->index > slot.index && !edited.hidden && !row->condName;
}

} // namespace

// Declaring

DeckPaneDecl& spane(std::initializer_list<unsigned> values) {
    auto& page = declare<DeckPaneDecl>();
    page.values = values;
    return page;
}

DeckPaneDecl& spane(bool (*predicate)(void*)) {
    auto& page = declare<DeckPaneDecl>();
    page.predicate = predicate;
    return page;
}

DeckPaneDecl& spane(const char* conditionName) {
    auto& page = declare<DeckPaneDecl>();
    page.conditionName = conditionName;
    return page;
}

SDeck& sdeck(const char* name) { return declareSlot<SDeck>(name); }

SDeck& SDeck::add(Slot& slot) {
    if (auto* page = dynamic_cast<DeckPaneDecl*>(&slot)) {
        panes.push_back(page);
    } else {
        if (panes.empty()) refuseDeclaration({"sdeck ", name, " has no pane for slot <", slot.name, ">"});
        panes.back()->slots.push_back(&slot);
    }
    return *this;
}

void SDeck::realize(SlotMaster* master) {
    formPart = name ? FormPart::innerTab : FormPart::row;
    if (selectorName) selector = &slotNamed(master, selectorName, "sdeck");
    if (selector && !byCondition && !parent && standsAfter(*selector, *this) &&
        master->getType()->namesObjects())
        refuseDeclaration({"sdeck ", name, " comes before the view of <", selectorName, ">"});
    for (DeckPaneDecl* page : panes) {
        if (page->conditionName ? selector || !byCondition : !selector)
            refuseDeclaration({"sdeck ", name, " needs either a selector, or byCondition and conditions"});
        if (page->conditionName)
            page->paneCondition = &conditionNamed(master, page->conditionName, "sdeck");
        else if (!page->predicate && (page->values.empty() || page->values.size() > page->mostValues))
            refuseDeclaration(
                {"sdeck ", name, " has bad valCount=", std::to_string(page->values.size()).c_str()});
        for (Slot* slot : page->slots) master->addChild(this, slot);
    }
}

Slot* SDeck::lookupSlot(const char* slotName) {
    for (DeckPaneDecl* page : panes)
        for (Slot* slot : page->slots)
            if (slot->name && !std::strcmp(slot->name, slotName)) return slot;
    return nullptr;
}

// Forms

// In a deck without a selector, the pages' conditions are given the object itself: the member at offset 0.
DeckView* SDeck::createDeck(IObjectPane* pane, void* record, Views& views) {
    if (!selector) {
        auto* object = static_cast<IObject*>(record);
        const member itself(0, mbr_type<unsigned>());
        return name ? pane->addDeckTab(name, object, itself) : pane->addDeck(object, itself);
    }
    // A condition or the user's rights may have left the form without the selector's editor.
    IView* view = byCondition ? nullptr : views.find(selector);
    if (!view) view = addStoredView(selector, pane, record);
    return name ? pane->addDeckTab(name, view) : pane->addDeck(view);
}

void SDeck::addView(IObjectPane* pane, void* record, bool readOnly, Views& views) {
    DeckView* deck = createDeck(pane, record, views);
    views.add(this, deck);
    const bool isFlag = selector && selector->getMbr().type == mbr_type<bool>(); // counts as 0 or 1
    for (DeckPaneDecl* page : panes) {
        addCase(deck, page, isFlag);
        pane->setDeck(deck);
        for (Slot* slot : page->slots)
            if (!slot->isOmitted(record))
                slot->addView(pane, record, isLocked(slot, record, readOnly), views);
        pane->setDeck(nullptr);
    }
}

// Tables. An alias gets no column; instead its original's column also shows in the rows of the alias's page.

void SDeck::addColumn(ITablePane* pane) {
    if (width == noColumn || hidden) return;
    map<string, DeckColumn*> byName; // the table keeps the columns alive
    const auto guard = [&](IColumn* column, const DeckPaneDecl* page, const char* title) -> IColumn* {
        if (page->paneCondition) return new ConditionPageColumn(column, page->paneCondition);
        if (page->predicate) return createPredicateColumn(page->predicate, column);
        auto* guarded = byName[title] = new DeckColumn(column, selector->getMbr());
        guarded->addValues(page->values);
        return guarded;
    };
    for (const DeckPaneDecl* page : panes)
        for (Slot* slot : page->slots) {
            if (!slot->name || slot->isOmitted(nullptr)) continue;
            if (slot->isAlias()) {
                if (auto found = byName.find(slot->name); found != byName.end())
                    found->value->addValues(page->values);
            } else if (IColumn* column = slot->createColumn()) {
                slot->addColumnAs(pane, guard(column, page, slot->name), slot->name);
            }
        }
}
