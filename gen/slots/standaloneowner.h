#pragma once

class IObject;

// Gives an object that belongs to no map or holder an owner, so that its views can hear of its changes:
// object->getOwner()->changed(object). That owner sends and fetches nothing. It doesn't keep the object
// alive, so there is no circle to break: it goes with the object and the last of its listeners' groups.
void giveStandaloneOwner(IObject* object);
