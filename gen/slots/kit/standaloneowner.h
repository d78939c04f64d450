#pragma once

class IObject;

// Gives an owner to an object that belongs to no map or holder, so that the object's views can hear of its
// changes: object->getOwner()->changed(object). That owner sends and fetches nothing. It doesn't keep the
// object alive, so there is no circle to break: the owner dies when the object and the last group of views
// that listens to it are gone.
void giveStandaloneOwner(IObject* object, IObject* outerOrNull = nullptr);

// For a section (smessage): the object whose messages carry the section's fields. Otherwise null. The outer
// object is not kept alive, so ask only while it is being packed, unpacked or shown.
IObject* findOuterObject(IObject* object);
