#pragma once

#include <functional>

#include "base/eventlistener.h"
#include "ui/objwin/iobjectpane.h"
#include "ui/objwin/viewgroups.h"
#include "wtk/persist/settingsregistry.h"

class Conditions;
class FieldPane;
class GridPane;
class IEnumEvent;
class IObjectHolder;
class ITabPane;
class ValueSource;

// The object pane with the extra operations that the windows of this folder need. Views may hold the pane,
// and the pane holds the views. To break that circle it releases everything when its window is destroyed, and
// is empty from then on.
class ObjectPane : public IObjectPane, public IPersistent {
public:
    static constexpr unsigned persistentCastId = 108;

    ObjectPane(IObject* object, int layout);
    ~ObjectPane() override;
    void* cast(unsigned id) override;
    IWindow* getWindow() const { return root; }

    void setMargins(const Insets& margins) override;
    void addView(const char* name, IView* view, const string& unit) override;
    void addConditionalView(IView* view, ViewCondition* condition, const string& unit) override;
    void registerView(const char* name, IView* view) override { currentGroup->add(name, view); }
    void addSeparator() override;
    void addWide(IWindow* widget) override;
    void addPersistent(IPersistent* part) override { parts.push_back(part); }
    IView* findView(const char* name) override { return groups.findView(name); }
    ViewCondition* createCondition(bool hide) override;
    IObject* setObject(IObject* other) override;
    IObject* attachObject(IObject* other, const unsigned* path, unsigned command) override;

    bool isModified() override { return groups.isModified(); }
    void reload() override;
    void update() override { groups.each(&IViewGroup::update); }
    bool apply(bool showErrors) override;
    // The two halves of `apply`. Views that are stored tentatively stay modified until the next reload, so
    // that their edits survive a refusal by the router.
    bool validate(bool showErrors);
    void store() { storeBy(&IViewGroup::store); }
    void storeTentatively() { storeBy(&IViewGroup::storeTentatively); }
    // A save notes the last edit that it carries. When the router has accepted the save, reloadOverEdits
    // loads all fields but those that the user has edited since.
    EditNumber getLastEdit();
    void reloadOverEdits(EditNumber last);
    bool isEditedSince(EditNumber edit) const { return groups.getLastEdit() > edit; }
    bool waitForValidation(EventListener* listener) override { return groups.isValidating(listener); }
    void cancelValidation() override { groups.each(&IViewGroup::cancelValidation); }

    void addTab(const string& title, IBase* page) override;
    void newTab(const string& title, unsigned order) override { beginPage(title, order); }
    void useTab(const string& title) override;
    void selectTab(int index) override;
    void newGridCell() override;

    DeckView* addDeck(IView* selector) override;
    DeckView* addDeck(IObject* holder, const member& field) override;
    DeckView* addDeckTab(const string& title, IView* selector) override;
    DeckView* addDeckTab(const string& title, IObject* holder, const member& field) override;
    ObjectGrid* addGrid(const string& title, unsigned columns) override;
    CollapsibleSection* addSection(const string& title, bool* expanded) override;
    void setDeck(DeckView* filled) override { deck = filled; }

    void load(IMessage* record) override;
    void save(IMessage* record, unsigned level) override;

private:
    void reloadBy(const std::function<void()>& load);
    void storeBy(void (IViewGroup::*store)());
    FieldPane* getPage();
    FieldPane* takePage();
    ITabPane* getTabs() const;
    int beginPage(const string& title, unsigned order); // answers the page's index
    DeckView* placeDeck(ValueSource* source, const string* tabTitle);
    void onObjectEvent(IEnumEvent* event);
    void onDestroyed(IEvent*);

    const Reference<IObject> object;
    Reference<IWindow> root;
    Reference<ITabPane> tabs; // the root in the tabbed layout
    Reference<GridPane> grid; // the root in a grid layout

    // Where the next view goes
    Reference<FieldPane> page;
    // Holds the rows that come before the first tab or cell, and then becomes that tab or cell. Declarations
    // have such rows only for some objects: where a condition leaves the first tab out, but not its rows.
    Reference<FieldPane> earlyPage;
    Reference<IViewGroup> currentGroup;
    Reference<DeckView> deck;

    ViewGroups groups;             // the first group is for the pane's own object
    EditNumber savedEdit = noEdit; // the last one that a save has carried
    Reference<Conditions> conditions;
    vector<Reference<IPersistent>> parts;

    // The holders of the attached objects. If the pane's object is in a map, they poll by that object's id.
    vector<Reference<IObjectHolder>> holders;
    Reference<IObjectOwner> followedMap;
    const Reference<EventListener> objectListener;
};
