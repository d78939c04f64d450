#pragma once

#include "api/container/igenericmap.h"
#include "ui/table/itable.h"

class CategoryChoice;

// What the user can do with the objects of a table, whether by button, key, menu or mouse. The map talks to
// the router and reports its errors. Without a map nothing is offered and nothing happens; selected rows
// whose objects have gone are skipped.
class TableCommands {
public:
    TableCommands(ITable* table, CategoryChoice& category) : table(table), category(category) {}

    void setMap(IGenericMap* mapOrNull);
    IGenericMap* getMap() const { return map; }

    // What the map has a command or a field for
    bool hasAdd() const { return map && map->canAdd(); }
    bool hasRemove() const { return map && map->canRemove(); }
    bool hasAttribute(unsigned attribute) const;
    bool isReadOnly() const { return !map || map->isMarked(); } // isMarked: declared read-only

    // Which of those commands the router permits
    bool mayAdd() const { return hasAdd() && map->isAddPermitted(); }
    bool mayRemove() const { return hasRemove() && map->isRemovePermitted(); }
    bool mayChange() const { return map && map->isSetPermitted(); }

    struct Selection {
        unsigned count = 0;
        bool hasRemovable = false, hasChangeable = false;
    };
    Selection examineSelection() const;

    // A new menu of the kinds of object that can be added, with ids from `firstId`; null unless there are
    // several kinds.
    IMenu* createKindMenu(unsigned firstId) const;
    // Opens the window of a new object. The object enters the map only when that window sends it.
    void add(unsigned kindIndex);

    // On the selection
    void remove();
    void setEnabled(bool enabled);
    void openComment();
    void moveBefore(unsigned key);

    void refresh();
    static void activate(IRowEvent* event);

private:
    Reference<IObject> createObject(unsigned kindIndex) const;
    vector<Reference<IObject>> findAll(const vector<unsigned>& keys) const;
    vector<Reference<IObject>> findSelected() const;

    const Reference<ITable> table;
    CategoryChoice& category; // owned by the same pane as this object
    Reference<IGenericMap> map;
    vector<KindName> kinds; // the kinds of object that can be added
};

bool isDynamic(IObject* object); // made by the router itself, so nobody can change it
