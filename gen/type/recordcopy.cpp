#include "gen/type/recordcopy.h"

#include "api/message/message.h"
#include "api/object/iobject.h"
#include "api/object/passwords.h"
#include "base/contains.h"
#include "gen/type/ctype.h"

// A tab, a deck or another part of the layout shows each of its slots as a value of its own.
static const Slot* outermostOf(const Slot* slot) {
    for (;;) {
        if (slot->partOf)
            slot = slot->partOf;
        else if (dynamic_cast<ASlot*>(slot->parent))
            slot = slot->parent;
        else
            return slot;
    }
}

// A slot that an inherited type has overridden is still sent, but another slot has taken its member.
static const Slot* holderOf(const Slot* sent, const RecordLayout& layout) {
    const vector<Slot*>& placed = layout.slots();
    if (!sent->size || contains(placed, sent)) return sent;
    for (const Slot* other : placed)
        if (other->offset == sent->offset) return other;
    return sent;
}

vector<WholeField> joinWholeFields(const RecordLayout& layout, const vector<Slot*>& sent) {
    vector<WholeField> fields;
    for (Slot* slot : sent) {
        const Slot* const outermost = outermostOf(holderOf(slot, layout));
        WholeField* field = std::find_if(fields.begin(), fields.end(), [=](const WholeField& known) {
            return known.outermost == outermost;
        });
        if (field == fields.end()) {
            fields.push_back({outermost, {}, {}});
            field = fields.end() - 1;
            for (Slot* member : layout.slots())
                if (outermostOf(member) == outermost) field->members.push_back(member);
        }
        field->sent.push_back(slot);
    }
    return fields;
}

namespace {

class RecordCopy : public IRecordCopy {
public:
    RecordCopy(const vector<WholeField>& fields, IObject* record);

    unsigned getFieldCount() override { return parts.size(); }
    bool differs(unsigned field, void* record) override;
    void take(unsigned field, void* record) override;
    void putBack(unsigned field, void* record) override;
    void accept(unsigned field, void* record) override;
    void announceSections(void* record) override;

private:
    struct Part {
        const WholeField* field;
        Reference<IRecordCopy> section; // null: the field belongs to the record itself
        unsigned inSection;             // the field's number there
    };

    const Reference<IObject> values; // an object of the same type, which nobody owns
    vector<Part> parts;
};

IObject* sectionIn(const WholeField& field, void* record) {
    void* const inner = field.sent[0]->remap(record);
    return inner == record ? nullptr : static_cast<IObject*>(inner);
}

bool isEdited(Slot* slot, void* record) { return isPasswordEdited(*slot->binder, slot->memberIn(record)); }

nv::message packWhole(Slot* slot, void* record) {
    nv::message value;
    packWhole(*slot->binder, value, slot->memberIn(record));
    return value;
}

} // namespace

RecordCopy::RecordCopy(const vector<WholeField>& fields, IObject* record)
    : values(record->getCType()->create()) {
    values->setID(record->getID()); // some fields are sent only in a new object
    for (const WholeField& field : fields) {
        IObject* const section = sectionIn(field, record);
        const Reference<IRecordCopy> copy = section ? section->getPacker()->copyFields(section) : nullptr;
        const unsigned count = copy ? copy->getFieldCount() : 1;
        for (unsigned i = 0; i < count; ++i) parts.push_back({&field, copy, i});
        if (!copy) take(parts.size() - 1, record);
    }
}

bool RecordCopy::differs(unsigned field, void* record) {
    const auto& [whole, section, inSection] = parts[field];
    if (section) return section->differs(inSection, sectionIn(*whole, record));
    return std::any_of(whole->sent.begin(), whole->sent.end(), [&](Slot* slot) {
        const nv::message present = packWhole(slot, record), kept = packWhole(slot, values);
        return !present.includes(kept) || !kept.includes(present) ||
               (isEdited(slot, record) && !isEdited(slot, values));
    });
}

void RecordCopy::take(unsigned field, void* record) {
    const auto& [whole, section, inSection] = parts[field];
    if (section) return section->take(inSection, sectionIn(*whole, record));
    for (Slot* member : whole->members) member->copy(values, record);
}

void RecordCopy::putBack(unsigned field, void* record) {
    const auto& [whole, section, inSection] = parts[field];
    if (section) return section->putBack(inSection, sectionIn(*whole, record));
    for (Slot* member : whole->members) member->copy(record, values);
}

void RecordCopy::accept(unsigned field, void* record) {
    const auto& [whole, section, inSection] = parts[field];
    if (section) return section->accept(inSection, sectionIn(*whole, record));
    for (Slot* slot : whole->sent) setPasswordEdited(*slot->binder, slot->memberIn(record), false);
}

void RecordCopy::announceSections(void* record) {
    for (const Part& part : parts) {
        if (!part.section || part.inSection) continue; // each section once
        const Reference<IObject> section = sectionIn(*part.field, record);
        part.section->announceSections(section);
        section->getOwner()->changed(section);
    }
}

IRecordCopy* copyRecord(const vector<WholeField>& fields, IObject* record) {
    return new RecordCopy(fields, record);
}
