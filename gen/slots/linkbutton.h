#pragma once

#include <functional>

#include "gen/slots/link.h"

class EventListener;

// What the button of a link needs in a form, whether it stands among the window's own or in a toolbar.

// Activates the link for the record. It takes from `views` those that the link reads, so these come before
// the link. The window, which may be null, holds the button.
EventListener* createLinkListener(SContextMenu& entry, void* record, const Views& views, IWindow* window);

// Enters a view without a row through which the link's condition governs the button.
struct ButtonSwitches {
    std::function<void(bool)> setEnabled, setVisible;
};
void addButtonView(SContextMenu& entry, IObjectPane* pane, Views& views, const ButtonSwitches& button);
