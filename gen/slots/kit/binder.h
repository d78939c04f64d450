#pragma once

#include <functional>

#include "api/message/message.h"
#include "api/object/passwords.h"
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

using PackPart = std::function<void(IField& part, nv::message& message, void* member)>;

// The base of a binder that moves the fields of other slots, and so also keeps the passwords among them.
class HolderBinder : public CompositeBinder, public IPasswordKeeper {
public:
    void pack(nv::message& message, void* member) override {
        packParts(message, member,
                  [](IField& part, nv::message& fields, void* value) { part.pack(fields, value); });
    }
    void packPasswords(nv::message& message, void* member) override { packParts(message, member, packWhole); }
    bool isEdited(void* member) override {
        nv::message unused;
        bool isAnyEdited = false;
        packParts(unused, member, [&](IField& part, nv::message&, void* value) {
            isAnyEdited |= isPasswordEdited(part, value);
        });
        return isAnyEdited;
    }
    void setEdited(void* member, bool isEdited) override {
        nv::message unused;
        packParts(unused, member,
                  [=](IField& part, nv::message&, void* value) { setPasswordEdited(part, value, isEdited); });
    }

protected:
    // Packs the binder's own fields, and calls `packPart` for each slot whose field belongs to the value.
    virtual void packParts(nv::message& message, void* member, const PackPart& packPart) = 0;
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
