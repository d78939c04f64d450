#pragma once

#include <functional>

#include "gen/slots/commands/link.h"

class EventListener;

// What the button of a link needs in a form, whether it stands among the window's own or in a toolbar.

// A listener that activates the link for the record. It takes the views that the link reads from `views` at
// once, so their slots must be declared before the link. `window` holds the button, and may be null.
EventListener* createLinkListener(SContextMenu& entry, void* record, const Views& views, IWindow* window);

// addButtonView adds a view that has no row in the form. Through that view and these two functions, the
// link's condition enables, disables, shows and hides the button.
struct ButtonSwitches {
    std::function<void(bool)> setEnabled, setVisible;
};
void addButtonView(SContextMenu& entry, IObjectPane* pane, Views& views, const ButtonSwitches& button);
