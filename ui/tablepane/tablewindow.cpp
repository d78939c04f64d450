/*
 * Puts table panes into an MDI frame: either one pane that fills it, or tabs that panes and other
 * contents are added to one by one. Calls about columns, maps, buttons and status go to the pane
 * created last, so a tabbed window must be given a pane before the first of them. The object lives
 * as long as its frame, whose destruction ends both its registration for saved settings and the
 * reference it holds on itself. A single pane uses the window's own record, while the panes of a
 * tabbed window have records whose ids are listed there.
 */
#include "base/check.h"
#include "base/eventlistener.h"
#include "ui/tablepane/itablewindow.h"
#include "ui/tablepane/panesettings.h"
#include "wtk/persist/settings.h"
#include "wtk/persist/settingsregistry.h"
#include "wtk/tabs/tabpane.h"
#include "wtk/winmgr/mdipane.h"

namespace {

constexpr const char* activeTabKey = "active";

class TableWindow : public ITableWindow, public IPersistent {
public:
    TableWindow(const string& title, bool tabbed);

    void addColumn(IColumn* renderer, const string& name, int width, const string& qualifier, bool visible,
                   IFilter* filter) override {
        pane().addColumn(renderer, name, width, qualifier, visible, filter);
    }
    void insertColumn(const string& name, IFilter* filter) override { pane().insertColumn(name, filter); }
    void setColumnVisible(int index, bool visible) override { pane().setColumnVisible(index, visible); }
    void setColumnVisible(const string& name, bool visible) override {
        pane().setColumnVisible(name, visible);
    }

    void setCategories(ICategoryListener* listener, IEnum* categories) override {
        pane().setCategories(listener, categories);
    }
    void setCategories(bool (*test)(IObject*, IEnum*, const unsigned&),
                       void (*apply)(IObject*, IEnum*, const unsigned&), IEnum* categories) override {
        pane().setCategories(test, apply, categories);
    }
    // The margins belong to the frame, so this works in a tabbed window that has no pane yet.
    void setMargins(const Insets& margins) override { frame->setMargins(margins); }

    void setMap(IGenericMap* map) override { pane().setMap(map); }
    void addSource(IGenericMap* map) override { pane().addSource(map); }
    void setMapChooser(IMapLookup* lookup, IEnum* keys) override { pane().setMapChooser(lookup, keys); }
    void addMapLookup(IMapLookup* lookup) override { pane().addMapLookup(lookup); }
    IGenericMap* getMap() override { return pane().getMap(); }
    ITable* getTable() override { return pane().getTable(); }
    void setHierarchical(bool hierarchical) override { pane().setHierarchical(hierarchical); }

    void setToolbar(Toolbar* toolbar) override { pane().setToolbar(toolbar); }
    void addSeparator() override { pane().addSeparator(); }
    int addButton(IWindowProducer* producer, const string& text, IIcon* icon) override {
        return pane().addButton(producer, text, icon);
    }
    int addButton(EventListener* listener, const string& text, IIcon* icon) override {
        return pane().addButton(listener, text, icon);
    }
    int addButton(EventListener* listener, IMenu* menu, const string& text, IIcon* icon) override {
        return pane().addButton(listener, menu, text, icon);
    }
    void setButtonEnabled(int id, bool enabled) override { pane().setButtonEnabled(id, enabled); }

    void addMenuItem(const string& text, EventListener* listener, bool needsRow) override {
        pane().addMenuItem(text, listener, needsRow);
    }
    void addStatus(IObject* object, const member& field, IConvertor* convertor, bool onlyWhenSet,
                   int width) override {
        pane().addStatus(object, field, convertor, onlyWhenSet, width);
    }

    void setCopyHooks(ICopyHooks* hooks) override { pane().setCopyHooks(hooks); }
    void setPasteHooks(IPasteHooks* hooks) override { pane().setPasteHooks(hooks); }

    void load(IMessage* record) override;
    void save(IMessage* record, unsigned level) override;

    void addPane(const string& title) override;
    void addTab(const string& title, IBase* content) override;
    // Unlike `pane()`, this tolerates a window without panes and answers null.
    ITablePane* getPane() override { return panes.empty() ? nullptr : panes.back().get(); }

    // Interfaces other than ITableWindow are looked up in the frame, so a caller can reach the
    // frame through this object.
    void* cast(unsigned id) override {
        return id == ITableWindow::castId ? static_cast<ITableWindow*>(this) : frame->cast(id);
    }

private:
    // The target of the forwarded calls. Each `addPane` changes it, so a pane has to be set up
    // before the next one is added.
    ITablePane& pane();
    void onDestroyed(IEvent*);

    const Reference<MDIPane> frame;
    const Reference<ITabPane> tabs; // null: there is one pane, which keeps its state in the window's record
    // In the order of creation, by which `load` and `save` match panes with stored ids. Other
    // contents of tabs are not listed, so an index here can differ from the index of the tab.
    vector<Reference<ITablePane>> panes;
};

TableWindow::TableWindow(const string& title, bool tabbed)
    : frame(createMDIPane(title, nullptr, 0, 0)), tabs(tabbed ? createTabbedPane() : nullptr) {
    addReference(); // until its frame is destroyed
    frame->addDestroyListener(bindMember(this, &TableWindow::onDestroyed));
    registerPersistent(frame, this);
    if (tabs) {
        frame->setCenter(tabs);
        return;
    }
    panes.push_back(createTablePane(true, false));
    frame->setCenter(castTo<IWindow>(getPane()));
    frame->setMargins({0, 0, 1, 1});
}

// The window manager saves the state after this call, so the panes and tabs must stay intact.
void TableWindow::onDestroyed(IEvent*) {
    // This comes before the release, which may delete the object and its members.
    unregisterPersistent(frame, this);
    release();
}

ITablePane& TableWindow::pane() {
    check(!panes.empty());
    return *panes.back();
}

void TableWindow::addPane(const string& title) {
    panes.push_back(createTablePane(true, false));
    addTab(title, getPane());
}

void TableWindow::addTab(const string& title, IBase* content) {
    // A window made with a single pane has no tabs to add to, and `addPane` ends here too.
    check(tabs);
    tabs->addTab(title, content, 0);
}

// Across runs

void TableWindow::load(IMessage* record) {
    // The panes must exist by now, since loading creates none.
    if (!tabs) return pane().load(record);
    vector<unsigned> ids;
    unpackArray32(record->get(paneListKey), ids);
    // The stored list may not match the panes. With three ids and two panes the third id is
    // ignored; with one id the second pane keeps its initial state.
    for (unsigned i = 0; i < std::min(ids.size(), panes.size()); ++i)
        if (IMessage* own = getSettings(ids[i], nullptr, restoredLevel)) panes[i]->load(own);
    if (int active; fromRaw(record->get(activeTabKey), &active) && active >= 0) tabs->select(active);
}

void TableWindow::save(IMessage* record, unsigned level) {
    if (!tabs) return pane().save(record, level);
    vector<unsigned> ids;
    // The ids stored earlier are read first, so that each pane goes on using its record. With ids
    // 4 and 7 and three panes, the third starts as `noSettings`.
    unpackArray32(record->get(paneListKey), ids);
    ids.resize(panes.size(), noSettings);
    for (unsigned i = 0; i < panes.size(); ++i)
        panes[i]->save(getSettings(ids[i], &ids[i], level + 1), level + 1);
    // Written after the loop, because `getSettings` is handed the address of each id and can fill
    // it in.
    record->set(paneListKey, packArray32(ids));
    record->set(activeTabKey, packData(unsigned(tabs->getSelected())));
}

} // namespace

ITableWindow* createTableWindow(const string& title, bool tabbed) { return new TableWindow(title, tabbed); }
