#pragma once

#include "api/object/iobject.h"

// Routers accept some passwords but never send them back. So an object that exists on the router packs a
// password only if the router has sent that password, or while an edit of the password is being saved
// (api/object/savechange.h): packing any other text would overwrite the router's password. New objects,
// commands and orders (IObjectHolder::setOrder) pack all their passwords.
//
// The binders of passwords, and binders that move passwords among other fields, also implement this
// interface.
class IPasswordKeeper {
public:
    virtual void packPasswords(nv::message& message, void* member) = 0; // also those that `pack` leaves out
    // The flag in the record that says whether an edit is being saved; null if the binder has none.
    virtual bool* editMark(void* member) = 0;

protected:
    ~IPasswordKeeper() = default;
};

// Packs the object's passwords, including those that `pack` leaves out. A copy needs them: it is a new
// object.
inline void packPasswords(IObject* object, nv::message& message) {
    if (IPacker* packer = object->getPacker()) packer->packPasswords(message, object);
}
