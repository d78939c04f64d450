#include "ui/objwin/objectpane.h"

#include "api/container/igenericmap.h"
#include "api/object/iobject.h"
#include "api/owners/iobjectaction.h"
#include "api/owners/iobjectholder.h"
#include "api/owners/iobjectquery.h"
#include "api/owners/isetupmanager.h"
#include "api/owners/isingleowner.h"
#include "api/routing/showerror.h"
#include "base/ienum.h"
#include "ui/objwin/collapsiblesection.h"
#include "ui/objwin/conditions.h"
#include "ui/objwin/deckview.h"
#include "ui/objwin/rows.h"
#include "wtk/panes/fieldpane.h"
#include "wtk/panes/gridpane.h"
#include "wtk/tabs/tabpane.h"
#include "wtk/winmgr/provider.h"

static constexpr int pageMargin = 6;
static constexpr int leastFieldWidth = 130; // or a form of plain text fields would show five letters of each
static constexpr unsigned attachedPollPeriod = 1000;

IObjectPane* createObjectPane(IObject* object, int layout) { return new ObjectPane(object, layout); }

// Whether the object's values come from the user and not from the router: it is not yet added, or it holds
// the arguments of a query, action, command or setup.
static bool isNew(IObject* object) {
    IObjectOwner* owner = object->getOwner();
    if (castTo<IGenericMap>(owner)) return !object->hasID();
    return castTo<IObjectQuery>(owner) || castTo<IObjectAction>(owner) || castTo<ISingleOwner>(owner) ||
           castTo<ISetupManager>(owner);
}

ObjectPane::ObjectPane(IObject* object, int layout)
    : object(object), objectListener(bindMember(this, &ObjectPane::onObjectEvent)) {
    if (layout == tabbedLayout) {
        tabs = createTabbedPane();
        root = tabs.get();
    } else if (layout > tabbedLayout) {
        grid = createGridPane(0, 0);
        grid->setColumns(layout);
        root = grid.get();
    } else {
        page = createFieldPane();
        page->setMargins({6, 6, 5, 5});
        page->setLeastFieldWidth(leastFieldWidth);
        root = page.get();
    }
    root->addDestroyListener(bindCounted(this, &ObjectPane::onDestroyed));
    conditions = new Conditions(root);
    groups.setNew(isNew(object) && !object->isCopy()); // a copy keeps what the original has
    currentGroup = groups.add(object, object->getOwner());
}

ObjectPane::~ObjectPane() = default;

void ObjectPane::onDestroyed(IEvent*) {
    cancelValidation();
    if (followedMap) std::exchange(followedMap, nullptr)->removeListener(object, objectListener);
    conditions->clear();
    deck = nullptr;
    currentGroup = nullptr;
    groups.clear();
    for (IObjectHolder* holder : std::exchange(holders, {})) holder->close();
    parts.clear();
}

void* ObjectPane::cast(unsigned id) {
    if (id == IObjectPane::castId) return static_cast<IObjectPane*>(this);
    if (id == persistentCastId) return static_cast<IPersistent*>(this);
    return root->cast(id);
}

// Rows

void ObjectPane::setMargins(const Insets& margins) {
    if (page) page->setMargins(margins);
}

void ObjectPane::addView(const char* name, IView* view, const string& unit) {
    if (deck) return deck->addView(view, unit);
    registerView(name, view);
    addRow(getPage(), view, unit);
}

void ObjectPane::addConditionalView(IView* view, ViewCondition* condition, const string& unit) {
    addView(nullptr, view, unit);
    condition->addView(view);
}

void ObjectPane::addSeparator() {
    if (deck) return deck->addSeparator();
    addSeparatorRow(getPage());
}

void ObjectPane::addWide(IWindow* widget) { getPage()->addWideRowAfter(widget, nullptr); }

ViewCondition* ObjectPane::createCondition(bool hide) { return conditions->create(hide); }

// Objects

IObject* ObjectPane::setObject(IObject* other) {
    if (deck) return deck->setObject(other);
    IViewGroup* known = groups.find(other);
    return std::exchange(currentGroup, known ? known : groups.add(other, other->getOwner()))->getObject();
}

IObject* ObjectPane::attachObject(IObject* other, const unsigned* path, unsigned command) {
    IObjectHolder* holder = createObjectHolder(other, path);
    holders.push_back(holder);
    // No saved window is ever restored for an attached object, so its holder need not be a provider.
    unregisterProvider(holder->getObjectType(), dynamic_cast<IObjectProvider*>(holder));
    if (auto* map = castTo<IGenericMap>(object->getOwner())) {
        holder->setKey(STD_ID, object->getID());
        if (!std::exchange(followedMap, map)) map->addListener(object, objectListener);
    }
    holder->setGetCommand(command, true);
    holder->setRefresh(attachedPollPeriod, 0);
    IObject* previous = setObject(other);
    holder->fetch(0);
    return previous;
}

// After a removal the holders stop polling by the object's id, which the router may soon give to another
// object.
void ObjectPane::onObjectEvent(IEnumEvent* event) {
    const unsigned id = event->getType() == IEnumEvent::Removed ? noID : object->getID();
    for (IObjectHolder* holder : holders) holder->setKey(STD_ID, id);
}

// Loading and storing

void ObjectPane::reload() {
    if (earlyPage && earlyPage->getChild(nullptr))
        tabs ? newTab("General", 0) : newGridCell(); // there was none
    reloadBy([this] { groups.each(&IViewGroup::load); });
}

// A pane that is not modified may still hold an edit in a disabled field. That edit was neither saved nor
// dropped, so it doesn't count, and survives the reload.
EditNumber ObjectPane::getLastEdit() {
    if (isModified()) savedEdit = groups.getLastEdit();
    return savedEdit;
}

void ObjectPane::reloadOverEdits(EditNumber last) {
    reloadBy([=, this] { groups.loadOverEdits(last); });
}

void ObjectPane::reloadBy(const std::function<void()>& load) {
    if (!isNew(object)) groups.setNew(false); // the object may just have been added
    conditions->concealAll();
    load();
    conditions->retest();
}

void ObjectPane::storeBy(void (IViewGroup::*store)()) {
    if (isNew(object) && !object->isCopy()) return groups.each(store);
    conditions->spareToldValues([&] { groups.each(store); });
}

bool ObjectPane::validate(bool showErrors) {
    conditions->retest();
    string title, text;
    if (groups.validate(title, text)) return true;
    if (showErrors && !text.empty()) showError(title, text);
    return false;
}

bool ObjectPane::apply(bool showErrors) {
    const Reference<ObjectPane> kept = this;
    if (!validate(showErrors)) return false;
    store();
    return true;
}

// Pages and cells

FieldPane* ObjectPane::getPage() {
    if (!page) page = earlyPage = createPage(pageMargin);
    return page;
}

FieldPane* ObjectPane::takePage() {
    const Reference<FieldPane> early = std::move(earlyPage);
    page = early ? early.get() : createPage(pageMargin);
    return page;
}

ITabPane* ObjectPane::getTabs() const {
    check(tabs);
    return tabs;
}

void ObjectPane::addTab(const string& title, IBase* added) { getTabs()->addTab(title, added, 0); }

int ObjectPane::beginPage(const string& title, unsigned order) {
    takePage()->setLeastFieldWidth(leastFieldWidth);
    return getTabs()->addTab(title, static_cast<IWindow*>(page), order);
}

void ObjectPane::useTab(const string& title) {
    page = castTo<FieldPane>(getTabs()->getPage(title));
    check(page);
}

void ObjectPane::selectTab(int index) { getTabs()->select(index); }

void ObjectPane::newGridCell() {
    check(grid);
    grid->add(takePage());
}

// Decks, grids and sections

DeckView* ObjectPane::addDeck(IView* selector) { return placeDeck(createViewValueSource(selector), nullptr); }

DeckView* ObjectPane::addDeck(IObject* holder, const member& field) {
    return placeDeck(createMemberValueSource(holder, field), nullptr);
}

DeckView* ObjectPane::addDeckTab(const string& title, IView* selector) {
    return placeDeck(createViewValueSource(selector), &title);
}

DeckView* ObjectPane::addDeckTab(const string& title, IObject* holder, const member& field) {
    return placeDeck(createMemberValueSource(holder, field), &title);
}

// The deck's tab has order 0, so no tab that is added later comes before it, and its index stays valid.
DeckView* ObjectPane::placeDeck(ValueSource* source, const string* tabTitle) {
    const int index = tabTitle ? beginPage(*tabTitle, 0) : -1;
    DeckView* added =
        createDeckView(currentGroup->getObject(), source, tabTitle ? tabs.get() : nullptr, index);
    addView(nullptr, added, "");
    return added;
}

ObjectGrid* ObjectPane::addGrid(const string& title, unsigned columns) {
    ObjectGrid* added = createObjectGrid(currentGroup->getObject(), title, columns);
    addView(nullptr, added, "");
    return added;
}

CollapsibleSection* ObjectPane::addSection(const string& title, bool* expanded) {
    return addCollapsibleSection(getPage(), currentGroup, conditions, title, expanded);
}

// Settings

void ObjectPane::load(IMessage* record) {
    if (tabs) tabs->loadState(record);
    for (IPersistent* part : parts) part->load(record);
}

void ObjectPane::save(IMessage* record, unsigned level) {
    if (tabs) tabs->saveState(record);
    for (IPersistent* part : parts) part->save(record, level);
}
