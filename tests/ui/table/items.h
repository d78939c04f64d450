/*
 * Supplies tables under test with data whose every change is under the test's control. The items
 * live in a source that reports changes only when told to, so a test can alter several and
 * announce them later, in whatever order it wants to try. The columns receive rows as untyped
 * pointers and cast them back to the item type, so they work only with items from this source.
 */
#pragma once

#include <map>
#include <string>
#include <vector>

#include "api/container/irowsource.h"
#include "api/object/iobject.h"
#include "base/ienum.h"
#include "base/listeners.h"
#include "ui/columns/textcolumn.h"

// Objects, a source and columns for the tests of tables.
namespace tabletest {

using Keys = std::vector<unsigned>;

// A plain record that tests write to directly. Nothing is announced by such a write; the source's
// tell() has to follow.
struct Item : IObject {
    explicit Item(const string& name = {}, unsigned size = 0) : name(name), size(size) {}
    IPacker* getPacker() override { return nullptr; }

    string name;
    unsigned size;
    // The key of the parent; noID means none, and a key that is not in the source is allowed too.
    unsigned parent = noID;
    string comment;
    vector<string> notes;
    RowLook look;
};

// Like a live map, in an order of its own. Tests change its items as they like, and tell it afterwards.
class Items : public IRowSource {
public:
    // Throws for an unknown key, unlike find(), which returns nullptr.
    Item& operator[](unsigned key) { return *items.at(key); }
    Item& put(unsigned key, const string& name, unsigned size = 0, unsigned beforeKey = noID); // tells nobody
    void add(unsigned key, const string& name, unsigned size = 0, unsigned beforeKey = noID);
    void fill(unsigned count); // "row1" with key and size 1, and so on; tells Settled
    void move(unsigned key, unsigned beforeKey);
    void remove(unsigned key);
    void tell(IEnumEvent::EventType type, unsigned key = noID) { listeners.tell(createEnumEvent(type, key)); }

    // The source's own sequence of keys. Row count, iteration, next ID and level come from here,
    // while find() looks in the map.
    Keys order;
    // When set, getLevel gives the position in the order; otherwise it gives -1.
    bool isNumbered = false;
    string status;
    bool isOverLimit = false;
    int reloads = 0;
    // Only recorded, so that tests can see what arrived; the source leaves out nothing because of
    // them.
    vector<Reference<IBase>> filters;
    Listeners listeners;

    void* cast(unsigned id) override { return id == castId ? static_cast<IRowSource*>(this) : nullptr; }
    IObject* find(unsigned key) override { return items.contains(key) ? items[key].get() : nullptr; }
    unsigned getID(IObject* object) override { return object->getID(); }
    unsigned getNextID(IObject* object) override;
    unsigned getParentID(IObject* object) override { return static_cast<Item*>(object)->parent; }
    int getLevel(IObject* object) override;
    unsigned getRowCount() override { return order.size(); }
    IObjectIterator* iterate() override;
    string getStatus(bool* overLimit) override;
    void reload() override { ++reloads; }
    void describeRow(IObject* object, RowLook& look) override { look = static_cast<Item*>(object)->look; }
    string getComment(IObject* object) override { return static_cast<Item*>(object)->comment; }
    // The pointer has to be to a vector of strings, whose content is replaced.
    void getAbout(IObject* object, void* texts) override {
        *static_cast<vector<string>*>(texts) = static_cast<Item*>(object)->notes;
    }
    void addRowListener(EventListener* listener) override { listeners.add(listener); }
    // The result of the removal is checked, so taking away a listener that was not registered does
    // not pass unnoticed.
    void removeRowListener(EventListener* listener) override { check(listeners.remove(listener)); }
    void setFilters(const vector<IBase*>& newFilters) override;

private:
    std::map<unsigned, Reference<Item>> items;
};

// Byte by byte, with the first letter as the category.
struct NameColumn : TextColumn {
    NameColumn() : TextColumn(true) {}

    bool alwaysHasValue() override { return true; }
    bool hasValue(void*) override { return true; }
    string getText(void* row) override { return static_cast<Item*>(row)->name; }
    bool less(void* a, void* b) override;
    // An empty name gives category 0, the terminating zero of its text.
    int getCategory(void* row) override { return static_cast<Item*>(row)->name.c_str()[0]; }
    string getCategoryName(void* row) override { return string(1, char(getCategory(row))); }
    IEventSource* getEventSource(void*) override { return changes; }

    Reference<IEventSource> changes;
    // Turns the comparison round without telling anyone, so rows already sorted are out of date
    // until they are sorted again.
    bool isReversed = false;
    // Counts the calls of less, so tests can see how much work a sort took.
    unsigned comparisons = 0;
};

// No value for 0; the tens are the category.
struct SizeColumn : TextColumn {
    SizeColumn() : TextColumn(false) {}

    static unsigned sizeOf(void* row) { return static_cast<Item*>(row)->size; }
    bool alwaysHasValue() override { return false; }
    bool hasValue(void* row) override { return sizeOf(row); }
    string getText(void* row) override { return sizeOf(row) ? std::to_string(sizeOf(row)).c_str() : ""; }
    bool less(void* a, void* b) override { return sizeOf(a) < sizeOf(b); }
    int getCategory(void* row) override { return sizeOf(row) / 10; }
    // Multiples of 7, and so 0 as well, get the default prefix. Below 20 the prefix comes from the
    // number itself: 5 gives numberPrefix(5). From 20 on, four sizes share one: 22 and 23 both
    // give 20, so only less() can put them in order. The rounding keeps a greater size from
    // getting a smaller number.
    SortPrefix getSortPrefix(void* row) override { // some decide, some only roughly, and some not at all
        const unsigned size = sizeOf(row);
        return size % 7 == 0 ? SortPrefix() : size < 20 ? numberPrefix(size) : SortPrefix{size / 4 * 4, 1};
    }
};

} // namespace tabletest
