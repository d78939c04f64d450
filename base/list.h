#pragma once

#include <initializer_list>
#include <utility>

#include "base/position.h"

// The links of a list: a ring of nodes around a sentinel, which is the end position.
class list_base {
public:
    struct Node {
        Node* next;
        Node* prev;
    };

    list_base() : sentinel(new Node) { sentinel->next = sentinel->prev = sentinel; }
    list_base(const list_base&) = delete;
    list_base& operator=(const list_base&) = delete;
    ~list_base() { delete sentinel; }

    bool empty() const { return sentinel->next == sentinel; }
    unsigned size() const; // walks the list
    void swap(list_base& other) noexcept { std::swap(sentinel, other.sentinel); }
    void reverse();

    static Node* next(const Node* node) { return node->next; }
    static Node* prev(const Node* node) { return node->prev; }

protected:
    static Node* linkBefore(Node* position, Node* node);
    static Node* unlinkRange(Node* first, Node* last);
    static void splice(Node* position, Node* first, Node* last);

    Node* sentinel;
};

// A list whose elements stay where they are while others come and go: a position stays good until its own
// element is erased.
template<class T> class list : public list_base {
    using ValueNode = ::ValueNode<Node, T>;

public:
    using value_type = T;
    using iterator = Position<list_base, T, T>;
    using const_iterator = Position<list_base, T, const T>;

    list() = default;
    list(std::initializer_list<T> values) { insert(end(), values.begin(), values.end()); }
    list(const list& other) { insert(end(), other.begin(), other.end()); }
    list(list&& other) { swap(other); }
    ~list() { clear(); }
    list& operator=(list other) noexcept {
        swap(other);
        return *this;
    }

    iterator begin() { return sentinel->next; }
    iterator end() { return sentinel; }
    const_iterator begin() const { return sentinel->next; }
    const_iterator end() const { return sentinel; }

    void push_back(const T& value) { insert(end(), value); }
    iterator insert(const_iterator position, const T& value) {
        return linkBefore(position.getNode(), new ValueNode(value));
    }
    template<class Iterator> void insert(const_iterator position, Iterator from, Iterator to) {
        for (; from != to; ++from) insert(position, *from);
    }

    // Both return the position after the erased elements.
    iterator erase(const_iterator position) { return erase(position, next(position.getNode())); }
    iterator erase(const_iterator from, const_iterator to) {
        unlinkRange(from.getNode(), to.getNode());
        while (from != to) delete static_cast<ValueNode*>((from++).getNode());
        return to.getNode();
    }
    void remove(const T& value); // every equal element
    void clear() { erase(begin(), end()); }

    // Moves elements, of this list or another, before a position that is not among them.
    void splice(const_iterator position, const_iterator from, const_iterator to) {
        list_base::splice(position.getNode(), from.getNode(), to.getNode());
    }
    // The position n steps from the beginning, or the end if the list is shorter. `n` is left with the number
    // of steps that could not be taken.
    iterator advance(unsigned& n) {
        iterator position = begin();
        for (; n && position != end(); --n) ++position;
        return position;
    }
};

template<class T> void list<T>::remove(const T& value) {
    const T wanted = value; // the value may be one of the elements
    for (iterator i = begin(); i != end();) i = *i == wanted ? erase(i) : std::next(i);
}
