/*
 * Runs an action from a window that shows the action's arguments as fields. The base class
 * RunWindow calls the private overrides to start and stop the action, while the action reports
 * back through the state listener that the constructor sets. Closing the window detaches that
 * listener and stops the action.
 */
#include "api/object/iobject.h"
#include "api/owners/iobjectaction.h"
#include "base/listeners.h"
#include "ui/objwin/runwindow.h"
#include "ui/objwin/windows.h"
#include "wtk/panes/surroundedpane.h"
#include "wtk/window/events.h"

namespace {

class ActionWindow : public RunWindow {
public:
    ActionWindow(IObjectAction* action, int layout, bool framed, EventListener* onStarted,
                 EventListener* beforeStart, bool closeWhenStopped);

private:
    void start() override {
        // Told first, so that its listeners can still act before the action begins.
        tell(beforeStart, createEvent());
        action->start(onStarted);
    }
    void stop() override { action->stop(nullptr); }
    void stoppedByUser() override {
        // A window may have no status bar.
        if (statusBar) statusBar->setFieldText(0, "stopped");
    }
    void closed() override {
        // Cleared before the stop, so that the action no longer reports to a window that is
        // closed.
        action->clearStateListener();
        stop();
    }

    const Reference<IObjectAction> action;
    const Reference<EventListener> onStarted, beforeStart;
};

ActionWindow::ActionWindow(IObjectAction* action, int layout, bool framed, EventListener* onStarted,
                           EventListener* beforeStart, bool closeWhenStopped)
    : RunWindow(action->getArguments(), layout,
                framed ? createFrameFor(action->getArguments(), 0) : createSurroundedPane(5, 0),
                closeWhenStopped),
      action(action), onStarted(onStarted), beforeStart(beforeStart) {
    pane->setMargins({6, 6, 6, 6});
    frame->setCenter(pane->getWindow());
    frame->setRight(makeRunButtons(framed));
    // Comes last, when the pane and the buttons are in place for the state to be shown in.
    action->setStateListener(createStateListener());
}

} // namespace

ObjectPaneWindow* createActionWindow(IObjectAction* action, int layout, bool framed, EventListener* onStarted,
                                     EventListener* beforeStart, bool closeWhenStopped) {
    return new ActionWindow(action, layout, framed, onStarted, beforeStart, closeWhenStopped);
}
