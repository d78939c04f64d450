// The list whose elements are records, each in a message of its own: SMulti of list.h.

#include "api/message/protocol.h"
#include "gen/slots/compound/list.h"
#include "gen/slots/kit/binder.h"
#include "gen/slots/kit/innerslots.h"
#include "values/convertors/accessors.h"

namespace {

// The records lie one behind the other in a vector of bytes.
class RecordAccessor : public IAccessor {
public:
    // The stride is the step from one record to the next: with a stride of 24, record 2 starts at
    // byte 48. It is known only once SMulti::realize has filled the layout.
    unsigned elementSize() override { return layout.stride(); }
    void constructElement(void* element) override { layout.construct(element); }
    void destroyElement(void* element) override { layout.destroy(element); }

    unsigned count(const void* list) override { return bytesOf(list).size() / elementSize(); }
    // An index past the end leaves `element` as it was. Otherwise the record is copied over it, so
    // it must have been constructed before.
    void get(const void* list, unsigned index, void* element) override {
        if (index < count(list)) layout.copy(element, &bytesOf(list)[index * elementSize()]);
    }
    // The vector knows only bytes, so each record has to be destroyed before they are dropped, or
    // what the records own would never be released.
    void clear(void* list) override {
        for (unsigned i = 0; i < count(list); ++i) layout.destroy(at(list, i));
        bytesOf(list).clear();
    }
    // `element` must not lie in this same list, since growing the list can move its bytes before
    // the copy is made.
    void append(void* list, const void* element) override { layout.copy(appendNew(list), element); }

    // The pointers that these two return are valid until the list grows.
    void* at(void* list, unsigned index) { return &bytesOf(list)[index * elementSize()]; }
    // The count is taken after the resize, so the last index is that of the new record: two
    // records of 24 bytes grow from 48 to 72 bytes, and the new one is constructed at byte 48.
    void* appendNew(void* list) {
        bytesOf(list).resize(bytesOf(list).size() + elementSize());
        void* const element = at(list, count(list) - 1);
        layout.construct(element);
        return element;
    }

    RecordLayout layout;

private:
    static nv::bytes& bytesOf(void* list) { return *static_cast<nv::bytes*>(list); }
    static const nv::bytes& bytesOf(const void* list) { return *static_cast<const nv::bytes*>(list); }
};

class MessageListBinder : public HolderBinder {
public:
    MessageListBinder(nv::message_array_id array, nv::bool_id present) : array(array), present(present) {}

    // A message that neither has the array nor says that the list is empty leaves the list alone.
    // Otherwise the old records are cleared first, so the new ones replace them and aren't added
    // to them.
    void unpack(const nv::message& message, void* list) override {
        if (!has(message) && !isSaidEmpty(message)) return;
        records->clear(list);
        for (const nv::bytes& flat : *message.findMessageArray(array.tag()))
            fields.unpack(nv::message(flat), records->appendNew(list));
    }
    bool has(const nv::message& message) override { return message.hasArray(array.tag()); }

    const Reference<RecordAccessor> records = new RecordAccessor;
    InnerFields fields;

private:
    // The array is set even for an empty list, so that removing the last element is sent too;
    // `present`, if there is one, is then false.
    void packParts(nv::message& message, void* list, const PackPart& packPart) override {
        vector<nv::bytes> all;
        for (unsigned i = 0; i < records->count(list); ++i) {
            nv::message element;
            fields.packParts(element, records->at(list, i), packPart);
            all.push_back(flattened(element));
        }
        message.setMessageArray(array.tag(), all);
        if (present.number != noID) message.setBool(present.tag(), !all.empty());
    }
    bool isSaidEmpty(const nv::message& message) const {
        // A message without the flag reads as true here, so that a missing flag isn't taken for an
        // empty list.
        return present.number != noID && !message.getBool(present.tag(), true);
    }

    const nv::message_array_id array;
    const nv::bool_id present;
};

} // namespace

SMulti& SMulti::id(nv::message_array_id field) { return id(field, nv::bool_id(noID)); }
// The slot and its binder share one accessor, and `travelling` points into the binder. realize
// relies on both: it casts the accessor back to reach the layout, and fills these fields with the
// element's slots.
SMulti& SMulti::id(nv::message_array_id field, nv::bool_id present) {
    auto* const messages = new MessageListBinder(field, present);
    accessor(messages->records);
    travelling = &messages->fields;
    return bound(*this, messages);
}

void SMulti::realize(SlotMaster* master) {
    if (!travelling) refuseDeclaration({"slot <", name, "> has no id"});
    RecordLayout& layout = static_cast<RecordAccessor*>(accessor())->layout;
    // The element goes into the accessor's own layout, before the list itself is realized;
    // AMulti::realize then finds it placed and doesn't place it again.
    realizeInElement(element(), *this, layout, travelling);
    if (layout.stride() > Element::maxSize) refuseDeclaration({"list <", name, "> has too large an element"});
    AValueSlot::realize(master);
}

void SMulti::dtor(void* record) {
    // This must come before the member's own destructor, which frees the bytes without destroying
    // the records in them.
    accessor()->clear(memberIn(record));
    AValueSlot::dtor(record);
}

void SMulti::copy(void* toRecord, const void* fromRecord) {
    // Copying a record to itself would otherwise clear the source as well. The elements are copied
    // one by one, since a plain copy of the bytes would leave two records owning the same memory.
    if (toRecord == fromRecord) return;
    accessor()->clear(memberIn(toRecord));
    Element scratch(accessor());
    for (unsigned i = 0; i < accessor()->count(memberIn(fromRecord)); ++i)
        accessor()->append(memberIn(toRecord), scratch.take(memberIn(fromRecord), i));
}

SMulti& smulti(const char* name) { return declareSlot<SMulti>(name); }
