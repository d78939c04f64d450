#pragma once

#include "ui/objwin/framedwindow.h"

class IRunningEvent;

// The window of something that runs at the router until it ends or is stopped: a query, an action. Its title
// and its default button follow the run, and closing it stops the run.
class RunWindow : public FramedWindow {
protected:
    RunWindow(IObject* arguments, int layout, ISurroundedPane* frame, bool closeWhenStopped);

    Toolbar* makeRunButtons(bool withClose);
    EventListener* createStateListener(); // for the query or action; remove it in `closed`
    void showTitle(bool running);

    virtual void start() = 0;
    virtual void stop() = 0;
    virtual void stoppedByUser() {}

private:
    void onStart(IEvent*) { whenValid(bindCounted(this, &RunWindow::onValid)); }
    void onValid(IEvent*);
    void onStop(IEvent*);
    void onClose(IEvent*) { frame->destroy(); }
    void onState(IRunningEvent* event);

    const bool closeWhenStopped;
    bool starting = false; // starting stops the previous run, which must not close the window
};
