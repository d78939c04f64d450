/*
 * Builds the toolbar and status bar around an object pane and handles checking, questions and
 * closing for the windows derived from it. A button's action passes through whenValid and perhaps
 * ask, both of which go on through listeners that hold the window. Closing destroys the outermost
 * window, and onDestroyed then releases what still waits or refers back to this one.
 */
#include "ui/objwin/framedwindow.h"

#include "api/object/iobject.h"
#include "base/iconvertor.h"
#include "base/listeners.h"
#include "ui/view/hiddenview.h"
#include "wtk/tabs/tabpane.h"
#include "wtk/winmgr/mdipane.h"

namespace {

// Shows a value in a field of the status bar.
class StatusFieldView : public HiddenView {
public:
    // Keeps bare pointers to the value, so the object it lies in must outlive this view.
    StatusFieldView(IStatusText* text, void* value, IConvertor* convertor, bool onlyIfSet)
        : HiddenView(nullptr), text(text), value(value), convertor(convertor), onlyIfSet(onlyIfSet) {}

    void load() override {
        text->setText(onlyIfSet && !convertor->isSet(value) ? string() : convertor->toString(value));
    }

private:
    const Reference<IStatusText> text;
    const void* const value;
    const Reference<IConvertor> convertor;
    const bool onlyIfSet;
};

} // namespace

ISurroundedPane* createFrameFor(IObject* object, int verticalGap) {
    constexpr int besideButtons = 5;
    return createMDIPane(object->getName(), object->getIcon(), besideButtons, verticalGap);
}

FramedWindow::FramedWindow(IObject* object, int layout, ISurroundedPane* frame)
    : object(object), pane(new ObjectPane(object, layout)), frame(frame) {
    frame->addDestroyListener(bindCounted(this, &FramedWindow::onDestroyed));
}

// Apart from the three ids handled here, the window answers as its frame does. Tabs are looked for
// in the pane.
void* FramedWindow::cast(unsigned id) {
    if (id == ObjectPaneWindow::castId) return static_cast<ObjectPaneWindow*>(this);
    if (id == IObjectPane::castId) return getInnerPane();
    if (id == ITabPane::castId) return pane->cast(id);
    return frame->cast(id);
}

// Buttons

Toolbar* FramedWindow::makeToolbar(const Insets& margins) {
    constexpr unsigned cellSize = 16;
    toolbar = createToolbar(true, cellSize);
    toolbar->setMargins(margins);
    return toolbar;
}

void FramedWindow::addOwnButton(int id, const string& text, EventListener* listener) {
    toolbar->addButton(id, text, nullptr, nullptr, "");
    toolbar->setButtonListener(id, listener);
}

// With id 10 the gap is 10 and the first declared button gets 11. The gap stays hidden until such
// a button comes, so that no empty space shows without one. Call this before addButton, which
// counts on from here.
void FramedWindow::setExtraButtonGap(int id, bool needed) {
    gapID = id;
    nextButtonID = id + 1;
    if (!needed) return;
    toolbar->addSeparator(id);
    toolbar->setButtonVisible(id, false);
}

int FramedWindow::addButton(EventListener* listener, const string& text, int id) {
    // Holds the listener during the call, so that one which no button takes over is released at
    // the end.
    const Reference<EventListener> kept = listener;
    if (!id) id = nextButtonID++;
    // Without a toolbar the caller still gets an id, which setButtonVisible then ignores.
    if (!toolbar) return id;
    if (listener) {
        toolbar->setButtonVisible(gapID, true);
        addOwnButton(id, text, listener);
    } else {
        // No listener means a separator, which does not make the gap visible by itself.
        toolbar->addSeparator(id);
    }
    return id;
}

void FramedWindow::setButtonVisible(int id, bool visible) {
    if (toolbar) toolbar->setButtonVisible(id, visible);
}

// The status bar

unsigned FramedWindow::addStatusPart(int weight) {
    // Parts are numbered from 0 in the order they are added. A weight of 0 leaves the part's width
    // as the status bar made it.
    if (!statusBar) {
        statusBar = createStatusBar();
        frame->setBottom(statusBar);
    }
    statusBar->addField(statusParts);
    if (weight) statusBar->setFieldWidth(statusParts, weight);
    return statusParts++;
}

void FramedWindow::addStatusField(void* value, IConvertor* convertor, bool onlyIfSet, int weight) {
    const unsigned part = addStatusPart(weight);
    addView(nullptr, new StatusFieldView(createStatusText(statusBar, part), value, convertor, onlyIfSet), "");
}

// Takes hold of the widget and lets go, which frees it if nobody else holds it.
void FramedWindow::addToStatusRow(IWindow* widget) { const Reference<IWindow> dropped = widget; }

// Waiting

void FramedWindow::whenValid(EventListener* proceed) {
    const Reference<EventListener> checkAloud = bindFunction(
        [self = Reference<FramedWindow>(this), next = Reference<EventListener>(proceed)](IEvent*) {
            if (self->pane->validate(true)) tell(next, nullptr);
        });
    if (pane->validate(false))
        tell(proceed, nullptr);
    else if (!pane->waitForValidation(checkAloud))
        tell(checkAloud, nullptr);
}

void FramedWindow::ask(const string& title, const string& text, EventListener* answered) {
    dropQuestion();
    const auto onAnswer = [self = Reference<FramedWindow>(this),
                           next = Reference<EventListener>(answered)](IEvent* answer) {
        // Cleared before the answer is passed on, so that the listener may ask the next question
        // without closing this box again.
        self->question = nullptr;
        tell(next, answer);
    };
    question = showQuestionBox(title, text, bindFunction(onAnswer));
}

// Closing the box releases its listener, which holds this window.
void FramedWindow::dropQuestion() {
    // The member is emptied before the box closes, so a call back from closing finds no question
    // left.
    if (const Reference<IMessageBox> box = std::move(question)) box->close();
}

// Closing

void FramedWindow::close() {
    // The frame may lie inside another window, which has to go with it; without a parent the frame
    // itself is destroyed.
    const Reference<IWindow> top = frame->getTopParent();
    (top ? top.get() : frame.get())->destroy();
}

void FramedWindow::onDestroyed(IEvent*) {
    dropQuestion();
    pane->cancelValidation();
    // The derived window has its turn while the toolbar still has its listeners. These go last:
    // they hold this window, which holds the toolbar, and the circle would keep both alive.
    closed();
    if (toolbar) toolbar->removeAllListeners();
}
