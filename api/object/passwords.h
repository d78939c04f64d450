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
    virtual void endEdits(void* record, bool accepted) = 0;

protected:
    ~IPasswordKeeper() = default;
};

// Also the passwords that `pack` leaves out: for a copy, which is a new object.
inline void packPasswords(IObject* object, nv::message& message) {
    if (auto* keeper = dynamic_cast<IPasswordKeeper*>(object->getPacker()))
        keeper->packPasswords(message, object);
}

// For whoever has saved edits, when his last save is answered. It comes after he has put back what the object
// held before: from now on, a password that is unpacked counts as told by the router. A refused password
// leaves the object; the form still has the edit, and stores it again with its next save.
inline void endPasswordEdits(IObject* object, bool accepted) {
    if (auto* keeper = dynamic_cast<IPasswordKeeper*>(object->getPacker()))
        keeper->endEdits(object, accepted);
}
