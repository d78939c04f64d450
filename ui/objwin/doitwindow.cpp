/*
 * Lets the user fill in an object's fields and then saves the object once, as a command. The run
 * button leads through whenValid to onValid, which stores the fields and asks the question if
 * there is one; run() then saves, and the owner's answer closes the window. `pending` is set only
 * while that answer is awaited, and tells closed() whether there is a command to cancel.
 */
#include "api/object/iobject.h"
#include "api/owners/isingleowner.h"
#include "ui/objwin/framedwindow.h"
#include "ui/objwin/windows.h"

namespace {

enum Button { runButton, cancelButton };

class DoitWindow : public FramedWindow {
public:
    DoitWindow(IObject* object, const string& label, int layout, const string& runningText,
               const string& question);

    // Declarations may add only views to this window, so it hides that it is an ObjectPaneWindow.
    void* cast(unsigned id) override { return id == castId ? nullptr : FramedWindow::cast(id); }
    // This and addButton pass over FramedWindow's versions, so declarations add neither parts to
    // the status bar nor buttons beside the two made here.
    void addStatusField(void* value, IConvertor* convertor, bool onlyIfSet, int weight) override {
        ObjectPaneWindow::addStatusField(value, convertor, onlyIfSet, weight);
    }
    int addButton(EventListener* listener, const string& text, int id) override {
        return ObjectPaneWindow::addButton(listener, text, id);
    }
    void setButtonVisible(int, bool) override {}

private:
    void onRun(IEvent*) { whenValid(bindCounted(this, &DoitWindow::onValid)); }
    void onValid(IEvent*);
    // The fields are already stored in the object by now; a refusal only leaves out the save.
    void onAnswer(IAnswerEvent* event) { event->getAnswer() ? run() : close(); }
    void run();
    void onDone(IEvent*);
    void onCancel(IEvent*) { close(); }
    void closed() override;

    const Reference<IObjectOwner> owner;
    const string runningText, question;
    Reference<EventListener> pending; // while the command is under way
};

DoitWindow::DoitWindow(IObject* object, const string& label, int layout, const string& runningText,
                       const string& question)
    : FramedWindow(object, layout, createFrameFor(object, 0)), owner(object->getOwner()),
      runningText(runningText), question(question) {
    check(owner);
    pane->setMargins({6, 6, 6, 6});
    frame->setCenter(pane->getWindow());
    frame->setRight(makeToolbar({5, 6, 5, 5}));
    addOwnButton(runButton, label, bindCounted(this, &DoitWindow::onRun));
    addOwnButton(cancelButton, "Cancel", bindCounted(this, &DoitWindow::onCancel));
    toolbar->setDefaultButton(runButton);
    // This is part 0, the one run() writes to. Without a running text there is no status bar,
    // which is why run() tests for it.
    if (!runningText.empty()) addStatusPart(0);
}

// A window runs its command once at most.
void DoitWindow::onValid(IEvent*) {
    pane->store();
    // Nothing enables the button again, so a second click cannot start another save during the
    // question or the command.
    toolbar->setButtonEnabled(runButton, false);
    if (question.empty())
        run();
    else
        ask(object->getName(), question, bindCounted(this, &DoitWindow::onAnswer));
}

void DoitWindow::run() {
    if (statusBar) statusBar->setFieldText(0, runningText);
    // Set before the save, because the owner may answer within the call. Set afterwards, it would
    // stay behind when onDone had already cleared it.
    pending = bindCounted(this, &DoitWindow::onDone);
    owner->save(object, pending);
}

void DoitWindow::onDone(IEvent*) {
    // Cleared before closing, or closed() would try to cancel a command that is done.
    pending = nullptr;
    close();
}

void DoitWindow::closed() {
    // Taken out first, so that nothing is pending any more if the cancelling calls back. An owner
    // that is no ISingleOwner is not told, and its save goes on.
    const Reference<EventListener> forgotten = std::move(pending);
    if (auto* command = castTo<ISingleOwner>(owner); command && forgotten) command->cancel(forgotten);
}

} // namespace

ObjectPaneWindow* createDoitWindow(IObject* object, const string& label, int layout,
                                   const string& runningText, const string& question) {
    return new DoitWindow(object, label, layout, runningText, question);
}
