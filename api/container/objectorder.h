#pragma once

#include "api/message/protocol.h"
#include "base/map.h"

// The ids of an ordered map's objects in the router's order.
class ObjectOrder {
public:
    ObjectOrder() { end.next = end.prev = &end; }

    // Before the next one, or at the end when there is no such id. Placing answers whether it moved.
    void insert(unsigned id, unsigned nextID);
    bool place(unsigned id, unsigned nextID);
    bool placeAfter(unsigned id, unsigned previousID); // at the start when there is no such id
    void erase(unsigned id);

    unsigned getFirst() const { return end.next->id; } // noID when there is none
    unsigned getNext(unsigned id) const;               // noID for the last one
    int getIndex(unsigned id);                         // from 0; -1 for an unknown id

private:
    struct Link {
        unsigned id = noID;
        Link* next = nullptr;
        Link* prev = nullptr;
        int index = -1; // not known, and then neither are those behind it
    };

    Link* find(unsigned id);
    bool moveBefore(Link* link, Link* next);
    void linkBefore(Link* link, Link* next);
    void unlink(Link* link);

    map<unsigned, Link> links;
    Link end; // closes the ring
};
