#pragma once

#include "base/eventlistener.h"
#include "base/vector.h"
#include "ui/view/iview.h"

using ViewList = vector<Reference<IView>>;

// One round of validation over several views. Each view that waits for a look-up holds this object and tells
// it when the look-up has ended, so it may outlive its creator.
class Validation : public EventListener {
public:
    explicit Validation(const ViewList& views); // asks each invalid view whether it is still validating

    // False when no look-up runs; else the listener is told when the last look-up has ended.
    bool waitFor(EventListener* listener);
    void abandon() { done = nullptr; }
    bool isRunning() const { return running > 0; }

private:
    void onEvent(IEvent*) override;

    Reference<EventListener> done;
    int running = 0;
};

// Helpers for a view that is made of other views.
IView* findInvalid(const ViewList& views); // the first that is active and invalid, or null
bool isAnyValidating(const ViewList& views, EventListener* done);
