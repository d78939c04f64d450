#pragma once

#include <cstdlib>
#include <cstring>
#include <utility>

// The open-addressing table in which a message keeps its booleans and its 32-bit numbers, by tag. The fields
// are sent in the order of the table's slots, so the slot that a key gets and the moment at which the table
// grows must not change.
template<class V> class hash_table {
public:
    struct entry {
        unsigned key;
        V value;
    };

    hash_table() { clear(own, firstCapacity); }
    hash_table(const hash_table& other) { copy(other); }
    hash_table& operator=(const hash_table& other) {
        if (this == &other) return *this;
        release();
        copy(other);
        return *this;
    }
    ~hash_table() { release(); }

    V* find(unsigned key) const {
        unsigned place = search(key);
        return place < capacity && slots[place].key == key ? &slots[place].value : nullptr;
    }
    // The value of the key; a missing key is added with the value 0.
    V* findOrInsert(unsigned key);
    void erase(unsigned key) {
        unsigned place = search(key);
        if (place < capacity && slots[place].key == key) eraseAt(place);
    }
    void eraseMatching(unsigned value, unsigned mask) {
        for (unsigned i = next(none); i < capacity; i = next(i))
            if ((slots[i].key & mask) == value) eraseAt(i);
    }

    void mergeFrom(const hash_table& other) {
        for (unsigned i = other.next(none); i < other.capacity; i = other.next(i))
            *findOrInsert(other.slots[i].key) = other.slots[i].value;
    }
    bool includes(const hash_table& other) const {
        for (unsigned i = other.next(none); i < other.capacity; i = other.next(i)) {
            V* value = find(other.slots[i].key);
            if (!value || *value != other.slots[i].value) return false;
        }
        return true;
    }

    // Walking in slot order: for (i = next(none); i < getCapacity(); i = next(i)) ... at(i)
    static constexpr unsigned none = 0xffffffff;
    unsigned next(unsigned index) const {
        while (++index < capacity && slots[index].key >= erased) {
        }
        return index;
    }
    const entry& at(unsigned index) const { return slots[index]; }
    unsigned getCapacity() const { return capacity; }
    unsigned getCount() const { return count; }

private:
    static constexpr unsigned empty = 0xffffffff, erased = 0xfffffffe; // marks in place of a key
    static constexpr unsigned firstCapacity = 11;

    // Nearly every table has its first capacity, and dividing by a constant is quicker.
    unsigned home(unsigned key) const { return key % (capacity == firstCapacity ? firstCapacity : capacity); }
    unsigned search(unsigned key) const;
    void eraseAt(unsigned place) {
        slots[place].key = erased;
        --count;
    }
    void grow();
    void copy(const hash_table& other);
    void release() {
        if (slots != own) free(slots);
    }
    static void clear(entry* entries, unsigned number) {
        for (unsigned i = 0; i < number; i++) entries[i] = {empty, V()};
    }
    static entry* allocate(unsigned number) {
        auto* entries = static_cast<entry*>(malloc(number * sizeof(entry)));
        if (!entries) abort();
        return entries;
    }

    entry* slots = own;
    unsigned capacity = firstCapacity;
    unsigned count = 0;
    entry own[firstCapacity]; // the first slots; most messages never need more
};

// The slot that holds the key, or else the slot where a new key belongs: the first erased slot on the way, or
// the empty slot that ended the search. Returns `capacity` when there is no such slot.
template<class V> unsigned hash_table<V>::search(unsigned key) const {
    unsigned reusable = capacity, place = home(key);
    for (unsigned looked = 0; looked < capacity; looked++) {
        unsigned found = slots[place].key;
        if (found == key) return place;
        if (found == empty) return reusable < capacity ? reusable : place;
        if (found == erased && reusable == capacity) reusable = place;
        if (++place == capacity) place = 0;
    }
    return reusable;
}

template<class V> V* hash_table<V>::findOrInsert(unsigned key) {
    // Grows before the search, even if the key is there already: the peers' tables grow at the same moment.
    if (count + 1 > capacity / 2 + capacity / 16) grow();
    entry* place = slots + home(key);
    if (place->key != key && place->key != empty) place = slots + search(key);
    if (place->key != key) {
        *place = {key, V()};
        ++count;
    }
    return &place->value;
}

template<class V> void hash_table<V>::grow() {
    entry* old = slots;
    entry moved[firstCapacity];
    if (old == own) {
        std::copy(own, own + firstCapacity, moved);
        old = moved;
    }
    unsigned oldCapacity = std::exchange(capacity, capacity * 2);
    slots = allocate(capacity);
    clear(slots, capacity);
    count = 0;
    for (unsigned i = 0; i < oldCapacity; i++)
        if (old[i].key < erased) *findOrInsert(old[i].key) = old[i].value;
    if (old != moved) free(old);
}

template<class V> void hash_table<V>::copy(const hash_table& other) {
    slots = other.slots == other.own ? own : allocate(other.capacity);
    capacity = other.capacity;
    count = other.count;
    std::copy(other.slots, other.slots + other.capacity, slots);
}
