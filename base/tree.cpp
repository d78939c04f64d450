#include "base/tree.h"

#include "base/check.h"

static tree_base::Side opposite(tree_base::Side side) {
    return side == tree_base::left ? tree_base::right : tree_base::left;
}

static tree_base::Node* outermost(tree_base::Node* node, tree_base::Side side) {
    while (node->child[side]) node = node->child[side];
    return node;
}

static bool isRed(const tree_base::Node* node) { return node && node->red; }

void tree_base::reset() {
    header = {nullptr, {&header, &header}, true};
    nodes = 0;
}

void tree_base::takeOver(Node* root, unsigned count) {
    reset();
    if (!root) return;
    header.parent = root;
    root->parent = &header;
    for (Side side : {left, right}) header.child[side] = outermost(root, side);
    nodes = count;
}

void tree_base::swap(tree_base& other) noexcept {
    Node* root = header.parent;
    const unsigned count = nodes;
    takeOver(other.header.parent, other.nodes);
    other.takeOver(root, count);
}

tree_base::Node* tree_base::next(Node* node) {
    if (node->child[right]) return outermost(node->child[right], left);
    Node* parent = node->parent;
    while (node == parent->child[right]) {
        node = parent;
        parent = parent->parent;
    }
    // When the root is the last node, the climb overshoots: `node` is then the header, which is the end
    // position, and `parent` is the root again.
    return node->child[right] == parent ? node : parent;
}

tree_base::Node* tree_base::prev(Node* node) {
    const bool isHeader = node->red && node->parent->parent == node;
    if (isHeader) return node->child[right];
    if (node->child[left]) return outermost(node->child[left], right);
    while (node == node->parent->child[left]) node = node->parent;
    return node->parent;
}

// Moves the node down to that side; its child from the other side takes its place.
void tree_base::rotate(Node* node, Side side) {
    Node* up = node->child[opposite(side)];
    node->child[opposite(side)] = up->child[side];
    if (up->child[side]) up->child[side]->parent = node;
    replaceChild(node, up);
    up->child[side] = node;
    node->parent = up;
}

void tree_base::replaceChild(Node* old, Node* replacement) {
    Node* parent = old->parent;
    if (parent == &header)
        header.parent = replacement;
    else
        parent->child[parent->child[right] == old] = replacement;
    if (replacement) replacement->parent = parent;
}

tree_base::Node* tree_base::insertNode(Node* parent, Side side, Node* node) {
    check(parent && node);
    *node = {parent, {nullptr, nullptr}, true};
    if (parent == &header) {
        header = {node, {node, node}, true};
    } else {
        parent->child[side] = node;
        if (header.child[side] == parent) header.child[side] = node;
    }
    ++nodes;

    Node* inserted = node;
    while (node != header.parent && node->parent->red) {
        parent = node->parent;
        Node* grandparent = parent->parent;
        side = parent == grandparent->child[left] ? left : right;
        Node* uncle = grandparent->child[opposite(side)];
        grandparent->red = true;
        if (isRed(uncle)) {
            parent->red = uncle->red = false;
            node = grandparent;
            continue;
        }
        if (node == parent->child[opposite(side)]) {
            rotate(parent, side);
            parent = node;
        }
        parent->red = false;
        rotate(grandparent, opposite(side));
        break;
    }
    header.parent->red = false;
    return inserted;
}

void tree_base::unlink(Node* node) {
    // `leaving` is the node whose place in the tree becomes free: the node itself or, if the node has two
    // children, its successor, which then moves into the node's place.
    Node* leaving = node->child[left] && node->child[right] ? outermost(node->child[right], left) : node;
    Node* child = leaving->child[leaving->child[left] ? left : right];
    Node* parent = leaving->parent;
    const bool leavesRed = leaving->red;
    for (Side side : {left, right})
        if (header.child[side] == node) header.child[side] = child ? outermost(child, side) : parent;

    replaceChild(leaving, child);
    if (leaving != node) {
        if (parent == node) parent = leaving;
        replaceChild(node, leaving);
        leaving->red = node->red;
        for (Side side : {left, right}) {
            leaving->child[side] = node->child[side];
            if (leaving->child[side]) leaving->child[side]->parent = leaving;
        }
    }
    --nodes;
    if (!leavesRed) balanceAfterErase(child, parent);
}

// The paths through the node (which may be null) are one black node short.
void tree_base::balanceAfterErase(Node* node, Node* parent) {
    while (node != header.parent && !isRed(node)) {
        const Side side = node == parent->child[left] ? left : right, far = opposite(side);
        Node* sibling = parent->child[far];
        if (sibling->red) {
            sibling->red = false;
            parent->red = true;
            rotate(parent, side);
            sibling = parent->child[far];
        }
        if (!isRed(sibling->child[left]) && !isRed(sibling->child[right])) {
            sibling->red = true;
            node = parent;
            parent = node->parent;
            continue;
        }
        if (!isRed(sibling->child[far])) {
            sibling->child[side]->red = false;
            sibling->red = true;
            rotate(sibling, far);
            sibling = parent->child[far];
        }
        sibling->red = parent->red;
        parent->red = sibling->child[far]->red = false;
        rotate(parent, side);
        return;
    }
    if (node) node->red = false;
}
