/*
 * Turns a flat list of rows into tree order. The constructor makes a node for each row, links
 * nodes to their parents, adds ancestors that only the source knows, and cuts circles; flatten
 * then sorts and walks down from the roots. Cutting comes first, because a circle has no root from
 * which the walk could reach it.
 */
#include "ui/table/treeorder.h"

#include <deque>
#include <unordered_map>

namespace {

struct Node {
    Row* row = nullptr;
    bool isShown = false;
    Node* parent = nullptr;
    const Node* reachedFrom = nullptr; // in the search for circles
    vector<Node*> children;            // in reverse order
};

class Forest {
public:
    Forest(const vector<Row*>& rows, IRowSource& source);
    vector<Row*> flatten(const RowSorter& sorter);

private:
    Node* findOrAdd(unsigned key, IRowSource& source);
    static void cutCircleAbove(Node* start);

    std::unordered_map<unsigned, Node> nodes;
    vector<Row*> all;
    std::deque<Row> hiddenAncestors;
};

Forest::Forest(const vector<Row*>& rows, IRowSource& source) : all(rows) {
    nodes.reserve(rows.size());
    for (Row* row : rows) {
        Node& node = nodes[row->key];
        node.row = row;
        node.isShown = true;
    }
    for (unsigned i = 0; i < all.size(); ++i) { // ancestors without a row are appended as the loop runs
        const Row* row = all[i];
        Node* parent = findOrAdd(source.getParentID(row->item), source);
        nodes[row->key].parent = parent;
    }
    for (auto& [key, node] : nodes) cutCircleAbove(&node);
}

Node* Forest::findOrAdd(unsigned key, IRowSource& source) {
    if (key == noID) return nullptr;
    if (auto found = nodes.find(key); found != nodes.end()) return &found->second;
    IObject* item = source.find(key);
    if (!item) return nullptr;
    // Pointers to nodes and hidden rows are kept while both containers grow; unordered_map and
    // deque leave their elements in place when they do.
    Node& node = nodes[key];
    node.row = &hiddenAncestors.emplace_back(Row{item, key});
    all.push_back(node.row);
    return &node;
}

void Forest::cutCircleAbove(Node* start) {
    if (start->reachedFrom) return;
    Node* met = start;
    for (; met && !met->reachedFrom; met = met->parent) met->reachedFrom = start;
    // A mark from another start means that this path joins one already handled. Example with
    // parents 5 to 7, 7 to 3 and 3 to 7: from 5 the marks reach 7 and 3, then 7 is met again. The
    // circle is 7 and 3, so 3 becomes a root.
    if (!met || met->reachedFrom != start) return;
    Node* lowest = met;
    for (Node* node = met->parent; node != met; node = node->parent)
        if (node->row->key < lowest->row->key) lowest = node;
    lowest->parent = nullptr;
}

// Doesn't recurse, since the router's data decides how deep the tree is.
vector<Row*> Forest::flatten(const RowSorter& sorter) {
    sorter.sort(all);
    vector<Node*> waiting; // a stack: the next node to visit is the last
    for (unsigned i = all.size(); i-- > 0;) {
        Node& node = nodes[all[i]->key];
        (node.parent ? node.parent->children : waiting).push_back(&node);
    }

    vector<Row*> shown;
    while (!waiting.empty()) {
        Node* node = waiting.back();
        waiting.erase(&waiting.back());
        node->row->depth = node->parent ? node->parent->row->depth + 1 : 0;
        // Hidden ancestors stay out of the result, which outlives the Forest that owns them.
        if (node->isShown) shown.push_back(node->row);
        for (Node* child : node->children) waiting.push_back(child);
    }
    return shown;
}

} // namespace

void sortAsTree(vector<Row*>& rows, IRowSource& source, const RowSorter& sorter) {
    rows = Forest(rows, source).flatten(sorter);
}
