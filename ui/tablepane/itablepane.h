#pragma once

#include "api/message/member.h"
#include "base/eventlistener.h"
#include "base/string.h"
#include "wtk/drawing/geometry.h"

class IColumn;
class IConvertor;
class ICopyHooks;
class IEnum;
class IFilter;
class IGenericMap;
class IIcon;
class IMenu;
class IMessage;
class IObject;
class IPasteHooks;
class ITable;
class IWindowProducer;
class Toolbar;

// Sorts objects into the categories among which the user chooses above a table.
class ICategoryListener : public virtual IBase {
public:
    virtual bool test(IObject* object, IEnum* categories, unsigned value) = 0;  // whether it belongs there
    virtual void apply(IObject* object, IEnum* categories, unsigned value) = 0; // puts a new object there
};

// The listener of a menu item that doesn't apply to every selection. The item is grey while isOffered is
// false.
class IRowCommand : public EventListener {
public:
    virtual bool isOffered() = 0;
};

// Gives the map for a key that the user has chosen above a table.
class IMapLookup : public virtual IBase {
public:
    virtual IGenericMap* getMap(unsigned key) = 0; // or null
};

// The objects of a map as a table, under a toolbar and above a status bar; declarations fill it through this
// interface. It casts to its IWindow and to its ITable. A pane keeps itself alive until its window is
// destroyed, and then releases all the listeners that it was given, so those listeners may hold the pane.
class ITablePane : public virtual IBase {
public:
    static constexpr unsigned castId = 1009;

    // Columns. A column from insertColumn is never shown: it only offers its filter in the filter bar.
    virtual void addColumn(IColumn* renderer, const string& name, int width, const string& qualifier,
                           bool visible, IFilter* filter) = 0;
    virtual void insertColumn(const string& name, IFilter* filter) = 0;
    virtual void setColumnVisible(int index, bool visible) = 0;
    virtual void setColumnVisible(const string& name, bool visible) = 0;

    // Adds a combo box above the table, which then shows only the rows of the chosen category. The first
    // category is chosen at the start.
    virtual void setCategories(ICategoryListener* listener, IEnum* categories) = 0;
    virtual void setCategories(bool (*test)(IObject*, IEnum*, const unsigned&),
                               void (*apply)(IObject*, IEnum*, const unsigned&), IEnum* categories) = 0;
    virtual void setMargins(const Insets& margins) = 0;

    // Rows. Columns added after addSource show that map's object with the row's id; after addSource(null)
    // they show the main map again. With a map chooser the user picks a key, for which the chooser's lookup
    // gives the main map, and the lookups of addMapLookup give the further sources.
    virtual void setMap(IGenericMap* mapOrNull) = 0;
    virtual void addSource(IGenericMap* mapOrNull) = 0;
    virtual void setMapChooser(IMapLookup* lookup, IEnum* keys) = 0;
    virtual void addMapLookup(IMapLookup* lookup) = 0;
    virtual IGenericMap* getMap() = 0;
    virtual ITable* getTable() = 0; // for the selection, its listeners, and what a double click does
    virtual void setHierarchical(bool hierarchical) = 0;

    // Buttons. addButton answers the button's id. Without a toolbar nothing is added.
    virtual void setToolbar(Toolbar* toolbar) = 0; // later buttons go to this toolbar, outside the pane
    virtual void addSeparator() = 0;
    virtual int addButton(IWindowProducer* producer, const string& text, IIcon* icon) = 0; // opens its window
    // The listener gets a TablePaneEvent (tablepaneevent.h). Without a listener the button does nothing.
    virtual int addButton(EventListener* listener, const string& text, IIcon* icon) = 0;
    virtual int addButton(EventListener* listener, IMenu* menu, const string& text, IIcon* icon) = 0;
    virtual void setButtonEnabled(int id, bool enabled) = 0;

    // Appends an item to the rows' context menu. The listener gets the IRowEvent of the click.
    virtual void addMenuItem(const string& text, EventListener* listener, bool needsRow) = 0;
    // A field of the status bar that follows one value of an object; the width is its share of the bar.
    virtual void addStatus(IObject* object, const member& field, IConvertor* convertor, bool onlyWhenSet,
                           int width) = 0;

    virtual void setCopyHooks(ICopyHooks* hooks) = 0;
    virtual void setPasteHooks(IPasteHooks* hooks) = 0;

    // As load and save of IPersistent
    virtual void load(IMessage* record) = 0;
    virtual void save(IMessage* record, unsigned level) = 0;
};

// An editable pane has the buttons and keys that change the map. A compact pane has neither find field nor
// status bar, and no toolbar unless it is editable.
ITablePane* createTablePane(bool editable, bool compact);
