#include "api/container/objectorder.h"

ObjectOrder::Link* ObjectOrder::find(unsigned id) {
    auto found = links.find(id);
    return found == links.end() ? nullptr : &found->value;
}

void ObjectOrder::linkBefore(Link* link, Link* next) {
    link->next = next;
    link->prev = next->prev;
    link->prev->next = next->prev = link;
    // The indexes from here on have changed.
    for (; link != &end && link->index != -1; link = link->next) link->index = -1;
    for (; next != &end && next->index != -1; next = next->next) next->index = -1;
}

void ObjectOrder::unlink(Link* link) {
    for (Link* moved = link; moved != &end && moved->index != -1; moved = moved->next) moved->index = -1;
    link->prev->next = link->next;
    link->next->prev = link->prev;
}

bool ObjectOrder::moveBefore(Link* link, Link* next) {
    if (link == next || link->next == next) return false;
    unlink(link);
    linkBefore(link, next);
    return true;
}

void ObjectOrder::insert(unsigned id, unsigned nextID) {
    auto [place, isNew] = links.insertUnique({id, {id}});
    if (!isNew) unlink(&place->value);
    Link* next = nextID == id ? nullptr : find(nextID);
    linkBefore(&place->value, next ? next : &end);
}

bool ObjectOrder::place(unsigned id, unsigned nextID) {
    Link* link = find(id);
    Link* next = find(nextID);
    return link && moveBefore(link, next ? next : &end);
}

bool ObjectOrder::placeAfter(unsigned id, unsigned previousID) {
    Link* link = find(id);
    Link* previous = find(previousID);
    if (!link || link == previous) return false;
    return moveBefore(link, (previous ? previous : &end)->next);
}

void ObjectOrder::erase(unsigned id) {
    Link* link = find(id);
    if (!link) return;
    unlink(link);
    links.erase(id);
}

unsigned ObjectOrder::getNext(unsigned id) const {
    auto found = links.find(id);
    return found == links.end() ? noID : found->value.next->id;
}

int ObjectOrder::getIndex(unsigned id) {
    Link* link = find(id);
    if (!link) return -1;
    // Count on from the nearest earlier link whose index is known.
    Link* known = link;
    while (known != &end && known->index == -1) known = known->prev;
    while (known != link) {
        known->next->index = known->index + 1;
        known = known->next;
    }
    return link->index;
}
