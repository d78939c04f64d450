#pragma once

#include <cstddef>
#include <iterator>
#include <utility>

// What linked collections (list.h, tree.h) have in common: a node that carries a value after its links, and
// Position, the iterator over such nodes.

template<class Node, class Value> struct ValueNode : Node {
    template<class... Arguments>
    explicit ValueNode(Arguments&&... arguments) : value{std::forward<Arguments>(arguments)...} {}
    Value value;
};

// Links is the collection's base class, whose `next` and `prev` give a node's neighbours. Seen is the type
// that the iterator yields: Value, or const Value where it may only be read.
template<class Links, class Value, class Seen> class Position {
    using Node = typename Links::Node;

public:
    using iterator_category = std::bidirectional_iterator_tag;
    using value_type = Value;
    using difference_type = std::ptrdiff_t;
    using pointer = Seen*;
    using reference = Seen&;

    Position() = default;
    Position(const Node* node) : node(const_cast<Node*>(node)) {}
    operator Position<Links, Value, const Seen>() const { return node; }
    Node* getNode() const { return node; }

    Seen& operator*() const { return static_cast<ValueNode<Node, Value>*>(node)->value; }
    Seen* operator->() const { return &**this; }
    Position& operator++() { return *this = Links::next(node); }
    Position& operator--() { return *this = Links::prev(node); }
    Position operator++(int) { return std::exchange(node, Links::next(node)); }
    Position operator--(int) { return std::exchange(node, Links::prev(node)); }
    bool operator==(const Position& other) const { return node == other.node; }

private:
    Node* node = nullptr;
};
