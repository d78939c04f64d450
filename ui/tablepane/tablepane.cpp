/*
 * Puts a toolbar row, a table and a status bar together and keeps their controls in step with the
 * current map. A map comes in through setMap, either directly or from onMapChosen when the user
 * picks a key; its events then lead to onStatesChanged, which updates the edit bar. The map itself
 * is held by `commands`, so the pane must stop listening to the old one before `commands` gets
 * another. The object holds a reference to itself from the constructor until onDestroyed, which
 * undoes the connections and then lets go.
 */
#include "api/container/irowsource.h"
#include "base/listeners.h"
#include "ui/tablepane/categorychoice.h"
#include "ui/tablepane/editbar.h"
#include "ui/tablepane/rowmenu.h"
#include "ui/tablepane/statuspart.h"
#include "ui/tablepane/tablepaneevent.h"
#include "wtk/bars/statusbar.h"
#include "wtk/drawing/drawingobjects.h"
#include "wtk/edit/itextedit.h"
#include "wtk/panes/flowpane.h"
#include "wtk/panes/surroundedpane.h"
#include "wtk/widget/imenu.h"

namespace {

constexpr int firstAddedButton = 100; // above the ids of the edit bar's buttons
constexpr int disabledButtonBitmap = 2126;
constexpr int rowCountWidth = 10;

class TablePane : public ITablePane, public ITableMenuHooks {
public:
    TablePane(bool editable, bool compact);

    void addColumn(IColumn* renderer, const string& name, int width, const string& qualifier, bool visible,
                   IFilter* filter) override {
        table->addColumn(renderer, name, width, qualifier, visible, filter);
    }
    void insertColumn(const string& name, IFilter* filter) override { table->insertColumn(name, filter); }
    void setColumnVisible(int index, bool visible) override { table->setColumnVisible(index, visible); }
    void setColumnVisible(const string& name, bool visible) override {
        table->setColumnVisible(name, visible);
    }

    void setCategories(ICategoryListener* listener, IEnum* categories) override;
    void setCategories(bool (*test)(IObject*, IEnum*, const unsigned&),
                       void (*apply)(IObject*, IEnum*, const unsigned&), IEnum* categories) override {
        // The two functions are wrapped in a listener, so both overloads end in the same code.
        setCategories(createCategoryListener(test, apply), categories);
    }
    void setMargins(const Insets& margins) override { root->setMargins(margins); }

    void setMap(IGenericMap* map) override;
    void addSource(IGenericMap* map) override { table->addSource(map); }
    void setMapChooser(IMapLookup* lookup, IEnum* keys) override;
    void addMapLookup(IMapLookup* lookup) override;
    IGenericMap* getMap() override { return commands.getMap(); }
    ITable* getTable() override { return table; }
    void setHierarchical(bool hierarchical) override { table->setHierarchical(hierarchical); }

    void setToolbar(Toolbar* newToolbar) override { toolbar = newToolbar; }
    void addSeparator() override;
    int addButton(IWindowProducer* producer, const string& text, IIcon* icon) override;
    int addButton(EventListener* listener, const string& text, IIcon* icon) override {
        return addButton(listener, nullptr, text, icon);
    }
    int addButton(EventListener* listener, IMenu* menu, const string& text, IIcon* icon) override;
    void setButtonEnabled(int id, bool enabled) override;

    void addMenuItem(const string& text, EventListener* listener, bool needsRow) override {
        rowMenu.addItem(text, listener, needsRow);
    }
    void addStatus(IObject* object, const member& field, IConvertor* convertor, bool onlyWhenSet,
                   int width) override;

    void setCopyHooks(ICopyHooks* hooks) override;
    void setPasteHooks(IPasteHooks* hooks) override;

    void load(IMessage* record) override;
    void save(IMessage* record, unsigned level) override;

    void fillMenu(IRowEvent* target, IMenu* menu) override { rowMenu.fill(target, menu); }
    void menuCommand(IRowEvent* target, int id) override { rowMenu.run(target, id); }
    void* cast(unsigned id) override;

private:
    void addFindFieldAndRowCount();
    IStatusText* addStatusField(int width);
    // A single selector is saved, because two would write under the same key in the record. The
    // map chooser takes precedence over the categories.
    Selector* getSavedSelector() const { return chooser ? chooser.get() : category.getSelector(); }
    void listenToMap();
    void leaveMap();

    void onStatesChanged(IEvent*);
    void onFetchFailed(IEvent*);
    void onMapChosen(IEvent*);
    void onRowsMoved(IRowEvent* event) { commands.moveBefore(event->getTargetKey()); }
    void onAddedButton(ToolbarEvent* event, EventListener* listener);
    void onDestroyed(IEvent*);

    const Reference<ISurroundedPane> root = createSurroundedPane(0, 0);
    const Reference<ITable> table = createTable(false);
    const Reference<IWindow> topRow = createFlowPane(6, true);

    CategoryChoice category;
    // The order of declaration matters here: `commands` is built from the table and the category,
    // and `rowMenu` from `commands`, and members are initialized in the order in which they are
    // declared.
    TableCommands commands{table, category};
    RowMenu rowMenu{table, commands};
    const Reference<EventListener> statesListener = bindMember(this, &TablePane::onStatesChanged);
    const Reference<EventListener> failureListener = bindMember(this, &TablePane::onFetchFailed);
    Reference<Selector> chooser;
    vector<Reference<IMapLookup>> lookups; // the first gives the main map, the others further sources

    Reference<EditBar> editBar; // null unless it is editable
    Reference<Toolbar> toolbar; // may be null, or lie outside the pane (setToolbar)
    int nextButtonId = firstAddedButton;
    Reference<IStatusBar> statusBar;
    unsigned statusFields = 0;
    vector<Reference<StatusPart>> statusParts;
    bool isFailing = false; // the map has had no rows from the router since its last failure
    bool closed = false;
};

TablePane::TablePane(bool editable, bool compact) {
    // The matching release is the last step of onDestroyed.
    addReference(); // until its window is destroyed
    root->addDestroyListener(bindMember(this, &TablePane::onDestroyed));
    root->setCenter(table);
    root->setTop(topRow);
    table->setActivateListener(bindFunction(&TableCommands::activate));
    table->addSelectionListener(statesListener);
    table->setMenuHooks(this);
    if (editable || !compact) {
        toolbar = createToolbar(false, 16);
        toolbar->setMargins({0, 2, 2, 2});
        topRow->add(toolbar);
    }
    if (editable) editBar = new EditBar(toolbar, table, commands);
    if (!compact) addFindFieldAndRowCount();
}

void TablePane::addFindFieldAndRowCount() {
    ITextEdit* findField = createTextEdit(false, false);
    topRow->add(findField);
    table->setFindField(findField);
    // addStatusField creates the status bar on its first call, so this has to come before the
    // margins are set on the next line.
    table->setStatusText(addStatusField(rowCountWidth));
    statusBar->setMargins({0, -1, -1, 0});
}

void* TablePane::cast(unsigned id) {
    // The pane answers for itself and for its table; other ids go to the root pane, which also
    // makes the cast to IWindow work.
    if (id == ITablePane::castId) return static_cast<ITablePane*>(this);
    return id == ITable::castId ? table.get() : root->cast(id);
}

void TablePane::onDestroyed(IEvent*) {
    // The map goes first, while getMap() still returns it. Setting `closed` then turns later calls
    // of setMap into no-ops, so that a late call can't attach the listeners again.
    leaveMap();
    closed = true;
    table->setMenuHooks(nullptr);
    table->removeSelectionListener(statesListener);
    category.close();
    if (chooser) chooser->close();
    editBar = nullptr;
    // The loop runs over the ids handed out, separators included: when nextButtonId is 103 it
    // takes 100, 101 and 102. A toolbar from setToolbar lies outside the pane and may outlive it,
    // and the button listeners are bound to this object.
    for (int id = firstAddedButton; toolbar && id < nextButtonId; ++id) toolbar->removeButtonListener(id);
    rowMenu.removeItems();
    statusParts.clear();
    // This may delete the object, so nothing may touch a member after it.
    release();
}

// The map

void TablePane::setMap(IGenericMap* map) {
    if (closed) return;
    // Has to run before commands.setMap, because leaveMap finds the old map through `commands`. In
    // the other order the listeners would stay on the old map.
    leaveMap();
    // A new map starts without a failure, so its first failed fetch can open the filter bar again.
    isFailing = false;
    commands.setMap(map);
    if (map && map->isOrdered()) {
        table->setStrictOrdering(true);
        if (map->canMove()) table->setMoveListener(bindMember(this, &TablePane::onRowsMoved));
    }
    if (editBar && (!map || commands.hasAttribute(commentAttribute))) table->setCommentsAvailable(map);
    table->setSource(map);
    listenToMap();
    // The rest concerns the edit bar's buttons, which a pane that isn't editable doesn't have.
    if (!editBar) return;
    editBar->showButtonsOfMap();
    editBar->updateStates();
    // The buttons shown depend on the map, so the row may need a new layout. Before the window is
    // realized this is skipped.
    if (root->isRealized()) root->layout();
}

// The permissions arrive after the map is set. They need a listener of their own, since an empty map sends no
// other event that would update the buttons.
void TablePane::listenToMap() {
    IGenericMap* map = getMap();
    if (!map) return;
    map->addPolicyListener(statesListener);
    map->addFailureListener(failureListener);
    map->addListener(nullptr, statesListener);
}

// Undoes listenToMap, call for call, and does nothing when there is no map. A listener added there
// needs its removal here.
void TablePane::leaveMap() {
    IGenericMap* map = getMap();
    if (!map) return;
    map->removeListener(nullptr, statesListener);
    map->removeFailureListener(failureListener);
    map->removePolicyListener(statesListener);
}

void TablePane::onStatesChanged(IEvent*) {
    // The failure counts as over once the table has no source or the source's status is empty.
    // Until then the flag stays set, and further failures don't open the filter bar.
    if (isFailing) isFailing = table->getSource() && !table->getSource()->getStatus(nullptr).empty();
    if (editBar) editBar->updateStates();
}

// The fetch may have failed because there are too many objects, so the filter bar is opened. Only the first
// failure opens it: a polled map fails again and again, and the user may have closed the bar.
void TablePane::onFetchFailed(IEvent*) {
    if (!std::exchange(isFailing, true) && editBar) editBar->showFilterBar(true);
}

// The choices above the table

void TablePane::setCategories(ICategoryListener* listener, IEnum* categories) {
    category.start(table, listener, categories);
    topRow->add(category.getSelector()->getWindow());
}

void TablePane::setMapChooser(IMapLookup* lookup, IEnum* keys) {
    // The pane has no map until a key is chosen.
    setMap(nullptr);
    // The chooser's lookup goes to the front, because onMapChosen takes the main map from index 0.
    // Lookups that addMapLookup has already stored move up by one and keep their order.
    lookups.insert(lookups.begin(), 1, Reference(lookup));
    chooser = new Selector(keys, bindMember(this, &TablePane::onMapChosen));
    topRow->add(chooser->getWindow()); // the chooser picks the first key when it is realized
}

void TablePane::addMapLookup(IMapLookup* lookup) {
    lookups.push_back(lookup);
    // When a map is already set, its parent's id serves as the key. Otherwise null is passed for
    // now, and onMapChosen asks the lookup again once the user has picked a key.
    addSource(getMap() ? lookup->getMap(getMap()->getParentID()) : nullptr);
}

void TablePane::onMapChosen(IEvent*) {
    const unsigned key = chooser->getValue();
    // A key without a name gives no map. The selector reports again when the choices change, so
    // the map follows when the name arrives.
    setMap(chooser->hasNamedValue() ? lookups[0]->getMap(key) : nullptr);
    // Without a main map the further lookups aren't asked. This also covers a closed pane, where
    // setMap has returned early.
    if (!getMap()) return;
    // Starts at 1, as index 0 has just given the main map. With three lookups and key 7, the
    // sources are getMap(7) of the second and then of the third.
    for (unsigned i = 1; i < lookups.size(); ++i) addSource(lookups[i]->getMap(key));
}

// Buttons

void TablePane::addSeparator() {
    // Separators and buttons share one counter: a button, a separator and a button get 100, 101
    // and 102.
    const int id = nextButtonId++;
    if (toolbar) toolbar->addSeparator(id);
}

int TablePane::addButton(IWindowProducer* producer, const string& text, IIcon* icon) {
    // The lambda holds a reference of its own, so the producer lives as long as the button's
    // listener.
    return addButton(bindFunction([kept = Reference(producer)](IEvent*) { openWindow(kept, nullptr); }), text,
                     icon);
}

int TablePane::addButton(EventListener* listener, IMenu* menu, const string& text, IIcon* icon) {
    // The arguments may be newly made objects that nobody else holds, like the listener from the
    // overload above. These references keep them alive during the call and let them go on the
    // early return without a toolbar.
    const Reference<EventListener> keptListener = listener;
    const Reference<IMenu> keptMenu = menu;
    const Reference<IIcon> keptIcon = icon;
    // The id is used up even when there is no toolbar, so callers still get distinct ids.
    const int id = nextButtonId++;
    if (!toolbar) return id;
    toolbar->addButton(id, text, icon, icon ? getBitmapIcon(disabledButtonBitmap) : nullptr, {});
    toolbar->setButtonMenu(id, menu);
    // The caller's listener is bound as an extra argument, so that onAddedButton can pass it an
    // event that names this pane.
    if (listener) toolbar->setButtonListener(id, bindMember(this, &TablePane::onAddedButton, listener));
    return id;
}

void TablePane::onAddedButton(ToolbarEvent* event, EventListener* listener) {
    // The toolbar's event knows nothing of the pane. The new event carries both, so one listener
    // can serve buttons on several panes.
    tell(listener, new TablePaneEvent(*event, this));
}

void TablePane::setButtonEnabled(int id, bool enabled) {
    if (toolbar) toolbar->setButtonEnabled(id, enabled);
}

void TablePane::setCopyHooks(ICopyHooks* hooks) {
    table->setCopyHooks(hooks);
    if (editBar) editBar->showCopyButton();
}

void TablePane::setPasteHooks(IPasteHooks* hooks) {
    table->setPasteHooks(hooks);
    if (editBar) editBar->showPasteButton();
}

// The status bar

IStatusText* TablePane::addStatusField(int width) {
    if (!statusBar) {
        statusBar = createStatusBar();
        root->setBottom(statusBar);
    }
    // Fields are numbered from 0 in the order of adding. In a pane that isn't compact the row
    // count has field 0, so the first addStatus gets field 1.
    const unsigned field = statusFields++;
    statusBar->addField(field);
    statusBar->setFieldWidth(field, width);
    return createStatusText(statusBar, field);
}

void TablePane::addStatus(IObject* object, const member& field, IConvertor* convertor, bool onlyWhenSet,
                          int width) {
    // The vector keeps the part alive, and with it the updates of the field, until onDestroyed
    // clears the list.
    statusParts.push_back(new StatusPart(object, field, convertor, onlyWhenSet, addStatusField(width)));
}

// Across runs

void TablePane::load(IMessage* record) {
    table->restoreState(record);
    if (table->isShown()) table->reload(); // a hidden table loads its rows when it is shown
    // The selector must exist by now, so setMapChooser or setCategories has to be called before
    // load, or the saved choice is passed over.
    if (Selector* selector = getSavedSelector()) selector->load(record);
}

void TablePane::save(IMessage* record, unsigned level) {
    if (Selector* selector = getSavedSelector()) selector->save(record);
    table->saveState(record, level);
}

} // namespace

ITablePane* createTablePane(bool editable, bool compact) { return new TablePane(editable, compact); }
