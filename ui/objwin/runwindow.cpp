#include "ui/objwin/runwindow.h"

#include "api/object/iobject.h"

namespace {
enum Button { startButton, stopButton, closeButton, extraGap };
}

RunWindow::RunWindow(IObject* arguments, int layout, ISurroundedPane* frame, bool closeWhenStopped)
    : FramedWindow(arguments, layout, frame), closeWhenStopped(closeWhenStopped) {
    setExtraButtonGap(extraGap, false);
}

Toolbar* RunWindow::makeRunButtons(bool withClose) {
    makeToolbar({5, 6, 5, 5});
    addOwnButton(startButton, "Start", bindCounted(this, &RunWindow::onStart));
    addOwnButton(stopButton, "Stop", bindCounted(this, &RunWindow::onStop));
    if (withClose && !closeWhenStopped)
        addOwnButton(closeButton, "Close", bindCounted(this, &RunWindow::onClose));
    setExtraButtonGap(extraGap, true);
    toolbar->setDefaultButton(startButton);
    return toolbar;
}

EventListener* RunWindow::createStateListener() { return bindCounted(this, &RunWindow::onState); }

void RunWindow::showTitle(bool running) { frame->setText(object->getName() + (running ? " (Running)" : "")); }

void RunWindow::onValid(IEvent*) {
    pane->store();
    starting = true;
    start();
    starting = false;
}

void RunWindow::onStop(IEvent*) {
    cancelValidation();
    update();
    stop();
    stoppedByUser();
}

void RunWindow::onState(IRunningEvent* event) {
    const bool running = event->isRunning();
    showTitle(running);
    if (toolbar) toolbar->setDefaultButton(running ? stopButton : startButton);
    if (!running && closeWhenStopped && !starting) frame->destroy();
}
