/*
 * Passes each load on to the listeners, holding the view meanwhile.
 */
#include "ui/view/hiddenview.h"

#include "wtk/window/events.h"

void HiddenView::load() {
    const Reference<IView> self = this;
    if (!listeners.empty()) listeners.tell(createEvent());
}
