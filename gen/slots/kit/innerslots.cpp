/*
 * Realizes slots that a list or a union holds, through a SlotMaster that lives for one call. While
 * they realize, the slots call back into it: allocate places their members, addChild realizes a
 * child at once, and registerSlot collects those with a binder in InnerFields. Later InnerFields
 * moves their fields in the order of registration, so nothing can be packed or unpacked before the
 * slots are realized.
 */
#include "gen/slots/kit/innerslots.h"

#include <cstring>

void InnerFields::add(Slot* slot, bool sent) {
    loaded.push_back(slot);
    if (sent) stored.push_back(slot);
}

void InnerFields::unpack(const nv::message& message, void* record) const {
    for (Slot* slot : loaded) slot->binder->unpack(message, slot->memberIn(record));
}

void InnerFields::packParts(nv::message& message, void* record, const PackPart& packPart) const {
    for (Slot* slot : stored) packPart(*slot->binder, message, slot->memberIn(record));
}

void InnerFields::forgetPasswords(void* record) const {
    for (Slot* slot : passwords) setPasswordEdited(*slot->binder, slot->memberIn(record), true);
}

void InnerFields::findPasswords() {
    // Only slots that are sent are looked at. Each call appends, so a second one would list the
    // same slots again. realizeInElement doesn't call this.
    for (Slot* slot : stored)
        if (dynamic_cast<IPasswordKeeper*>(slot->binder.get())) passwords.push_back(slot);
}

namespace {

bool liesInReadOnly(const Slot* slot) {
    // The walk starts at the parent, because registerSlot gets the slot's own state as an
    // argument.
    for (Slot* outer = slot->parent; outer; outer = outer->parent)
        if (auto* value = dynamic_cast<ASlot*>(outer); value && value->readOnly) return true;
    return false;
}

class InnerMaster : public SlotMaster {
public:
    explicit InnerMaster(InnerFields* fields) : fields(fields) {}

    void realize(Slot& slot, const Slot& holder) {
        if (!slot.name) slot.name = holder.name;
        if (slot.isAlias()) refuseDeclaration({"slot <", slot.name, "> must be a slot of a type"});
        slot.realize(this);
    }
    void addChild(Slot* parent, Slot* child) override {
        // The parent must be set before the child is realized, since registerSlot looks at it.
        child->parent = parent;
        realize(*child, *parent);
    }
    void registerSlot(Slot* slot, bool readOnly, bool) override {
        // A parent that doesn't pack its children, such as a union with a selector, moves them
        // itself. Listed here too, they would also be sent for alternatives that aren't in use.
        if (!fields || (slot->parent && !slot->parent->packChildren())) return;
        if (slot->binder)
            fields->add(slot, !readOnly && !liesInReadOnly(slot));
        else if (!slot->parent)
            refuseDeclaration({"slot <", slot->name, "> has no id"});
    }

protected:
    InnerFields* const fields; // null: the slots need no binders
};

class ElementMaster : public InnerMaster {
public:
    ElementMaster(RecordLayout& layout, InnerFields* fields) : InnerMaster(fields), layout(layout) {}

    void allocate(Slot* slot, unsigned size, unsigned alignment, bool init, bool release) override {
        layout.place(slot, size, alignment, init, release);
    }
    Slot* slot(const char* name) override {
        for (Slot* each : layout.slots())
            if (!each->isAlias() && std::strcmp(each->label(), name) == 0) return each;
        return nullptr;
    }
    RecordKind getRecordKind() override { return fields ? RecordKind::message : RecordKind::value; }

private:
    RecordLayout& layout;
};

// The members land in the outer record, so their offsets count from its start. registerSlot isn't
// passed on, so the outer master isn't told of these slots.
class ForwardingMaster : public InnerMaster {
public:
    ForwardingMaster(SlotMaster& outer, InnerFields& fields) : InnerMaster(&fields), outer(outer) {}

    void allocate(Slot* slot, unsigned size, unsigned alignment, bool init, bool release) override {
        outer.allocate(slot, size, alignment, init, release);
    }
    Slot* slot(const char* name) override { return outer.slot(name); }
    RecordKind getRecordKind() override { return outer.getRecordKind(); }

private:
    SlotMaster& outer;
};

} // namespace

void realizeInElement(Slot& element, const Slot& list, RecordLayout& layout, InnerFields* fields) {
    element.index = 0;
    ElementMaster(layout, fields).realize(element, list);
}

void realizeBeside(Slot& inner, const Slot& holder, SlotMaster& outer, InnerFields& fields) {
    ForwardingMaster(outer, fields).realize(inner, holder);
    fields.findPasswords();
}
