#include "api/packer/packer.h"

#include "base/check.h"
#include "base/reference.h"

namespace {

struct Entry {
    unsigned key;
    Reference<IField> field;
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
        return field;
    }

    bool has(unsigned key) override { return find(unpacked, key); }
    bool isPacked(unsigned key) override { return find(packed, key); }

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
