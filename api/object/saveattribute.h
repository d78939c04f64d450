#pragma once

#include "api/object/iobject.h"

// Changes one attribute of an object that the router has, and sends it. A refusal puts the old value back:
// asking again wouldn't, because routers leave out the fields that have their default. Nothing happens to an
// object without that attribute, nor to a dynamic one, which is never sent and would only look changed.
template<class T> void saveAttribute(IObject* object, StandardAttribute attribute, const T& value) {
    const T before = getAttribute(object, attribute, value);
    IPacker* packer = object->getPacker();
    if (!packer || !object->getOwner() || getAttribute(object, dynamicAttribute, false)) return;
    if (!packer->set(attribute, object, &value)) return;

    const Reference<EventListener> done = bindFunction([=](IEvent* event) {
        auto* outcome = binding::expect<IObjectEvent>(event);
        IObject* refused = outcome->isFailed() ? outcome->getObject() : nullptr;
        if (!refused || !(getAttribute(refused, attribute, before) == value)) return;
        packer->set(attribute, refused, &before);
        if (IObjectOwner* owner = refused->getOwner()) owner->changed(refused);
    });
    object->getOwner()->save(object, done);
}
