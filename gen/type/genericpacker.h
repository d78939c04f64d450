#pragma once

#include "api/packer/packer.h"
#include "base/map.h"
#include "base/reference.h"
#include "gen/type/recordcopy.h"

class Slot;

// Moves the records of a declared type to and from messages, through the binders of its slots. A key is
// either a field's id (id2unsigned), or a StandardAttribute, which means the slot with that `tag`.
class GenericPacker : public IPacker {
public:
    explicit GenericPacker(const GenericPacker* inherited = nullptr);

    void addSlot(Slot* slot, bool readOnly, bool optional);
    void addStored(Slot* slot); // the slot is sent even if it is read-only
    void addGenerated(Slot* slot, Slot* sourceOrNull) { generateSlots.push_back({slot, sourceOrNull}); }

    // This packer takes slots, not bare fields: these two stop the process.
    void add(IField* field, unsigned key) override;
    void addUnpackOnly(IField* field, unsigned key) override { add(field, key); }

    void unpack(const nv::message& message, void* record) override;
    void pack(nv::message& message, void* record) override;
    void packPart(const Slot& whole, nv::message& message, void* record); // the slot, and all that it holds
    bool set(unsigned key, void* record, const void* value) override;
    bool get(unsigned key, void* record, void* value) override;
    bool has(unsigned key) override;
    bool isPacked(unsigned key) override;

    // A form shows the slots that apply when it is built (omitUnless). What it shows is sent, although an
    // edit may make the condition fail. Call these two when the record's form has been built, and, with the
    // result, when it closes.
    Reference<IBase> formOpened(IObject* record);
    void formClosed(IObject* record, IBase* form);

    void packPasswords(nv::message& message, void* record) override;
    IRecordCopy* copyFields(void* record) override;

private:
    struct Form : IBase {
        bool hasID; // the record, when `shown` was noted: some slots apply only until it is added
        vector<Slot*> shown;
    };

    void followAdding(IObject* record, Form& form);
    bool isSent(Slot* slot, void* record);

    vector<Slot*> loadSlots, storeSlots;
    struct Generated {
        Slot *slot, *source;
    };
    vector<Generated> generateSlots;        // computed after each load that brings the source
    vector<WholeField> wholeFields;         // found when a record is first copied
    map<IObject*, Reference<Form>> inForms; // the records of open forms
    vector<Slot*> resetSlots; // read-only and optional: reset before each load, as the message may lack them
};
