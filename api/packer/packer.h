#pragma once

#include "api/packer/field.h"
#include "api/packer/recordcopy.h"

// The binders of one record, each under a key, so that the whole record goes into a message or comes out of
// it at once, and single values can be read and set. A key with any of the typedKeyBits (identifiers.h) means
// the first binder whose isFor accepts it; any other key means the first binder that was added with that key.
class IPacker : public virtual IBase {
public:
    virtual void add(IField* field, unsigned key) = 0;
    virtual void addUnpackOnly(IField* field, unsigned key) = 0;

    virtual void unpack(const nv::message& msg, void* record) = 0;
    virtual void pack(nv::message& msg, void* record) = 0;

    // False, with nothing changed, when no binder has the key.
    virtual bool set(unsigned key, void* record, const void* value) = 0;
    virtual bool get(unsigned key, void* record, void* value) = 0;

    virtual bool has(unsigned key) = 0;
    virtual bool isPacked(unsigned key) = 0; // as `has`, but false for a binder that only unpacks

    virtual void packPasswords(nv::message& msg, void* record) = 0; // also those that `pack` leaves out
    virtual IRecordCopy* copyFields(void* record) = 0;              // a new copy, which has taken all fields
};

IPacker* createPacker();
