#include <optional>

#include "api/container/igenericmap.h"
#include "api/container/irowsource.h"
#include "api/message/message.h"
#include "api/object/iobject.h"
#include "api/object/passwords.h"
#include "api/object/saveattribute.h"
#include "api/owners/iobjectholder.h"
#include "api/routing/silence.h"
#include "base/ienum.h"
#include "base/listeners.h"
#include "ui/comments/comments.h"
#include "ui/objwin/framedwindow.h"
#include "ui/objwin/windows.h"
#include "wtk/panes/flowpane.h"
#include "wtk/panes/gridpane.h"
#include "wtk/widget/iflag.h"
#include "wtk/window/navigation.h"
#include "wtk/window/straykeys.h"
#include "wtk/window/timer.h"
#include "wtk/winmgr/mdipane.h"

namespace {

enum Button {
    okButton = 1,
    cancelButton,
    applyButton,
    firstGap,
    enableButton,
    disableButton,
    commentButton,
    copyButton,
    removeButton,
    extraGap = 11
};

constexpr unsigned firstFlagPart = 0x1000; // of the status bar; the declarations' fields count from 0

// A save writes the fields into the live object, because that is what the object's owner sends
// (api/object/savechange.h). The views keep their edits until the router has accepted the save.
class ObjectWindow : public FramedWindow {
public:
    ObjectWindow(IObject* object, int layout, bool readOnly, bool embedded);
    void* cast(unsigned id) override {
        return id == IObjectPane::castId ? static_cast<IObjectPane*>(this) : FramedWindow::cast(id);
    }

    void setTitleView(const char* name, IView* view, const string& title) override;
    void addToStatusRow(IWindow* widget) override;
    void setButtonEnabled(int id, bool enabled) override { toolbar->setButtonEnabled(id, enabled); }

private:
    using Step = void (ObjectWindow::*)();
    struct Save {
        unsigned number;
        EditNumber lastEdit; // that it carries
        bool closes;         // the window, if the router accepts it
    };

    void addButtons();
    EventListener* listenerFor(Step step);

    bool isObjectReadOnly() const { // by itself, or because its list was declared so (isMarked)
        return getAttribute(object, dynamicAttribute, false) || (map && map->isMarked());
    }
    bool isEnabled() const { return getAttribute(object, enabledAttribute, true); }
    bool isPacked(StandardAttribute attribute) const;
    bool isAwaited() const {
        auto* const holder = castTo<IObjectHolder>(owner);
        return holder && holder->isFirstAwaited();
    }
    bool isAtRouter() const { return object->hasID() || castTo<IObjectHolder>(owner); }
    bool needsSaving();
    bool refusesChange(bool isAsked);
    bool mustShowMissedInput();

    void onOK();
    void onApply();
    void onEnable() { onSwitch(true); }
    void onDisable() { onSwitch(false); }
    void onSwitch(bool enabling);
    void onComment();
    void onCopy();
    void onRemove();

    void commit(EventListener* stored);
    void askToCommit(const char* deed, EventListener* stored, EventListener* unstored);
    void send(bool closes = false);
    EventListener* expectAnswer(bool closes = false);
    void onSaved(const Save& save, bool failed);
    void setEnabled(bool enabled);
    void openCopy();

    void onObjectEvent(IEnumEvent* event);
    void offerCopy();
    void becomeNew();
    void setReady(bool isReady);
    void refuseBlindSaves() { refuseUnsentSaves(object, makeError(ERROR_TIMEOUT)); }
    void dropBlindEdits();
    void showState();
    void showFlags();
    void showPermissions();
    void closed() override;

    const Reference<IObjectOwner> owner;
    IGenericMap* const map; // `owner`, if that is a map; else null
    const bool readOnly;
    const Reference<EventListener> objectListener = bindMember(this, &ObjectWindow::onObjectEvent);
    const Reference<EventListener> policyListener = bindFunction([this](IEvent*) { showPermissions(); });
    const Reference<GridPane> statusRow = createGridPane(0, 0);
    unsigned flagParts = 0;
    bool titleFixed = false;
    const Reference<IWindow> titlePart = createFlowPane(0, false); // holds the view in the caption
    Reference<IWindow> titleLabel; // never shown; it knows whether the view in the caption is modified

    unsigned lastSave = 0;
    Reference<IRecordCopy> unsaved;  // the object without the edits that are about to be sent
    unsigned silenceTimer = noTimer; // while the router has yet to tell the object's values
    std::optional<unsigned> shownAt; // when "OK" has left the window open for missed input
    bool isBlind = false;            // the user can edit values that the router has yet to tell
    bool gone = false;               // removed from the router, and the user has not yet asked for a copy
};

// Building

ObjectWindow::ObjectWindow(IObject* object, int layout, bool wantedReadOnly, bool embedded)
    : FramedWindow(object, layout, embedded ? createSurroundedPane(0, 0) : createFrameFor(object, 2)),
      owner(object->getOwner()), map(castTo<IGenericMap>(owner)),
      readOnly(wantedReadOnly || isObjectReadOnly()) {
    check(owner);
    frame->setMargins({0, 0, 0, 1});
    frame->setCenter(pane->getWindow());
    registerPersistent(frame, pane);

    frame->setRight(makeToolbar(layout > plainLayout ? Insets{5, 4, 3, 0} : Insets{5, 5, 5, 3}));
    addButtons();

    statusBar = createStatusBar();
    statusRow->add(statusBar);
    frame->setBottom(statusRow);

    showState();
    showPermissions();
    owner->addListener(object, objectListener);
    if (map) map->addPolicyListener(policyListener);
    if (!isAwaited()) return;
    setReady(false);
    const auto onSilence = [this](IEvent*) {
        isBlind = isAwaited();
        setReady(true);
    };
    silenceTimer = addTimer(longestSilence, bindFunction(onSilence), nullptr, false);
}

bool ObjectWindow::isPacked(StandardAttribute attribute) const {
    IPacker* packer = object->getPacker();
    return packer && packer->isPacked(attribute);
}

void ObjectWindow::addButtons() {
    const bool switches = !readOnly && isPacked(enabledAttribute);
    const struct {
        Button id;
        const char* text;
        bool present;
        Step step;
    } buttons[] = {
        {okButton, "OK", true, &ObjectWindow::onOK},
        {cancelButton, "Cancel", !readOnly, &ObjectWindow::close},
        {applyButton, "Apply", !readOnly, &ObjectWindow::onApply},
        {enableButton, "Enable", switches, &ObjectWindow::onEnable},
        {disableButton, "Disable", switches, &ObjectWindow::onDisable},
        {commentButton, "Comment", !readOnly && isPacked(commentAttribute), &ObjectWindow::onComment},
        {copyButton, "Copy", map && object->canClone() && map->canAdd(), &ObjectWindow::onCopy},
        {removeButton, "Remove", map && object->canRemove() && map->canRemove(), &ObjectWindow::onRemove},
    };
    bool anyBehindGap = false;
    for (const auto& button : buttons) {
        if (!button.present) continue;
        addOwnButton(button.id, button.text, listenerFor(button.step));
        anyBehindGap |= button.id > firstGap;
    }
    toolbar->addSeparator(firstGap);
    setExtraButtonGap(extraGap, anyBehindGap);
    toolbar->setDefaultButton(okButton);
}

EventListener* ObjectWindow::listenerFor(Step step) {
    return bindFunction([self = Reference<ObjectWindow>(this), step](IEvent*) { (self.get()->*step)(); });
}

void ObjectWindow::setTitleView(const char* name, IView* view, const string& title) {
    titleFixed = true;
    frame->setText(title);
    auto* captioned = castTo<MDIPane>(frame);
    if (!captioned) return addView(name, view, "");
    registerView(name, view);
    titleLabel = view->getLabel();
    if (IWindow* widget = view->createWidgets(titleLabel)) {
        titlePart->add(widget);
        captioned->setCaptionWidget(titlePart);
    }
}

void ObjectWindow::addToStatusRow(IWindow* widget) {
    statusRow->add(widget);
    if (frame->isRealized()) frame->relayout();
}

// The buttons

bool ObjectWindow::needsSaving() {
    if (readOnly || isObjectReadOnly()) return false;
    auto* holder = castTo<IObjectHolder>(owner);
    return !isAtRouter() || isModified() || (holder && holder->isOrder());
}

// The router may have taken the object over since the form opened, and nothing would be sent.
bool ObjectWindow::refusesChange(bool isAsked) {
    if (!isAsked || readOnly || !isObjectReadOnly()) return false;
    showMessageBox(object->getName() + " Error",
                   "The router manages this object by itself now, so it can't be changed.", nullptr);
    return true;
}

// A window that closes says that all is saved. So the first "OK" leaves it open if the user has tried to
// change what the router had yet to tell, and has edited nothing since. The next one closes it, unless it
// comes before he can have seen that. He needn't wait for a router that is silent or busy.
bool ObjectWindow::mustShowMissedInput() {
    constexpr unsigned timeToSee = 500, timeToWait = 2000; // milliseconds
    const bool missesEdits = pane->getWindow()->hasMissedInput() || titlePart->hasMissedInput();
    if (!missesEdits || readOnly || isModified()) return false;
    const unsigned now = GetTickCount();
    if (!shownAt) shownAt = now;
    return now - *shownAt < (pane->getWindow()->findUnready() ? timeToWait : timeToSee);
}

void ObjectWindow::onOK() {
    if (mustShowMissedInput() || refusesChange(isModified())) return;
    if (!needsSaving()) return close();
    commit(bindFunction([this](IEvent*) { send(true); }));
}

void ObjectWindow::onApply() {
    if (!refusesChange(isModified()) && needsSaving()) commit(bindFunction([this](IEvent*) { send(); }));
}

void ObjectWindow::onSwitch(bool enabling) {
    if (refusesChange(true)) return;
    const auto stored = [this, enabling](IEvent*) { setEnabled(enabling); };
    const auto unstored = [this, enabling](IEvent*) {
        if (map && !object->hasID() && !isBeingAdded(object)) {
            showMessageBox(object->getName() + " Error", "Can not enable/disable not added object", nullptr);
            return;
        }
        setEnabled(enabling);
    };
    askToCommit(enabling ? "enabling" : "disabling", bindFunction(stored), bindFunction(unstored));
}

// One save carries the edits, if any were stored, and the new state.
void ObjectWindow::setEnabled(bool enabled) {
    const Reference<IRecordCopy> before = std::exchange(unsaved, nullptr);
    const Reference<IBase> edits = before ? noteChange(object, before, this) : nullptr;
    saveAttribute(object, enabledAttribute, enabled, expectAnswer());
}

void ObjectWindow::onComment() {
    initCommentManager();
    openCommentFor(object);
}

void ObjectWindow::onCopy() {
    const auto stored = [this](IEvent*) {
        send();
        openCopy();
    };
    askToCommit("copying", bindFunction(stored), listenerFor(&ObjectWindow::openCopy));
}

void ObjectWindow::openCopy() {
    nv::message fields;
    object->pack(fields);
    packPasswords(object, fields);
    auto* rows = castTo<IRowSource>(owner);
    if (rows && object->hasID()) fields.setU32(STD_NEXTID, rows->getNextID(object));
    const Reference<IObject> copy = map->create(fields, noID);
    if (!copy) return;
    copy->unpack(fields);
    copy->setCopy(object->hasID() || object->isCopy() || isBeingAdded(object), object->getID());
    openWindow(copy, nullptr);
}

void ObjectWindow::onRemove() {
    map->remove(object, nullptr);
    close();
}

// Saving. The listeners given to commit and askToCommit may hold a bare `this`: both wrap them in listeners
// that keep the window alive.

// Validates the edits, stores them in the object, and then calls `stored`.
void ObjectWindow::commit(EventListener* stored) {
    if (gone) return offerCopy();
    whenValid(bindFunction(
        [self = Reference<ObjectWindow>(this), next = Reference<EventListener>(stored)](IEvent*) {
            self->unsaved = copyFields(self->object);
            self->pane->storeTentatively();
            tell(next, nullptr);
        }));
}

void ObjectWindow::askToCommit(const char* deed, EventListener* stored, EventListener* unstored) {
    const Reference<EventListener> onYes = stored, onNo = unstored;
    if (!isModified()) return tell(onNo, nullptr);
    const auto answered = [self = Reference<ObjectWindow>(this), onYes, onNo](IEvent* event) {
        const bool wantsTo = binding::expect<IAnswerEvent>(event)->getAnswer();
        if (wantsTo && self->isModified()) // the router may have accepted the edits meanwhile
            self->commit(onYes);
        else
            tell(onNo, nullptr);
    };
    ask("Request for commit", string("Do you want commit all the changes before ") + deed + "?",
        bindFunction(answered));
}

void ObjectWindow::send(bool closes) {
    saveChange(object, std::exchange(unsaved, nullptr), expectAnswer(closes), this);
}

EventListener* ObjectWindow::expectAnswer(bool closes) {
    for (IWindow* part : {pane->getWindow(), titlePart.get()}) part->forgetMissedInput();
    const Save save{++lastSave, pane->getLastEdit(), closes};
    return bindFunction([self = Reference<ObjectWindow>(this), save](IEvent* event) {
        self->onSaved(save, binding::expect<IObjectEvent>(event)->isFailed());
    });
}

// The window stays open if another save is under way, the user has gone on editing since pressing OK, or a
// question waits for his answer. A refused save leaves the fields as they are edited.
void ObjectWindow::onSaved(const Save& save, bool failed) {
    if (failed) return;
    if (!save.closes || save.number != lastSave || isAsking() || pane->isEditedSince(save.lastEdit))
        return pane->reloadOverEdits(save.lastEdit);
    const ExpectedMove goesOnBehindIt; // he has closed it with "OK"
    close();
}

// Following the object

void ObjectWindow::onObjectEvent(IEnumEvent* event) {
    const Reference<ObjectWindow> kept = this;
    if (event->getType() != IEnumEvent::Removed) return showState();
    if (!map || !object->canClone() || !map->canAdd() || isObjectReadOnly() || !isModified()) return close();
    gone = true;
    object->setCopy(true); // in case the user keeps it as a new object
    cancelValidation();    // a save waiting for a look-up would add the object again
    offerCopy();
}

void ObjectWindow::offerCopy() {
    const auto answered = [self = Reference<ObjectWindow>(this)](IEvent* event) {
        if (!binding::expect<IAnswerEvent>(event)->getAnswer()) return self->close();
        self->gone = false;
        self->becomeNew();
    };
    ask(object->getName() + " was removed", "Object was remvoved. Do you want to make copy of it?",
        bindFunction(answered));
}

// The id is also cleared in the object's fields, since that is where conditions look to recognise a new
// object.
void ObjectWindow::becomeNew() {
    ++lastSave; // no answer to an earlier save closes the window now
    object->setID(noID);
    if (IPacker* packer = object->getPacker()) packer->set(id2unsigned(nv::u32_id(STD_ID)), object, &noID);
    pane->update();
    showState();
}

void ObjectWindow::setReady(bool isReady) {
    if (shownAt && pane->getWindow()->findUnready()) shownAt = GetTickCount();
    titlePart->setReady(isReady);
    pane->getWindow()->setReady(isReady);
}

// The router tells its values after all. What the user has entered before would replace what he has never
// seen, such as all entries of a list.
void ObjectWindow::dropBlindEdits() {
    isBlind = false;
    refuseBlindSaves();
    if (!isModified()) return;
    if (holdsFocus(frame)) keyboardGoesByItself(); // the rest of what he types was meant for that, too
    pane->reload();
    pane->getWindow()->missInput();
    shownAt.reset();
}

void ObjectWindow::showState() {
    if (!isAwaited()) {
        setReady(true);
        if (isBlind && isTold(owner)) dropBlindEdits();
    }
    showFlags();
    if (const string name = object->getName(); !titleFixed && name != frame->getText()) frame->setText(name);
    if (isObjectReadOnly()) return;
    if (isEnabled())
        toolbar->swapButtons(enableButton, disableButton);
    else
        toolbar->swapButtons(disableButton, enableButton);
}

// A part of the status bar stays, empty, when its flag goes, so that the layout doesn't jump.
void ObjectWindow::showFlags() {
    vector<IFlag*> flags;
    getFlags(object, flags);
    if (!flagParts && !flags.empty() && frame->isRealized()) frame->relayout(); // an empty bar has no height
    while (flagParts < flags.size()) statusBar->addField(firstFlagPart + flagParts++);
    for (unsigned i = 0; i < flagParts; ++i) {
        statusBar->setFieldText(firstFlagPart + i, i < flags.size() ? flags[i]->getText() : string());
        if (i < flags.size()) statusBar->setFieldColor(firstFlagPart + i, flags[i]->getColor());
    }
}

// Until the router has said what the user may do, all buttons stay enabled.
void ObjectWindow::showPermissions() {
    if (!map || !map->hasPolicies()) return;
    toolbar->setButtonEnabled(copyButton, map->isAddPermitted());
    toolbar->setButtonEnabled(removeButton, map->isRemovePermitted());
}

void ObjectWindow::closed() {
    if (isBlind) refuseBlindSaves();
    if (map) map->removePolicyListener(policyListener);
    owner->removeListener(object, objectListener);
    removeTimerByID(silenceTimer);
    unregisterPersistent(frame, pane);
}

} // namespace

ObjectPaneWindow* createObjectWindow(IObject* object, int layout, bool readOnly, bool embedded) {
    return new ObjectWindow(object, layout, readOnly, embedded);
}
