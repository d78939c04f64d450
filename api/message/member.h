#pragma once

#include "base/numberpair.h"
#include "base/string.h"
#include "base/vector.h"

struct member_type;

// Names one typed field inside a record: where it lies, and what kind of value it is.
struct member {
    member() = default;
    member(unsigned offset, member_type* type);
    member(const member& other) : member(other.offset, other.type) {}
    member& operator=(const member& other);
    ~member();

    // The same field as seen from a place within the record, before which it may lie.
    member from(unsigned place) const { return {offset - place, type}; }
    int distance() const { return static_cast<int>(offset); }

    unsigned offset = 0;
    member_type* type = nullptr; // counted; null in an empty member
};

// The same by name, for members that exist already.
inline void init(member& m) { m = member(); }
inline void init(member& m, const member& other) { m = other; }
inline void init(member& m, unsigned offset, member_type* type) { m = member(offset, type); }
inline void assign(member& m, const member& other) { m = other; }
inline void destroy(member& m) { m = member(); }

// Joins fields of one record into one, whose raw form holds those of all.
void mbr_pair(member& result, const member& first, const member& second);
void mbr_pair(member& result, const member& first, const member& second, const member& third);

// Knows one kind of value: its size, and how it turns into a raw byte string and back. That form is what the
// settings keep. There is one descriptor for each kind, and all plain kinds of one size share theirs, as do
// all that hold memory of their own.
struct member_type {
    int count;
    unsigned size;
    void (*fromRaw)(member_type* type, void* value, const string& raw);
    string (*toRaw)(member_type* type, const void* value);
    void (*release)(member_type* type); // called when the count falls to 0; null for those that live for ever
};

member_type* mbr_type_string();
member_type* mbr_type_NumberPair();
member_type* mbr_type_Raw();
member_type* mbr_type_Array();
member_type* mbr_type_BigArray();
member_type* mbr_type_generic(unsigned size); // plain values
member_type* mbr_type_opaque(unsigned size);  // any other that holds memory of its own: it has no raw form

// The descriptor of the values of type T.
template<class T> member_type* mbr_type() {
    if constexpr (std::is_same_v<T, string>)
        return mbr_type_string();
    else if constexpr (std::is_same_v<T, NumberPair>)
        return mbr_type_NumberPair();
    else if constexpr (std::is_same_v<T, vector<unsigned char>>)
        return mbr_type_Raw();
    else if constexpr (std::is_same_v<T, vector<unsigned>>)
        return mbr_type_Array();
    else if constexpr (std::is_same_v<T, vector<unsigned long long>>)
        return mbr_type_BigArray();
    else if constexpr (std::is_trivially_copyable_v<T>)
        return mbr_type_generic(sizeof(T));
    else
        return mbr_type_opaque(sizeof(T));
}

// The value of a member, or null when it is of another kind.
template<class T> T* memberPtr(void* record, const member& m) {
    if (m.type != mbr_type<T>()) return nullptr;
    return reinterpret_cast<T*>(static_cast<char*>(record) + m.distance());
}

template<class T> string toRaw(const T& value) {
    member_type* type = mbr_type<T>();
    return type->toRaw(type, &value);
}

template<class T> T fromRaw(const string& raw) {
    T value{};
    member_type* type = mbr_type<T>();
    type->fromRaw(type, &value, raw);
    return value;
}
template<class T> T fromRaw(const string* raw, const T& missing) { return raw ? fromRaw<T>(*raw) : missing; }
// For plain records: false, with the value untouched, unless the raw form has exactly its size.
template<class T> bool fromRaw(const string* raw, T* value) {
    static_assert(std::is_trivially_copyable_v<T>);
    if (!raw || raw->size() != sizeof(T)) return false;
    *value = fromRaw<T>(*raw);
    return true;
}
