/*
 * Runs lists of binders over a record and a message. Packer has one list for packing and one for
 * unpacking; single values are looked up in the unpacking list, which `add` fills along with the
 * other. Copy takes over the packing list, packs each field into a message of its own, and
 * compares or restores fields through these messages without knowing the types of their values.
 */
#include "api/packer/packer.h"

#include "api/message/message.h"
#include "base/check.h"
#include "base/reference.h"

namespace {

struct Entry {
    unsigned key;
    Reference<IField> field;
};

// The fields as they travel, each in a message of its own.
class Copy : public IRecordCopy {
public:
    Copy(const vector<Entry>& fields, void* record) : fields(fields) {
        for (auto& entry : fields) values.push_back(pack(entry, record));
    }

    unsigned getFieldCount() override { return fields.size(); }
    bool differs(unsigned field, void* record) override {
        const nv::message present = pack(fields[field], record);
        // Inclusion is asked both ways, since one message may hold a field that the other lacks.
        return !present.includes(values[field]) || !values[field].includes(present);
    }
    void take(unsigned field, void* record) override { values[field] = pack(fields[field], record); }
    void putBack(unsigned field, void* record) override {
        // An optional value that was absent has been packed as an empty message, and unpacking
        // that clears its boolean again.
        fields[field].field->unpack(values[field], record);
    }
    void accept(unsigned, void*) override {}
    void announceSections(void*) override {}

private:
    static nv::message pack(const Entry& entry, void* record) {
        nv::message value;
        entry.field->pack(value, record);
        return value;
    }

    // A list of its own, so that values[i] still belongs to fields[i] when the packer gets more
    // binders later.
    const vector<Entry> fields;
    vector<nv::message> values;
};

class Packer : public IPacker {
public:
    void add(IField* field, unsigned key) override {
        check(field);
        packed.push_back({key, field});
        addUnpackOnly(field, key);
    }
    void addUnpackOnly(IField* field, unsigned key) override {
        check(field);
        unpacked.push_back({key, field});
    }

    void unpack(const nv::message& msg, void* record) override {
        for (auto& entry : unpacked) entry.field->unpack(msg, record);
    }
    void pack(nv::message& msg, void* record) override {
        for (auto& entry : packed) entry.field->pack(msg, record);
    }

    bool set(unsigned key, void* record, const void* value) override {
        IField* field = find(unpacked, key);
        if (field) field->set(record, value);
        return field;
    }
    bool get(unsigned key, void* record, void* value) override {
        IField* field = find(unpacked, key);
        if (field) field->get(record, value);
        // True means that a binder was found; an optional binder without a value still leaves
        // `value` as it was.
        return field;
    }

    bool has(unsigned key) override { return find(unpacked, key); }
    bool isPacked(unsigned key) override { return find(packed, key); }

    void packPasswords(nv::message&, void*) override {}
    IRecordCopy* copyFields(void* record) override { return new Copy(packed, record); }

private:
    static IField* find(const vector<Entry>& entries, unsigned key) {
        for (auto& entry : entries)
            if (key & typedKeyBits ? entry.field->isFor(key) : entry.key == key) return entry.field;
        return nullptr;
    }

    vector<Entry> unpacked, packed;
};

} // namespace

IPacker* createPacker() { return new Packer; }
