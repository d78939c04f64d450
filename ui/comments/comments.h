#pragma once

class IObject;

// The small windows in which the user edits the comment of an object: at most one for each object.

void initCommentManager();            // before the last run's windows come back, so that these do too
void openCommentFor(IObject* object); // one that is open already comes to the front
