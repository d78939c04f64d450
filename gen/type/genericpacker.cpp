#include "gen/type/genericpacker.h"

#include "api/message/message.h"
#include "api/object/passwords.h"
#include "api/object/savechange.h"
#include "base/contains.h"
#include "gen/type/condition.h"
#include "gen/type/ctype.h"
#include "wtk/window/timer.h"

static Slot* findByKey(const vector<Slot*>& slots, unsigned key) {
    for (Slot* slot : slots)
        if (key & typedKeyBits ? slot->binder->isFor(key) : unsigned(slot->tag) == key) return slot;
    return nullptr;
}

GenericPacker::GenericPacker(const GenericPacker* inherited) {
    if (!inherited) return;
    loadSlots = inherited->loadSlots;
    storeSlots = inherited->storeSlots;
    generateSlots = inherited->generateSlots;
    resetSlots = inherited->resetSlots;
}

void GenericPacker::addSlot(Slot* slot, bool readOnly, bool optional) {
    loadSlots.push_back(slot);
    if (!readOnly)
        storeSlots.push_back(slot);
    else if (optional)
        resetSlots.push_back(slot);
}

void GenericPacker::addStored(Slot* slot) {
    if (!contains(storeSlots, slot)) storeSlots.push_back(slot);
}

void GenericPacker::add(IField*, unsigned) {
    refuseDeclaration({"ERROR: trying to add something to GenericPacker!"});
}

void GenericPacker::unpack(const nv::message& message, void* record) {
    for (Slot* slot : resetSlots) {
        slot->dtor(record);
        std::memset(slot->memberIn(record), 0, slot->size); // as in a new record, on which a ctor may rely
        slot->ctor(record);
    }
    for (Slot* slot : loadSlots) slot->binder->unpack(message, slot->memberIn(record));
    for (auto [slot, source] : generateSlots)
        if (!source || !source->binder || source->binder->has(message)) slot->generate(record);
    if (const auto form = inForms.find(static_cast<IObject*>(record)); form != inForms.end())
        followAdding(form->key, *form->value);
}

Reference<IBase> GenericPacker::formOpened(IObject* record) {
    Form* const form = new Form;
    Reference<Form>& known = inForms[record];
    if (known && isBeingSaved(record)) { // a save of the form before may still wait
        followAdding(record, *known);
        form->shown = known->shown;
    }
    known = form;
    form->hasID = record->hasID();
    for (Slot* slot : storeSlots)
        if (slot->cond && slot->cond->hasOmit() && !slot->isOmitted(record) && !contains(form->shown, slot))
            form->shown.push_back(slot);
    return form;
}

// A save may still wait. It also sends what the closed form has shown.
void GenericPacker::formClosed(IObject* record, IBase* form) {
    constexpr unsigned lookPeriod = 1000;
    const auto found = inForms.find(record);
    if (found == inForms.end() || found->value != form) return; // the record has another form by now
    if (!isBeingSaved(record)) return (void)inForms.erase(record);
    const auto look = [=, this, kept = Reference(record), keptForm = Reference(form)](IEvent*) {
        formClosed(kept, keptForm);
    };
    addTimer(lookPeriod, bindFunction(look), nullptr, false);
}

// What applies only to new objects isn't sent again once the form's object has been added.
void GenericPacker::followAdding(IObject* record, Form& form) {
    if (form.hasID == record->hasID()) return;
    form.hasID = record->hasID();
    const auto isOver = [=](Slot* slot) { return slot->isOmitted(record); };
    form.shown.erase(std::remove_if(form.shown.begin(), form.shown.end(), isOver), form.shown.end());
}

bool GenericPacker::isSent(Slot* slot, void* record) {
    if (!slot->isOmitted(record)) return true;
    auto* const object = static_cast<IObject*>(record);
    const auto form = inForms.find(object);
    return form != inForms.end() && form->value->hasID == object->hasID() &&
           contains(form->value->shown, slot);
}

void GenericPacker::pack(nv::message& message, void* record) {
    for (Slot* slot : storeSlots)
        if (isSent(slot, record)) slot->binder->pack(message, slot->memberIn(record));
}

// Several check boxes may share one number. So whatever shares a field with the part is packed too, and
// first.
void GenericPacker::packPart(const Slot& whole, nv::message& message, void* record) {
    nv::message own;
    const auto packInto = [&](nv::message& packed, const auto& belongs) {
        for (Slot* slot : storeSlots)
            if (belongs(slot) && isSent(slot, record)) slot->binder->pack(packed, slot->memberIn(record));
    };
    const auto isPart = [&](Slot* slot) { return slot->liesIn(whole); };
    packInto(own, isPart);
    packInto(message, [&](Slot* slot) { return !isPart(slot) && slot->binder->has(own); });
    packInto(message, isPart);
}

bool GenericPacker::set(unsigned key, void* record, const void* value) {
    Slot* slot = findByKey(loadSlots, key);
    if (slot) slot->binder->set(slot->memberIn(record), value);
    return slot;
}

bool GenericPacker::get(unsigned key, void* record, void* value) {
    Slot* slot = findByKey(loadSlots, key);
    if (slot) slot->binder->get(slot->memberIn(record), value);
    return slot;
}

bool GenericPacker::has(unsigned key) { return findByKey(loadSlots, key); }

bool GenericPacker::isPacked(unsigned key) { return findByKey(storeSlots, key); }

void GenericPacker::packPasswords(nv::message& message, void* record) {
    for (Slot* slot : storeSlots)
        if (auto* keeper = dynamic_cast<IPasswordKeeper*>(slot->binder.get()); keeper && isSent(slot, record))
            keeper->packPasswords(message, slot->memberIn(record));
}

IRecordCopy* GenericPacker::copyFields(void* record) {
    auto* const object = static_cast<IObject*>(record);
    if (wholeFields.empty()) wholeFields = joinWholeFields(object->getCType()->getLayout(), storeSlots);
    return copyRecord(wholeFields, object);
}
