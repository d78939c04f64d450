#pragma once

#include "api/object/iobject.h"
#include "api/packer/field.h"

// Routers accept some passwords but never send them back. So an object that exists on the router packs a
// password only if the router has sent that password, or while an edit of the password is being saved
// (api/object/savechange.h): packing any other text would overwrite the router's password. New objects,
// commands and orders (IObjectHolder::setOrder) pack all their passwords. In a list whose elements travel as
// messages the rule holds for each element, which is new until the router has told it.
//
// The binders of passwords, and binders that move passwords among other fields, also implement this
// interface.
class IPasswordKeeper {
public:
    virtual void packPasswords(nv::message& message, void* member) = 0; // also those that `pack` leaves out
    virtual bool isEdited(void* member) = 0; // whether the user has entered one that is yet to be accepted
    // True: the next save sends them, whatever they are. False: the router has accepted them.
    virtual void setEdited(void* member, bool isEdited) = 0;

protected:
    ~IPasswordKeeper() = default;
};

// The same for any binder.
inline void packWhole(IField& binder, nv::message& message, void* member) {
    if (auto* keeper = dynamic_cast<IPasswordKeeper*>(&binder))
        keeper->packPasswords(message, member);
    else
        binder.pack(message, member);
}
inline bool isPasswordEdited(IField& binder, void* member) {
    auto* const keeper = dynamic_cast<IPasswordKeeper*>(&binder);
    return keeper && keeper->isEdited(member);
}
inline void setPasswordEdited(IField& binder, void* member, bool isEdited) {
    if (auto* keeper = dynamic_cast<IPasswordKeeper*>(&binder)) keeper->setEdited(member, isEdited);
}

// Packs the object's passwords, including those that `pack` leaves out. A copy needs them: it is a new
// object.
inline void packPasswords(IObject* object, nv::message& message) {
    if (IPacker* packer = object->getPacker()) packer->packPasswords(message, object);
}
