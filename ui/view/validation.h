#pragma once

#include "base/eventlistener.h"
#include "base/vector.h"
#include "ui/view/iview.h"

using ViewList = vector<Reference<IView>>;

// One round of validation over several views. Those that wait for a look-up hold it and tell it when they are
// through, so it may outlive whoever began it.
class Validation : public EventListener {
public:
    explicit Validation(const ViewList& views); // asks the invalid ones whether they are still validating

    bool waitFor(EventListener* listener); // false when nothing runs; else it hears when the last has ended
    void abandon() { done = nullptr; }
    bool isRunning() const { return running > 0; }

private:
    void onEvent(IEvent*) override;

    Reference<EventListener> done;
    int running = 0;
};

// For a view that is made of others.
IView* findInvalid(const ViewList& views); // the first that is active and invalid, or null
bool isAnyValidating(const ViewList& views, EventListener* done);
