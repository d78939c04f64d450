#pragma once

#include "api/packer/recordcopy.h"
#include "base/vector.h"

class IObject;
class RecordLayout;
class Slot;

// A field of a declared type, as whole as a form shows it: a slot with all the parts that are edited and
// shown as one value.
struct WholeField {
    const Slot* outermost;
    vector<Slot*> members; // hold the value in a record
    vector<Slot*> sent;    // their binders send it
};

// `sent`: the slots that are sent, in their order. Slots of the same whole field are joined.
vector<WholeField> joinWholeFields(const RecordLayout& layout, const vector<Slot*>& sent);

// Copies the fields of an object of the type (and of its sections, each of which is an object of its own).
IRecordCopy* copyRecord(const vector<WholeField>& fields, IObject* record);
