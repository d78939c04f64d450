#pragma once

#include <utility>

#include "base/position.h"

// A red-black tree's links and balance; it knows nothing of values. The node `header` is the end position:
// its parent is the root, its children are the first and the last node (itself when the tree is empty).
class tree_base {
public:
    enum Side { left, right };
    struct Node {
        Node* parent;
        Node* child[2];
        bool red;
    };

    tree_base() { reset(); }
    tree_base(const tree_base&) = delete;
    tree_base& operator=(const tree_base&) = delete;

    unsigned size() const { return nodes; }
    bool empty() const { return nodes == 0; }
    void swap(tree_base& other) noexcept;

    static Node* next(Node* node);
    static Node* prev(Node* node);

protected:
    void reset();
    Node* insertNode(Node* parent, Side side, Node* node);
    void unlink(Node* node);
    void takeOver(Node* root, unsigned count); // makes a finished tree of `count` nodes the content

    Node header;

private:
    void replaceChild(Node* old, Node* replacement);
    void rotate(Node* node, Side side);
    void balanceAfterErase(Node* node, Node* parent);

    unsigned nodes;
};

// The sorted values of a map or set (map.h). The values never move: a position stays good until its own value
// is erased. Two keys are equal when neither comes before the other. A tree points into itself, so it can't
// lie in a vector.
template<class K, class Value> class tree : public tree_base {
    using ValueNode = ::ValueNode<Node, Value>;

public:
    using value_type = Value;
    using iterator = Position<tree_base, Value, Value>;
    using const_iterator = Position<tree_base, Value, const Value>;

    tree() = default;
    tree(const tree& other) { assign(other); }
    tree(tree&& other) noexcept { swap(other); }
    ~tree() { destroy(header.parent); }
    tree& operator=(const tree& other) {
        assign(other);
        return *this;
    }
    tree& operator=(tree&& other) noexcept {
        swap(other);
        return *this;
    }
    void assign(const tree& other) {
        if (this == &other) return;
        clear();
        takeOver(copy(other.header.parent, &header), other.size());
    }

    iterator begin() { return header.child[left]; }
    iterator end() { return &header; }
    const_iterator begin() const { return header.child[left]; }
    const_iterator end() const { return &header; }

    iterator find(const K& key) { return findNode(key); }
    const_iterator find(const K& key) const { return findNode(key); }
    // lowerBound: the first value whose key is not less than `key`. upperBound: the first whose key is
    // greater.
    iterator lowerBound(const K& key) { return descend(Before(key)).following; }
    const_iterator lowerBound(const K& key) const { return descend(Before(key)).following; }
    iterator upperBound(const K& key) { return descend(NotAfter(key)).following; }
    const_iterator upperBound(const K& key) const { return descend(NotAfter(key)).following; }
    unsigned count(const K& key) const { return std::distance(lowerBound(key), upperBound(key)); }

    // Returns the key's position, and whether the key is new. An existing value is not replaced.
    std::pair<iterator, bool> insertUnique(const Value& value) { return insertNew(keyOf(value), value); }
    // Inserts the value after all values that have an equal key.
    iterator insertEqual(const Value& value) {
        const Place place = descend(NotAfter(keyOf(value)));
        return insertNode(place.parent, place.side, new ValueNode(value));
    }
    // The same two insertions, but without a search when the value belongs right before the hint.
    iterator insertUnique(const_iterator hint, const Value& value) {
        const K& key = keyOf(value);
        const bool fits =
            (hint == begin() || keyOf(*std::prev(hint)) < key) && (hint == end() || key < keyOf(*hint));
        return fits ? insertBefore(hint.getNode(), value) : insertUnique(value).first;
    }
    iterator insertEqual(const_iterator hint, const Value& value) {
        const K& key = keyOf(value);
        const bool fits =
            (hint == begin() || !(key < keyOf(*std::prev(hint)))) && (hint == end() || !(keyOf(*hint) < key));
        return fits ? insertBefore(hint.getNode(), value) : insertEqual(value);
    }

    // The first two return the position after the erased values. The third erases the first value with that
    // key, and returns how many it erased: 1 or 0.
    iterator erase(const_iterator position) {
        Node* following = next(position.getNode());
        unlink(position.getNode());
        delete static_cast<ValueNode*>(position.getNode());
        return following;
    }
    iterator erase(const_iterator from, const_iterator to) {
        while (from != to) from = erase(from);
        return to.getNode();
    }
    unsigned erase(const K& key) {
        const iterator found = find(key);
        if (found == end()) return 0;
        erase(found);
        return 1;
    }
    void clear() {
        Node* root = header.parent;
        reset();
        destroy(root);
    }

protected:
    // Builds the value from the arguments, but only when the key is new.
    template<class... Arguments> std::pair<iterator, bool> insertNew(const K& key, Arguments&&... arguments) {
        const Place place = descend(Before(key));
        if (place.following != &header && !(key < keyAt(place.following))) return {place.following, false};
        return {insertNode(place.parent, place.side, new ValueNode(std::forward<Arguments>(arguments)...)),
                true};
    }

private:
    struct Place {
        const Node* following;
        Node* parent;
        Side side;
    };
    struct Before {
        explicit Before(const K& key) : key(key) {}
        bool operator()(const K& other) const { return other < key; }
        const K& key;
    };
    struct NotAfter {
        explicit NotAfter(const K& key) : key(key) {}
        bool operator()(const K& other) const { return !(key < other); }
        const K& key;
    };

    static const K& keyOf(const Value& value) {
        if constexpr (std::is_same_v<std::remove_const_t<Value>, K>)
            return value;
        else
            return value.key;
    }
    static const K& keyAt(const Node* node) { return keyOf(static_cast<const ValueNode*>(node)->value); }

    // The place just after all the keys for which the test holds.
    template<class Test> Place descend(Test isBehind) const {
        Place place{&header, const_cast<Node*>(&header), left};
        for (Node* node = header.parent; node; node = node->child[place.side]) {
            for (const Node* child : node->child) __builtin_prefetch(child); // loads during the comparison
            place.parent = node;
            place.side = isBehind(keyAt(node)) ? right : left;
            if (place.side == left) place.following = node;
        }
        return place;
    }
    const Node* findNode(const K& key) const {
        const Node* node = descend(Before(key)).following;
        return node != &header && key < keyAt(node) ? &header : node;
    }

    // Either `following` has no left child or the node before it has no right child: the new node goes there.
    iterator insertBefore(Node* following, const Value& value) {
        if (following == &header && empty()) return insertNode(&header, left, new ValueNode(value));
        if (following != &header && !following->child[left])
            return insertNode(following, left, new ValueNode(value));
        return insertNode(prev(following), right, new ValueNode(value));
    }

    // copy and destroy loop down the left side and recurse into the right, no deeper than the tree is high.
    static Node* copy(const Node* from, Node* parent) {
        Node* top = nullptr;
        for (Node** link = &top; from; from = from->child[left]) {
            Node* node = *link = new ValueNode(static_cast<const ValueNode*>(from)->value);
            node->parent = parent;
            node->red = from->red;
            node->child[left] = nullptr;
            node->child[right] = copy(from->child[right], node);
            parent = node;
            link = &node->child[left];
        }
        return top;
    }
    static void destroy(Node* node) {
        while (node) {
            destroy(node->child[right]);
            delete static_cast<ValueNode*>(std::exchange(node, node->child[left]));
        }
    }
};
