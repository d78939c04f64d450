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

    // The same field, with its offset counted from `place` instead of from the record's start. The field may
    // lie before `place`: distance() is then negative.
    member from(unsigned place) const { return {offset - place, type}; }
    int distance() const { return static_cast<int>(offset); }

    unsigned offset = 0;
    member_type* type = nullptr; // reference-counted; null in an empty member
};

// Construction, assignment and destruction as named functions. The member must be constructed already.
inline void init(member& m) { m = member(); }
inline void init(member& m, const member& other) { m = other; }
inline void init(member& m, unsigned offset, member_type* type) { m = member(offset, type); }
inline void assign(member& m, const member& other) { m = other; }
inline void destroy(member& m) { m = member(); }

// Joins fields of one record into a single member, whose raw form holds the raw forms of all the fields.
void mbr_pair(member& result, const member& first, const member& second);
void mbr_pair(member& result, const member& first, const member& second, const member& third);

// Describes one kind of value: its size, and how it turns into a raw byte string and back. The settings keep
// values in this raw form. There is one descriptor for each kind, but all plain kinds of the same size share
// a descriptor, and so do all opaque kinds of the same size.
struct member_type {
    int count;
    unsigned size;
    void (*fromRaw)(member_type* type, void* value, const string& raw);
    string (*toRaw)(member_type* type, const void* value);
    void (*release)(member_type* type); // called when `count` falls to 0; null if never freed
};

member_type* mbr_type_string();
member_type* mbr_type_NumberPair();
member_type* mbr_type_Raw();
member_type* mbr_type_Array();
member_type* mbr_type_BigArray();
member_type* mbr_type_generic(unsigned size); // plain values
member_type* mbr_type_opaque(unsigned size);  // any other kind that owns memory; it has no raw form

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

// The value of a member, or null when the member's kind is not T.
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
// For plain values: false, with the value untouched, unless the raw form has exactly the value's size.
template<class T> bool fromRaw(const string* raw, T* value) {
    static_assert(std::is_trivially_copyable_v<T>);
    if (!raw || raw->size() != sizeof(T)) return false;
    *value = fromRaw<T>(*raw);
    return true;
}
