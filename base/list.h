#pragma once

#include <cstddef>
#include <initializer_list>
#include <iterator>
#include <utility>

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

protected:
    static Node* linkBefore(Node* position, Node* node);
    static Node* unlinkRange(Node* first, Node* last);
    static void splice(Node* position, Node* first, Node* last);

    Node* sentinel;
};

// A list whose elements stay where they are while others come and go: a position stays good until its own
// element is erased.
template<class T> class list : public list_base {
    struct ValueNode : Node {
        explicit ValueNode(const T& value) : value(value) {}
        T value;
    };

    template<class Seen> class Position {
    public:
        using iterator_category = std::bidirectional_iterator_tag;
        using value_type = T;
        using difference_type = std::ptrdiff_t;
        using pointer = Seen*;
        using reference = Seen&;

        Position() = default;
        Position(Node* node) : node(node) {}
        operator Position<const Seen>() const { return node; }
        Seen& operator*() const { return static_cast<ValueNode*>(node)->value; }
        Seen* operator->() const { return &**this; }
        Position& operator++() { return *this = node->next; }
        Position& operator--() { return *this = node->prev; }
        Position operator++(int) { return std::exchange(node, node->next); }
        Position operator--(int) { return std::exchange(node, node->prev); }
        bool operator==(const Position& other) const { return node == other.node; }

    private:
        friend list;
        Node* node = nullptr;
    };

public:
    using value_type = T;
    using iterator = Position<T>;
    using const_iterator = Position<const T>;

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
        return linkBefore(position.node, new ValueNode(value));
    }
    template<class Iterator> void insert(const_iterator position, Iterator from, Iterator to) {
        for (; from != to; ++from) insert(position, *from);
    }

    // Both answer the following position.
    iterator erase(const_iterator position) { return erase(position, position.node->next); }
    iterator erase(const_iterator from, const_iterator to) {
        unlinkRange(from.node, to.node);
        while (from != to) delete static_cast<ValueNode*>((from++).node);
        return to.node;
    }
    void remove(const T& value); // every equal element
    void clear() { erase(begin(), end()); }

    // Moves elements, of this list or another, before a position that is not among them.
    void splice(const_iterator position, const_iterator from, const_iterator to) {
        list_base::splice(position.node, from.node, to.node);
    }
    // The element after n others, or the end; n keeps the steps that were not taken.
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
