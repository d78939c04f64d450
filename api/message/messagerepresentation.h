#pragma once

#include <atomic>
#include <optional>

#include "api/message/fieldtable.h"
#include "api/message/message.h"

// What a message holds, shared by the files that work on all of its fields: message.cpp, encoding.cpp,
// dump.cpp.
namespace nv {

// A "listed" field, which is kept in a linked list: every field but single booleans and 32-bit numbers. The
// type in the tag tells which node_of<T> the node really is.
struct node {
    explicit node(unsigned tag) : tag(tag) {}

    unsigned tag;
    node* next = nullptr;
};

template<class T> struct node_of : node {
    explicit node_of(unsigned tag) : node(tag) {}
    node_of(unsigned tag, const T& value) : node(tag), value(value) {}

    T value{};
};

template<class T> T& valueOf(node* field) { return static_cast<node_of<T>*>(field)->value; }

inline node* findIn(node* list, unsigned tag) {
    while (list && list->tag != tag) list = list->next;
    return list;
}

// Calls the action with the C++ type of a listed field as its template argument. A raw field and a nested
// message are both bytes.
template<class Action> auto withType(unsigned tag, Action action) {
    switch (tag & typeMask) {
    case u64Type:
        return action.template operator()<unsigned long long>();
    case addr6Type:
        return action.template operator()<IP6Address>();
    case stringType:
        return action.template operator()<string>();
    case arrayType + boolType:
        return action.template operator()<vector<bool>>();
    case arrayType + u32Type:
        return action.template operator()<vector<unsigned>>();
    case arrayType + u64Type:
        return action.template operator()<vector<unsigned long long>>();
    case arrayType + addr6Type:
        return action.template operator()<vector<IP6Address>>();
    case arrayType + stringType:
        return action.template operator()<vector<string>>();
    case arrayType + rawType:
    case arrayType + messageType:
        return action.template operator()<vector<bytes>>();
    default:
        return action.template operator()<bytes>();
    }
}

// Calls the action with the value of a listed field.
template<class Action> auto withValue(node* field, Action action) {
    return withType(field->tag, [&]<class T>() { return action(valueOf<T>(field)); });
}

// Copies of a message share one of these until one of them is changed.
struct message_rep {
    message_rep() = default;
    message_rep(const message_rep& other); // all fields, in the same order
    message_rep& operator=(const message_rep&) = delete;
    ~message_rep();

    node*& listOf(unsigned tag) { return tag & arrayType ? arrays : scalars; }
    template<class T> T& addListed(unsigned tag) { // the message must not have this field yet
        node*& list = listOf(tag);
        node* field = make<T>(tag);
        field->next = std::exchange(list, field);
        return valueOf<T>(field);
    }
    template<class T, class... Value> node* make(unsigned tag, const Value&... value) {
        constexpr unsigned size = sizeof(node_of<T>);
        void* place = used + size <= sizeof room ? room + used : ::operator new(size);
        if (place == room + used) used += size;
        return new (place) node_of<T>(tag, value...);
    }
    void destroy(node* field);
    bool* findBool(unsigned tag);
    bool* findOrAddBool(unsigned tag);
    // Calls the action with the tag and the value of every boolean.
    template<class Action> void forEachBool(Action action) const {
        if (boolTag != noTag) action(boolTag, boolValue);
        if (!bools) return;
        for (unsigned i = bools->next(noTag); i < bools->getCapacity(); i = bools->next(i))
            action(bools->at(i).key, bools->at(i).value);
    }
    void moveBoolToTable();

    static constexpr unsigned noTag = 0xffffffff;

    // Atomic for the threads of add-ons: also their own messages begin as the empty one, which all share.
    std::atomic<int> count = 1;
    bool isPinned = false; // somebody may hold a pointer into it, so no second message may share it

    // A message's only boolean lies in boolValue and boolTag. When a second boolean is added, both go into
    // the table `bools`, which is used from then on.
    bool boolValue = false;
    unsigned boolTag = noTag;
    std::optional<hash_table<bool>> bools;

    hash_table<unsigned> numbers;
    node* scalars = nullptr; // new fields go to the front
    node* arrays = nullptr;

    // The first listed fields are built in `room`, of which `used` bytes are taken; further fields go to the
    // heap.
    unsigned used = 0;
    alignas(node) unsigned char room[10 * sizeof(node_of<string>)];
};

} // namespace nv
