#include "gen/type/formentry.h"

#include "api/object/iobject.h"
#include "api/owners/iobjectholder.h"
#include "base/map.h"
#include "gen/type/ctype.h"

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

FormEntry::FormEntry(IObject* record, const Views& views) : FieldView({}), record(record), views(views) {
    openForms()[record] = this;
}

FormEntry::~FormEntry() {
    if (findFor(record) == this) openForms().erase(record);
}

FormEntry* FormEntry::findFor(IObject* record) {
    const auto found = openForms().find(record);
    return found == openForms().end() ? nullptr : found->value;
}

void FormEntry::enter(const std::vector<Value>& values) {
    const Reference<IView> kept = this;
    vector<IView*> edits = {this};
    for (const Value& value : values)
        if (IView* const editor = findEditor(value.slot);
            editor && editor->isActive() && editor->isModified())
            edits.push_back(editor);
    const Reference<IObject> before = copyOf(record), entered = copyOf(record, edits);
    std::vector<Slot*> taken;
    for (const Value& value : values)
        if (value.write(entered)) taken.push_back(value.slot);

    const RecordLayout& layout = record->getCType()->getLayout();
    layout.copy(record, entered); // the editors can load from nowhere else
    for (Slot* slot : taken)
        if (IView* const editor = findEditor(slot))
            editor->loadAsEdit();
        else if (!slot->isOmitted(record))
            unseen.push_back({slot, entered});
    layout.copy(record, before);

    if (!unseen.empty()) setEdited();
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
    unseen.clear();
    setState(Clean);
}
