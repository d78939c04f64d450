/*
 * Keeps the test items in a map by key and their sequence in a separate list of keys, which have
 * to change together. Except for put, the methods that change them first bring both up to date and
 * then tell the listeners, who may ask the source at once.
 */
#include "tests/ui/table/items.h"

namespace tabletest {

// The key must be new, or the order would list it twice. A beforeKey that is not found puts the
// item at the end.
Item& Items::put(unsigned key, const string& name, unsigned size, unsigned beforeKey) {
    auto* item = new Item(name, size);
    item->setID(key);
    items[key] = item;
    order.insert(beforeKey == noID ? order.end() : std::ranges::find(order, beforeKey), key);
    return *item;
}

void Items::add(unsigned key, const string& name, unsigned size, unsigned beforeKey) {
    put(key, name, size, beforeKey);
    tell(IEnumEvent::Added, key);
}

void Items::fill(unsigned count) {
    for (unsigned key = 1; key <= count; ++key) put(key, ("row" + std::to_string(key)).c_str(), key);
    tell(IEnumEvent::Settled);
}

void Items::move(unsigned key, unsigned beforeKey) {
    std::erase(order, key);
    order.insert(std::ranges::find(order, beforeKey), key);
    tell(IEnumEvent::Moved, key);
}

void Items::remove(unsigned key) {
    // Holds the item until the listeners have been told, and its ID is cleared only after that.
    const Reference<Item> item = items.at(key);
    items.erase(key);
    std::erase(order, key);
    tell(IEnumEvent::Removed, key);
    item->setID(noID);
}

unsigned Items::getNextID(IObject* object) {
    auto found = std::ranges::find(order, object->getID());
    // Steps on only if the object was found; an unknown object and the last one both give noID.
    return found == order.end() || ++found == order.end() ? noID : *found;
}

int Items::getLevel(IObject* object) {
    return isNumbered ? std::ranges::find(order, object->getID()) - order.begin() : -1;
}

IObjectIterator* Items::iterate() {
    struct Iterator : IObjectIterator {
        explicit Iterator(Items& items) : items(items) {}
        // Walks by index, so keys added at the end during a walk are still reached.
        IObject* next() override { return at < items.order.size() ? items.find(items.order[at++]) : nullptr; }
        void reset() override { at = 0; }

        Items& items;
        unsigned at = 0;
    };
    return new Iterator(*this);
}

string Items::getStatus(bool* overLimit) {
    if (overLimit) *overLimit = isOverLimit;
    return status;
}

void Items::setFilters(const vector<IBase*>& newFilters) {
    filters.clear();
    for (IBase* filter : newFilters) filters.push_back(filter);
}

bool NameColumn::less(void* a, void* b) {
    ++comparisons;
    if (isReversed) std::swap(a, b);
    return static_cast<Item*>(a)->name < static_cast<Item*>(b)->name;
}

} // namespace tabletest
