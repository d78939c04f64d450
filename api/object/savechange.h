#pragma once

#include "base/reference.h"
#include "base/string.h"
#include "base/vector.h"

class EventListener;
class IObject;
class IRecordCopy;

namespace nv {
class message;
}

// Saves what the user changes in the router's objects. On a slow link, saves, answers and other people's
// changes overtake each other, and a save sends the whole object. Therefore the changed fields are noted when
// the user applies them, and stay noted until the router has accepted or refused them:
//
// - What the router tells meanwhile goes into the object at once, with the noted changes laid over it.
// - A save carries all changes that were noted before it. It waits for its turn (api/routing/inturn.h), and
//   while its object may be outdated (IFetchingOwner). Until it is sent it keeps itself alive, and so
//   outlives its window.
// - A refused change is undone, unless an accepted save has carried it or a later one still may.
// - After a minute without an answer the user is told, and the object shows again what the router has. A late
//   answer still counts.

// Call this before the object is changed, and pass the result to saveChange: it tells them apart.
Reference<IRecordCopy> copyFields(IObject* object); // null: the object has no fields
// Saves what has changed in the object, which must have an owner, since `before` was made. `done` may be
// null, and hears an IObjectEvent. `form` stands for the form whose edits these are, or is null: each save of
// a form carries all its edits, also those that the router may yet refuse. The fields that differ in
// `opposite` are meant even if they haven't changed: an Undo may be about to change them.
void saveChange(IObject* object, IRecordCopy* before, EventListener* done, const void* form = nullptr,
                IRecordCopy* opposite = nullptr);
// Notes a change that a call of saveChange is to carry. Keep the result until then.
Reference<IBase> noteChange(IObject* object, IRecordCopy* before, const void* form);
// The same for a change that the caller sends by itself, alone. The returned listener must be told the
// outcome, with an IObjectEvent.
EventListener* noteSentChange(IObject* object, IRecordCopy* before);

// The object starts over, for something else: what was noted for it ends, and never comes back into it. A
// save that waits still goes out in its turn, with what the object holds now.
void endChanges(IObject* object);

bool isBeingSaved(IObject* object); // whether a change is noted for it
bool isBeingAdded(IObject* object); // whether one of these saves is to add it to the router
// What waits must not be sent, as when the object has gone. The user is told the reason, if that is an error.
void refuseUnsentSaves(IObject* object, const nv::message& reason);

// For the owners of objects:

// Unpacks what the router has told of an object, but leaves the noted changes in place. True if somebody else
// has changed a field that is being saved.
bool unpackNews(IObject* object, const nv::message& news);
string getToldName(IObject* object); // its name without the noted changes: as the router knows it
