#pragma once

#include "api/message/message.h"
#include "api/packer/field.h"
#include "gen/type/slot.h"

// The base of a binder that moves several members, or a whole object: it has no one value that could be read
// or set by a field's number.
class CompositeBinder : public IField {
public:
    void set(void*, const void*) override {}
    void get(void*, void*) override {}
    bool isFor(unsigned) override { return false; }
};

// A binder gets the address of its slot's member, and finds those of other slots from the record's start.
inline void* recordOf(const Slot& slot, void* memberAddress) {
    return static_cast<char*>(memberAddress) - slot.offset;
}

// A message as the value of a field. One that can't be written is given a length that no field can have, so
// that the message around it is refused too, and never leaves without it.
inline nv::bytes flattened(const nv::message& inner) {
    constexpr unsigned tooLong = 0x10000;
    nv::bytes flat;
    if (!inner.flatten(flat)) flat.resize(tooLong);
    return flat;
}
