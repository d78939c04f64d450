#pragma once

#include "api/message/protocol.h"
#include "base/map.h"

// The ids of an ordered map's objects in the router's order.
class ObjectOrder {
public:
    ObjectOrder() { end.next = end.prev = &end; }

    // These two put `id` before `nextID`, or at the end when `nextID` is unknown. `place` and `placeAfter`
    // return whether the id moved.
    void insert(unsigned id, unsigned nextID);
    bool place(unsigned id, unsigned nextID);
    bool placeAfter(unsigned id, unsigned previousID); // at the start when `previousID` is unknown
    void erase(unsigned id);

    unsigned getFirst() const { return end.next->id; } // noID when there is none
    unsigned getNext(unsigned id) const;               // noID for the last id
    int getIndex(unsigned id);                         // from 0; -1 for an unknown id

private:
    struct Link {
        unsigned id = noID;
        Link* next = nullptr;
        Link* prev = nullptr;
        int index = -1; // -1: not known; the indexes of all later links are then unknown too
    };

    Link* find(unsigned id);
    bool moveBefore(Link* link, Link* next);
    void linkBefore(Link* link, Link* next);
    void unlink(Link* link);

    map<unsigned, Link> links;
    Link end; // closes the ring
};
