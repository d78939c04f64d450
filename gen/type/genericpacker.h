#pragma once

#include "api/object/passwords.h"
#include "api/packer/packer.h"
#include "base/vector.h"

class Slot;

// Moves the records of a declared type to and from messages, through the binders of its slots. A plain key
// means the slot with that tag.
class GenericPacker : public IPacker, public IPasswordKeeper {
public:
    explicit GenericPacker(const GenericPacker* inherited = nullptr);

    void addSlot(Slot* slot, bool readOnly, bool optional);
    void addStored(Slot* slot); // also one that is read-only
    void addGenerated(Slot* slot) { generateSlots.push_back(slot); }

    // It takes slots only: these two stop the process.
    void add(IField* field, unsigned key) override;
    void addUnpackOnly(IField* field, unsigned key) override { add(field, key); }

    void unpack(const nv::message& message, void* record) override;
    void pack(nv::message& message, void* record) override;
    bool set(unsigned key, void* record, const void* value) override;
    bool get(unsigned key, void* record, void* value) override;
    bool has(unsigned key) override;
    bool isPacked(unsigned key) override;

    void packPasswords(nv::message& message, void* record) override;
    void undoEdits(const nv::message& before, void* record) override;
    void endEdits(void* record) override;

private:
    vector<Slot*> loadSlots, storeSlots;
    vector<Slot*> generateSlots; // computed after each load
    vector<Slot*> resetSlots;    // absent unless the message brings them again
};
