#pragma once

#include "base/vector.h"

class Slot;

// Where the members of one kind of record lie, and who builds and frees them: for the objects of a type, and
// for the elements of a list. A record can be moved as raw bytes, like all that a vector holds.
class RecordLayout {
public:
    explicit RecordLayout(unsigned headSize = 0) : start(headSize), end(headSize) {}

    // Gives the slot a member behind the others, or that of a slot which it replaces.
    void place(Slot* slot, unsigned size, unsigned alignment, bool init, bool release);
    void placeOver(Slot* slot, Slot* replaced, bool init, bool release);

    unsigned size() const { return end; }                 // with the head, up to the end of the last member
    unsigned stride() const;                              // from one record to the next in an array; never 0
    bool isPlain() const { return releaseSlots.empty(); } // no member holds memory of its own
    const vector<Slot*>& slots() const { return placed; }

    // All three leave the head alone.
    void construct(void* record) const; // from raw bytes
    void destroy(void* record) const;
    void copy(void* to, const void* from) const; // both are constructed

private:
    void enter(Slot* slot, bool init, bool release);

    unsigned start, end;
    unsigned widestAlignment = 1;
    vector<Slot*> placed, initSlots, releaseSlots;
};
