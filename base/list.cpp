#include "base/list.h"

unsigned list_base::size() const {
    unsigned count = 0;
    for (const Node* node = sentinel->next; node != sentinel; node = node->next) ++count;
    return count;
}

void list_base::reverse() {
    Node* node = sentinel;
    do {
        std::swap(node->next, node->prev);
        node = node->prev;
    } while (node != sentinel);
}

list_base::Node* list_base::linkBefore(Node* position, Node* node) {
    node->next = position;
    node->prev = position->prev;
    return position->prev = position->prev->next = node;
}

list_base::Node* list_base::unlinkRange(Node* first, Node* last) {
    first->prev->next = last;
    last->prev = first->prev;
    return last;
}

void list_base::splice(Node* position, Node* first, Node* last) {
    if (position == last || first == last) return;
    Node* end = last->prev;
    unlinkRange(first, last);
    first->prev = position->prev;
    position->prev->next = first;
    end->next = position;
    position->prev = end;
}
