#pragma once

class IObject;

// The small windows in which the user edits the comment of an object: at most one for each object.

// Call before the last run's windows are restored, so that comment windows are restored too.
void initCommentManager();
void openCommentFor(IObject* object); // an editor that is open already comes to the front
