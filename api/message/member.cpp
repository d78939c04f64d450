#include "api/message/member.h"

#include <cstring>

#include "base/map.h"

static void release(member_type* type) {
    if (type && --type->count == 0 && type->release) type->release(type);
}

member::member(unsigned offset, member_type* type) : offset(offset), type(type) {
    if (type) ++type->count;
}

member::~member() { release(type); }

member& member::operator=(const member& other) {
    if (other.type) ++other.type->count;
    release(type);
    offset = other.offset;
    type = other.type;
    return *this;
}

// Two raw forms in one string: the length of the first form in two bytes, then both forms. A first form that
// is too long for these two bytes could not be split from the second again, so it is left empty.
static string join(const string& first, const string& second) {
    unsigned length = first.size() <= 0xffff ? first.size() : 0;
    string joined;
    joined.append(static_cast<char>(length)).append(static_cast<char>(length >> 8));
    return joined.append(first, 0, length).append(second);
}

static void split(const string& raw, string& first, string& second) {
    unsigned char length[2] = {};
    raw.copy(reinterpret_cast<char*>(length), 2);
    unsigned end = 2 + length[0] + 256 * length[1];
    if (raw.size() <= 2 || end > raw.size()) {
        first = raw;
        second.clear();
        return;
    }
    first = raw.substr(2, end - 2);
    second = raw.substr(end);
}

template<class T> static string bytesOf(const T* data, unsigned count) {
    return string(reinterpret_cast<const char*>(data), count * sizeof(T));
}

template<class T> static member_type* arrayType() {
    static member_type type = {1, sizeof(vector<T>),
                               [](member_type*, void* value, const string& raw) {
                                   vector<T> array(raw.size() / sizeof(T));
                                   if (!array.empty())
                                       memcpy(array.begin(), raw.c_str(), array.size() * sizeof(T));
                                   static_cast<vector<T>*>(value)->swap(array);
                               },
                               [](member_type*, const void* value) {
                                   auto& array = *static_cast<const vector<T>*>(value);
                                   return bytesOf(array.begin(), array.size());
                               },
                               nullptr};
    return &type;
}

member_type* mbr_type_Raw() { return arrayType<unsigned char>(); }
member_type* mbr_type_Array() { return arrayType<unsigned>(); }
member_type* mbr_type_BigArray() { return arrayType<unsigned long long>(); }

member_type* mbr_type_string() {
    static member_type type = {
        1, sizeof(string),
        [](member_type*, void* value, const string& raw) { *static_cast<string*>(value) = raw; },
        [](member_type*, const void* value) { return *static_cast<const string*>(value); }, nullptr};
    return &type;
}

member_type* mbr_type_NumberPair() {
    static member_type type = {
        1, sizeof(NumberPair),
        [](member_type*, void* value, const string& raw) {
            string first, second;
            split(raw, first, second);
            auto& pair = *static_cast<NumberPair*>(value);
            pair = {fromRaw<unsigned>(first.substr(0, 4)), fromRaw<unsigned>(second.substr(0, 4))};
        },
        [](member_type*, const void* value) {
            auto& pair = *static_cast<const NumberPair*>(value);
            return join(toRaw(pair.first), toRaw(pair.second));
        },
        nullptr};
    return &type;
}

static member_type* makePlainType(unsigned size) {
    return new member_type{1, size,
                           [](member_type* type, void* value, const string& raw) {
                               if (raw.size() == type->size) raw.copy(static_cast<char*>(value), type->size);
                           },
                           [](member_type* type, const void* value) {
                               return bytesOf(static_cast<const char*>(value), type->size);
                           },
                           [](member_type* type) { delete type; }};
}

// The cache holds a reference to each descriptor, so the descriptors are never released.
member_type* mbr_type_generic(unsigned size) {
    static member_type* small[32];
    if (size < 32) return small[size] ? small[size] : small[size] = makePlainType(size);
    static auto& large = *new vector<member_type*>;
    for (member_type* type : large)
        if (type->size == size) return type;
    large.push_back(makePlainType(size));
    return large.back();
}

member_type* mbr_type_opaque(unsigned size) {
    static auto& types = *new map<unsigned, member_type>;
    const member_type type = {1, size, [](member_type*, void*, const string&) {},
                              [](member_type*, const void*) { return string(); }, nullptr};
    return &types.insertUnique(size, type).first->value;
}

namespace {

struct PairType : member_type {
    PairType(const member& first, const member& second)
        : member_type{0, 0, read, write, [](member_type* type) { delete static_cast<PairType*>(type); }},
          first(first), second(second) {}

    static void readPart(const member& m, void* record, const string& raw) {
        m.type->fromRaw(m.type, static_cast<char*>(record) + m.offset, raw);
    }
    static string writePart(const member& m, const void* record) {
        return m.type->toRaw(m.type, static_cast<const char*>(record) + m.offset);
    }
    static void read(member_type* type, void* record, const string& raw) {
        auto* pair = static_cast<PairType*>(type);
        string rawFirst, rawSecond;
        split(raw, rawFirst, rawSecond);
        readPart(pair->first, record, rawFirst);
        readPart(pair->second, record, rawSecond);
    }
    static string write(member_type* type, const void* record) {
        auto* pair = static_cast<PairType*>(type);
        return join(writePart(pair->first, record), writePart(pair->second, record));
    }

    member first, second;
};

} // namespace

void mbr_pair(member& result, const member& first, const member& second) {
    result = member(0, new PairType(first, second));
}

void mbr_pair(member& result, const member& first, const member& second, const member& third) {
    member rest;
    mbr_pair(rest, second, third);
    mbr_pair(result, first, rest);
}
