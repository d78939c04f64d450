#pragma once

#include "api/object/iobject.h"

// Routers accept some passwords but never send them back. So an object that exists on the router packs a
// password only if the router has sent that password, or while an edit of the password is being saved:
// packing any other text would overwrite the router's password. New objects, commands and orders
// (IObjectHolder::setOrder) pack all their passwords.
//
// The packers of objects with passwords, and the binders of the passwords, also implement this interface.
class IPasswordKeeper {
public:
    virtual void packPasswords(nv::message& message, void* record) = 0;
    virtual void undoEdits(const nv::message& before, void* record) = 0; // only passwords that `before` lacks
    virtual void endEdits(void* record) = 0;

protected:
    ~IPasswordKeeper() = default;
};

inline IPasswordKeeper* passwordKeeperOf(IObject* object) {
    return dynamic_cast<IPasswordKeeper*>(object->getPacker());
}

// Packs the object's passwords, including those that `pack` leaves out. A copy needs them: it is a new
// object.
inline void packPasswords(IObject* object, nv::message& message) {
    if (IPasswordKeeper* keeper = passwordKeeperOf(object)) keeper->packPasswords(message, object);
}

// Undoes a refused change: `before` is what `pack` gave before the change. The passwords that `pack` left out
// are restored too. The form still has the edits, and stores them again with its next save.
inline void putBack(IObject* object, const nv::message& before) {
    object->unpack(before);
    if (IPasswordKeeper* keeper = passwordKeeperOf(object)) keeper->undoEdits(before, object);
}

// Call this when the object's last save is answered and refused changes are undone: from then on its
// passwords no longer count as edited.
inline void endPasswordEdits(IObject* object) {
    if (IPasswordKeeper* keeper = passwordKeeperOf(object)) keeper->endEdits(object);
}
