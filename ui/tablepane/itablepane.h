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

// The listener of a menu item that isn't for every selection. The item is grey while it isn't offered.
class IRowCommand : public EventListener {
public:
    virtual bool isOffered() = 0;
};

class IMapLookup : public virtual IBase {
public:
    virtual IGenericMap* getMap(unsigned key) = 0; // or null
};

// The objects of a map as a table, under a toolbar and above a status bar; declarations fill it through this
// interface. It casts to its IWindow and to its ITable. A pane holds itself until its window is destroyed,
// and then lets go of all the listeners that it was given, so these may hold the pane.
class ITablePane : public virtual IBase {
public:
    static constexpr unsigned castId = 1009;

    // Columns. An inserted one is never shown: it only offers its filter.
    virtual void addColumn(IColumn* renderer, const string& name, int width, const string& qualifier,
                           bool visible, IFilter* filter) = 0;
    virtual void insertColumn(const string& name, IFilter* filter) = 0;
    virtual void setColumnVisible(int index, bool visible) = 0;
    virtual void setColumnVisible(const string& name, bool visible) = 0;

    // A choice above the table, which shows the rows of one category; at first that is the first.
    virtual void setCategories(ICategoryListener* listener, IEnum* categories) = 0;
    virtual void setCategories(bool (*test)(IObject*, IEnum*, const unsigned&),
                               void (*apply)(IObject*, IEnum*, const unsigned&), IEnum* categories) = 0;
    virtual void setMargins(const Insets& margins) = 0;

    // Rows. The columns that follow a further source show its object with the row's id; null goes back to
    // the map. With a chooser the user picks the key for which the lookups give map and sources.
    virtual void setMap(IGenericMap* mapOrNull) = 0;
    virtual void addSource(IGenericMap* mapOrNull) = 0;
    virtual void setMapChooser(IMapLookup* lookup, IEnum* keys) = 0;
    virtual void addMapLookup(IMapLookup* lookup) = 0;
    virtual IGenericMap* getMap() = 0;
    virtual ITable* getTable() = 0; // for the selection, its listeners, and what a double click does
    virtual void setHierarchical(bool hierarchical) = 0;

    // Buttons, which answer their number. Without a toolbar nothing is added.
    virtual void setToolbar(Toolbar* toolbar) = 0; // one that stands elsewhere, for what follows
    virtual void addSeparator() = 0;
    virtual int addButton(IWindowProducer* producer, const string& text, IIcon* icon) = 0; // opens its window
    // The listener gets a TablePaneEvent (tablepaneevent.h). Without one the button does nothing.
    virtual int addButton(EventListener* listener, const string& text, IIcon* icon) = 0;
    virtual int addButton(EventListener* listener, IMenu* menu, const string& text, IIcon* icon) = 0;
    virtual void setButtonEnabled(int id, bool enabled) = 0;

    // At the end of the rows' menu. The listener gets the IRowEvent of the click.
    virtual void addMenuItem(const string& text, EventListener* listener, bool needsRow) = 0;
    // A field of the status bar that follows one value of an object; the width is its share of the bar.
    virtual void addStatus(IObject* object, const member& field, IConvertor* convertor, bool onlyWhenSet,
                           int width) = 0;

    virtual void setCopyHooks(ICopyHooks* hooks) = 0;
    virtual void setPasteHooks(IPasteHooks* hooks) = 0;

    // As those of IPersistent
    virtual void load(IMessage* record) = 0;
    virtual void save(IMessage* record, unsigned level) = 0;
};

// An editable pane has the buttons and keys that change the map. A compact one has neither find field nor
// status bar, and no toolbar unless it is editable.
ITablePane* createTablePane(bool editable, bool compact);
