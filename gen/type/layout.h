#pragma once

#include "base/vector.h"

class Slot;

// Where the members of one kind of record lie, and which slots construct and destroy them. It serves the
// objects of a type and the elements of a list. A record may be moved as raw bytes, like everything that a
// vector holds. The "head" is the bytes before the first member: the RecordObject, or nothing in an element.
class RecordLayout {
public:
    explicit RecordLayout(unsigned headSize = 0) : start(headSize), end(headSize) {}

    // `place` gives the slot a new member behind the others; `placeOver` gives it the member of the slot that
    // it replaces. `init` and `release` ask for the slot's ctor and dtor to be called.
    void place(Slot* slot, unsigned size, unsigned alignment, bool init, bool release);
    void placeOver(Slot* slot, Slot* replaced, bool init, bool release);

    unsigned size() const { return end; }                 // with the head, up to the end of the last member
    unsigned stride() const;                              // from one record to the next in an array; never 0
    bool isPlain() const { return releaseSlots.empty(); } // no member holds memory of its own
    const vector<Slot*>& slots() const { return placed; }

    // All three leave the head alone.
    void construct(void* record) const; // from raw bytes
    void destroy(void* record) const;
    void copy(void* to, const void* from) const; // both records must be constructed already

private:
    void enter(Slot* slot, bool init, bool release);

    unsigned start, end;
    unsigned widestAlignment = 1;
    vector<Slot*> placed, initSlots, releaseSlots;
};
