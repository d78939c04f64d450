#pragma once

#include "api/message/message.h"
#include "api/packer/field.h"
#include "gen/type/slot.h"

// The base of a binder that moves several members, or a whole object. Such a binder has no single value that
// could be read or set by a field's number.
class CompositeBinder : public IField {
public:
    void set(void*, const void*) override {}
    void get(void*, void*) override {}
    bool isFor(unsigned) override { return false; }
};

// The start of the record, from the address of a slot's member. A binder gets only that address, and needs
// the start to find the members of other slots.
inline void* recordOf(const Slot& slot, void* memberAddress) {
    return static_cast<char*>(memberAddress) - slot.offset;
}

// The bytes of a message, as the value of a field. If the message can't be flattened, the result is longer
// than any field may be: the outer message is then refused too, instead of being sent without this field.
inline nv::bytes flattened(const nv::message& inner) {
    constexpr unsigned tooLong = 0x10000;
    nv::bytes flat;
    if (!inner.flatten(flat)) flat.resize(tooLong);
    return flat;
}
