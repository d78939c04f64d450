#pragma once

class EventListener;
class IObject;

// Saves a change that the caller has written into an object, which must have an owner. A later save carries
// the earlier changes too, whichever window made them. So nothing is undone before the last answer, and then
// only the changes that no accepted save has carried, the latest first. Asking the router again wouldn't undo
// them: its answer lacks secrets and the fields that have their default.
//
// `undo` puts back what the object held before this change. `done` may be null, and hears an IObjectEvent.
void saveChange(IObject* object, EventListener* undo, EventListener* done);

bool isBeingSaved(IObject* object); // by saveChange, and the answer has yet to come
