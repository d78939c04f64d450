#pragma once

#include "api/object/iobject.h"
#include "api/object/savechange.h"

inline bool oppositeOf(bool value) { return !value; }
inline string oppositeOf(const string& value) { return value.empty() ? "any" : ""; }

// Changes one attribute of an object, and saves the object. `done` may be null, and hears an IObjectEvent.
// Nothing happens to an object without that attribute.
template<class T>
void saveAttribute(IObject* object, StandardAttribute attribute, const T& value,
                   EventListener* done = nullptr) {
    const Reference<EventListener> kept = done;
    IPacker* packer = object->getPacker();
    if (!packer || !object->getOwner()) return;
    const Reference<IRecordCopy> before = copyFields(object);
    const T other = oppositeOf(value);
    packer->set(attribute, object, &other);
    const Reference<IRecordCopy> opposite = copyFields(object);
    if (packer->set(attribute, object, &value)) saveChange(object, before, done, nullptr, opposite);
}
