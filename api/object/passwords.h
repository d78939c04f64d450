#pragma once

#include "api/object/iobject.h"

// Routers take some passwords and never tell them. So an object that the router holds packs a password only
// when the router has told it, or while an edit of it is being saved: any other text would replace the one at
// the router. New objects, commands and orders pack all their passwords.
//
// The packers of such objects, and the binders of their passwords, have this interface too.
class IPasswordKeeper {
public:
    virtual void packPasswords(nv::message& message, void* record) = 0;
    virtual void undoEdits(const nv::message& before, void* record) = 0; // of passwords that `before` lacks
    virtual void endEdits(void* record) = 0;

protected:
    ~IPasswordKeeper() = default;
};

inline IPasswordKeeper* passwordKeeperOf(IObject* object) {
    return dynamic_cast<IPasswordKeeper*>(object->getPacker());
}

// Also the passwords that `pack` leaves out: for a copy, which is a new object.
inline void packPasswords(IObject* object, nv::message& message) {
    if (IPasswordKeeper* keeper = passwordKeeperOf(object)) keeper->packPasswords(message, object);
}

// Takes a refused change back to what `pack` gave before the change, also in the passwords that it left out.
// The form still has the edits, and stores them again with its next save.
inline void putBack(IObject* object, const nv::message& before) {
    object->unpack(before);
    if (IPasswordKeeper* keeper = passwordKeeperOf(object)) keeper->undoEdits(before, object);
}

// When the object's last save is answered, and refused changes are put back: its passwords count as edited no
// longer.
inline void endPasswordEdits(IObject* object) {
    if (IPasswordKeeper* keeper = passwordKeeperOf(object)) keeper->endEdits(object);
}
