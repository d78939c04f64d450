#include "ui/view/validation.h"

#include "base/listeners.h"
#include "wtk/window/events.h"

static bool isInvalid(IView* view) { return !view->isSuspended() && view->isActive() && !view->isValid(); }

Validation::Validation(const ViewList& views) {
    addReference(); // a view that has nothing to wait for may take this listener and drop it again
    for (IView* view : views)
        if (isInvalid(view) && view->isValidating(this)) ++running;
    releaseNew();
}

bool Validation::waitFor(EventListener* listener) {
    if (isRunning()) done = listener;
    return isRunning();
}

void Validation::onEvent(IEvent*) {
    if (--running == 0) tell(std::exchange(done, nullptr), createEvent());
}

IView* findInvalid(const ViewList& views) {
    const auto* found = std::find_if(views.begin(), views.end(), isInvalid);
    return found == views.end() ? nullptr : found->get();
}

bool isAnyValidating(const ViewList& views, EventListener* done) {
    const Reference<Validation> validation = new Validation(views);
    return validation->waitFor(done);
}
