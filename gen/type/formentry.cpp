#include "gen/type/formentry.h"

#include "api/message/message.h"
#include "api/object/iobject.h"
#include "api/object/savechange.h"
#include "api/owners/iobjectholder.h"
#include "api/packer/recordcopy.h"
#include "api/routing/handler.h"
#include "api/routing/showerror.h"
#include "base/map.h"
#include "gen/type/ctype.h"
#include "ui/objwin/iobjectpane.h"
#include "wtk/window/events.h"
#include "wtk/window/timer.h"

static map<IObject*, FormEntry*>& openForms() {
    static auto& all = *new map<IObject*, FormEntry*>;
    return all;
}

Reference<IObject> copyOf(IObject* record, const vector<IView*>& edits) {
    const RecordLayout& layout = record->getCType()->getLayout();
    const Reference<IObject> copy = record->getCType()->create();
    const Reference<IObject> before = edits.empty() ? nullptr : copyOf(record);
    for (IView* view : edits) view->storeTentatively();
    layout.copy(copy, record);
    if (before) layout.copy(record, before);
    return copy;
}

FormEntry::FormEntry(IObjectPane* pane, IObject* record, const Views& views)
    : FieldView({}), pane(pane), record(record), views(views) {
    openForms()[record] = this;
}

FormEntry::~FormEntry() {
    if (findFor(record) == this) openForms().erase(record);
}

FormEntry* FormEntry::findFor(IObject* record) {
    const auto found = openForms().find(record);
    return found == openForms().end() ? nullptr : found->value;
}

// Waiting

static bool isAwaited(IObject* record, EventListener* answered) {
    IObjectOwner* const owner = record->getOwner();
    auto* const fetching = dynamic_cast<IFetchingOwner*>(owner);
    auto* const telling = dynamic_cast<ITellingOwner*>(owner);
    if (!fetching || !telling) return false;
    if (fetching->isAwaited(record, answered)) return true;
    if (telling->isTold()) return false;
    owner->refresh(record, 0); // the router has refused the last fetch
    return fetching->isAwaited(record, answered);
}

void FormEntry::enter(const std::vector<Value>& values) {
    const Reference<IView> kept = this;
    awaited.insert(awaited.end(), values.begin(), values.end());
    setEdited();
    if (!answer) proceed();
}

void FormEntry::proceed() {
    isOverdue = false;
    answer = on(&FormEntry::onAnswer);
    if (isAwaited(record, answer)) return;
    answer = nullptr;
    enterAwaited();
    tell(std::exchange(saving, nullptr), createEvent());
}

void FormEntry::onAnswer(IMessageEvent* event) {
    dropOldSave();
    if (!isError(event->getMessage())) return proceed();
    answer = saving = nullptr;
    load();
    showError("Couldn't change " + getToldName(record), event->getMessage());
}

// When the router is silent for too long the save begins all the same. It then waits for the router's values
// too, but tells the user about it (api/object/savechange.h).
bool FormEntry::isValidating(EventListener* done) {
    constexpr unsigned patience = 10000;
    saving = done;
    savedEdit = countEdit();
    addTimer(patience, on(&FormEntry::onOverdue), nullptr, false);
    return true;
}

void FormEntry::onOverdue(IEvent*) {
    dropOldSave();
    isOverdue = saving;
    tell(std::exchange(saving, nullptr), createEvent());
}

// A save doesn't carry what was typed after it began.
void FormEntry::dropOldSave() {
    if (std::max(views.getLastEdit(), getLastEdit()) > savedEdit) saving = nullptr;
}

// The form is closed while a save waits. The save then goes out without it, and takes the awaited values
// along once the router has told the others.
void FormEntry::cancelValidation() {
    dropOldSave();
    if (!std::exchange(saving, nullptr)) return;
    const auto enterLater = [record = Reference(record), values = awaited](const nv::message& reply) {
        if (isError(reply)) return; // the save tells the user
        const Reference<IRecordCopy> before = copyFields(record);
        for (const Value& value : values) value.write(record);
        noteChange(record, before, nullptr);
    };
    const Reference<IRecordCopy> before = copyFields(record);
    isOverdue = true; // this view must not keep the others from storing
    if (!pane->apply(false)) return;
    isAwaited(record, Reference(bindReply(enterLater)));
    saveChange(record, before, nullptr);
}

// Entering

void FormEntry::enterAwaited() {
    vector<IView*> edits = {this};
    for (const Value& value : awaited)
        if (IView* const editor = findEditor(value.slot);
            editor && editor->isActive() && editor->isModified())
            edits.push_back(editor);
    const Reference<IObject> before = copyOf(record), entered = copyOf(record, edits);
    std::erase_if(awaited, [&](const Value& value) { return !value.write(entered); });

    const RecordLayout& layout = record->getCType()->getLayout();
    layout.copy(record, entered); // the editors can load from nowhere else
    for (const Value& value : std::exchange(awaited, {}))
        if (IView* const editor = findEditor(value.slot))
            editor->loadAsEdit();
        else if (!value.slot->isOmitted(record))
            unseen.push_back({value.slot, entered});
    layout.copy(record, before);

    unseen.empty() ? setState(Clean) : setEdited(); // counted anew, since an overdue save lacks them
    auto* const item = castTo<IObjectHolder>(record->getOwner());
    if (item && item->isCommand()) storeUnseen(); // so that the form's conditions follow them
    record->getOwner()->changed(record);
}

IView* FormEntry::findEditor(const Slot* slot) const {
    for (; dynamic_cast<const ASlot*>(slot) && !slot->hidden; slot = slot->parent)
        if (IView* const editor = views.find(slot)) return editor;
    return nullptr;
}

void FormEntry::storeUnseen() {
    for (const Unseen& one : unseen)
        for (Slot* part : record->getCType()->getLayout().slots())
            if (part->liesIn(*one.slot)) part->copy(record, one.values);
}

void FormEntry::write(bool tentative) {
    storeUnseen();
    if (!tentative) load();
}

void FormEntry::load() {
    awaited.clear();
    unseen.clear();
    setState(Clean);
}
