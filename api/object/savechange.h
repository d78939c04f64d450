#pragma once

class EventListener;
class IObject;

// Saves a change that the caller has written into an object, which must have an owner. A save sends the whole
// object, so it carries the earlier changes too, whichever window made them. Therefore nothing is undone
// until all saves are answered; then the changes that no accepted save has carried are undone, the latest
// first. Fetching the object again wouldn't undo them: the router's answer lacks secrets and the fields that
// have their default.
//
// `undo` puts back what the object held before this change. `done` may be null, and hears an IObjectEvent.
void saveChange(IObject* object, EventListener* undo, EventListener* done);

bool isBeingSaved(IObject* object); // whether a save that saveChange has begun is still unanswered
