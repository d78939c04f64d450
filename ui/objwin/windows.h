#pragma once

#include "ui/objwin/objectpanewindow.h"

class IObjectAction;
class IObjectQuery;
class ISetupManager;

// The windows on an object. Each is created empty: the caller adds the views, calls `reload`, and shows the
// frame (the cast to IWindow). A window keeps itself alive until that frame is destroyed. No window talks to
// the router: the object's owner does.
//
// `layout` is as for createObjectPane.

// Edits an object: OK, Cancel, Apply, and as far as the object has them Enable, Comment, Copy and Remove. A
// dynamic object is read-only whatever the caller says. An embedded window has no frame of its own.
ObjectPaneWindow* createObjectWindow(IObject* object, int layout, bool readOnly, bool embedded);

// Runs a command once, with a button of that label. `runningText` is shown while the command runs, and
// `question` is asked before it; either may be empty. The window doesn't answer the cast to ObjectPaneWindow.
ObjectPaneWindow* createDoitWindow(IObject* object, const string& label, int layout,
                                   const string& runningText, const string& question);

// The arguments of a query above the table of its results (the cast to ITablePane). A query without arguments
// starts at once. Closing the window cancels the run.
ObjectPaneWindow* createQueryWindow(IObjectQuery* query, int layout, bool closeWhenStopped,
                                    bool followNewest);

// Shows the arguments of an action; the caller adds the views of the result. Either listener may be null;
// `onStarted` gets an IObjectEvent. Closing the window cancels the run.
ObjectPaneWindow* createActionWindow(IObjectAction* action, int layout, bool framed, EventListener* onStarted,
                                     EventListener* beforeStart, bool closeWhenStopped);

// A wizard, which restarts the setup from its first step. Each `newTab` begins the page of the next step. A
// wizard takes no other objects, margins or grid cells.
IObjectPane* createSetupWindow(ISetupManager* manager);
IObjectPane* createSetupWindow(IObject* object); // null when its owner is no setup manager
