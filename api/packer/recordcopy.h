#pragma once

#include "base/ibase.h"

// Keeps the values of a record's sent fields, so that they can be compared and put back one by one. Each
// field is as whole as a form shows it: a union, a negation, a tuple or a list is one. All records that are
// given to a copy must be of the kind that it was made from (IPacker::copyFields).
class IRecordCopy : public virtual IBase {
public:
    virtual unsigned getFieldCount() = 0;
    // Whether the record holds another value, or a password that the user has entered since.
    virtual bool differs(unsigned field, void* record) = 0;
    virtual void take(unsigned field, void* record) = 0;    // copies the value out of the record
    virtual void putBack(unsigned field, void* record) = 0; // copies the value into the record
    // The router has accepted the record's value, so a password in it isn't sent again
    // (api/object/passwords.h).
    virtual void accept(unsigned field, void* record) = 0;
    // Tells the listeners of the objects inside the record that these have changed.
    virtual void announceSections(void* record) = 0;
};
