#pragma once

#include <type_traits>

#include "api/object/iobject.h"
#include "api/object/savechange.h"

// Changes one attribute of an object, and saves the object. Nothing happens to an object without that
// attribute.
template<class T> void saveAttribute(IObject* object, StandardAttribute attribute, const T& value) {
    IPacker* packer = object->getPacker();
    if (!packer || !object->getOwner()) return;
    const Reference<IRecordCopy> before = copyFields(object);
    Reference<IRecordCopy> opposite;
    if constexpr (std::is_same_v<T, bool>) {
        const bool other = !value;
        packer->set(attribute, object, &other);
        opposite = copyFields(object);
    }
    if (packer->set(attribute, object, &value)) saveChange(object, before, nullptr, nullptr, opposite);
}
