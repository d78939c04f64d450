#pragma once

#include "base/tree.h"

// What a map holds for each key.
template<class K, class V> struct KeyAndValue {
    const K key;
    V value = {};
};

// A sorted map. Its operations are those of tree; walk it with `for (auto& [key, value] : map)`.
template<class K, class V> class map : public tree<K, KeyAndValue<K, V>> {
public:
    // The key's value; a default value is inserted when the key is new.
    V& operator[](const K& key) { return this->insertNew(key, key).first->value; }

    using tree<K, KeyAndValue<K, V>>::insertUnique;
    auto insertUnique(const K& key, const V& value) { return this->insertNew(key, key, value); }
};

// A sorted set. Its operations are those of tree.
template<class K> using set = tree<K, const K>;
