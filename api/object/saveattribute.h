#pragma once

#include "api/object/iobject.h"
#include "api/object/savechange.h"

// Changes one attribute of an object that the router has, and saves the object. A refusal puts the old value
// back. Nothing happens to an object without that attribute, nor to a dynamic object, which is never sent and
// would only look changed. `isBeingAdded`: the object's add is under way; if the router refuses that add, the
// object keeps the value for its next add.
template<class T>
void saveAttribute(IObject* object, StandardAttribute attribute, const T& value, bool isBeingAdded = false) {
    const T before = getAttribute(object, attribute, value);
    IPacker* packer = object->getPacker();
    if (!packer || !object->getOwner() || getAttribute(object, dynamicAttribute, false)) return;
    if (!packer->set(attribute, object, &value)) return;

    const auto undo = [=, kept = Reference<IObject>(object)](IEvent*) {
        if (!isBeingAdded || kept->hasID()) packer->set(attribute, kept, &before);
    };
    const auto done = [kept = Reference<IObject>(object)](IEvent* event) {
        if (!binding::expect<IObjectEvent>(event)->isFailed() || isBeingSaved(kept)) return;
        if (IObjectOwner* owner = kept->getOwner()) owner->changed(kept);
    };
    saveChange(object, bindFunction(undo), bindFunction(done));
}
