#pragma once

#include "api/message/identifiers.h"
#include "api/message/member.h"
#include "base/ibase.h"

namespace nv {
class message;
}

// A "binder": ties one member of a record to one or a few fields of a message. `record` is the address from
// which the member's offset counts. Declared types pass the address of the member itself, with the offset 0:
// their binders are made before the record is laid out. A member whose kind isn't the kind that the binder
// expects is neither read nor written. One binder serves any number of records.
class IField : public virtual IBase {
public:
    virtual void unpack(const nv::message& msg, void* record) = 0; // a missing field leaves the member alone
    virtual void pack(nv::message& msg, void* record) = 0;
    virtual bool has(const nv::message& msg) = 0;
    virtual void set(void* record, const void* value) = 0; // the value has the member's own type
    virtual void get(void* record, void* value) = 0;
    virtual bool isFor(unsigned key) = 0; // whether `key` is the typed key of its field (identifiers.h)
};

// Each function returns a new binder. A comment names the member's type where the field's type doesn't tell
// it.

// The member has the same type and value as the field
IField* createBoolField(const member& m, nv::bool_id id);
IField* createU32Field(const member& m, nv::u32_id id);
IField* createU64Field(const member& m, nv::u64_id id);
IField* createAddr6Field(const member& m, nv::addr6_id id);
IField* createStringField(const member& m, nv::string_id id);
IField* createRawField(const member& m, nv::raw_id id);
IField* createMessageArrayField(const member& m, nv::message_array_id id); // the messages in their flat form
IField* createU32ArrayField(const member& m, nv::u32_array_id id);
IField* createU64ArrayField(const member& m, nv::u64_array_id id);
IField* createStringArrayField(const member& m, nv::string_array_id id);
IField* createRawArrayField(const member& m, nv::raw_array_id id);
IField* createAddr6ArrayField(const member& m, nv::addr6_array_id id);

// The member holds the field's value in another form
IField* createInvBoolField(const member& m, nv::bool_id id);
IField* createU32BoolField(const member& m, nv::u32_id id);
IField* createBoolNumberField(const member& m, nv::bool_id id);               // unsigned, 0 or 1
IField* createScaledU32Field(const member& m, nv::u32_id id, unsigned scale); // member = field * scale
IField* createScaledBigField(const member& m, nv::u32_id id, unsigned scale); // the same in 64 bits
IField* createBoolArrayField(const member& m, nv::bool_array_id id);          // vector<unsigned> of 0 and 1
IField* createU32ArrayHeadField(const member& m, nv::u32_array_id id);        // the first element
IField* createU64ArrayHeadField(const member& m, nv::u64_array_id id);

// The member is one of several booleans that share a number. Packing a bit keeps the bits that were packed
// before.
IField* createU32BitField(const member& m, nv::u32_id id, unsigned mask);
IField* createU32InvBitField(const member& m, nv::u32_id id, unsigned mask);
IField* createFlagField(const member& m, nv::u32_id id, unsigned value); // true: the field equals `value`

// Several fields, or two values in one member

// A NumberPair. If `second` is noID there is no second field, and the pair's second number is the complement
// of its first.
IField* createU32PairField(const member& m, nv::u32_id first, nv::u32_id second);
IField* createU32SetField(const member& m, nv::u32_array_id id); // a NumberPair, as an array of two numbers
IField* createPairBitField(const member& m, nv::bool_id id, unsigned bit);        // a bit of a NumberPair
IField* createZonedAddr6Field(const member& m, nv::addr6_id id, nv::u32_id zone); // an IP6ZonedAddress
// An IP6Network; `has` is true only when the message has both fields.
IField* createNetwork6Field(const member& m, nv::addr6_id id, nv::u32_id prefix);
// A NumberPair: the field rounded down to a multiple of `step`, and the remainder
IField* createSplitU32Field(const member& m, nv::u32_id id, unsigned step);
// An unsigned, with `first` in bit 1 and `second` in bit 0
IField* createBoolBitsField(const member& m, nv::bool_id first, nv::bool_id second);
// The member is a PairOf the two fields' values
template<class T> struct PairOf { T first, second; };
IField* createRawPairField(const member& m, nv::raw_id first, nv::raw_id second);
IField* createU32ArrayPairField(const member& m, nv::u32_array_id first, nv::u32_array_id second);

// A missing field sets the member to a default
IField* createDefaultBoolField(const member& m, nv::bool_id id);
IField* createDefaultU32Field(const member& m, nv::u32_id id, unsigned missing);
IField* createDefaultU64Field(const member& m, nv::u64_id id, unsigned long long missing);
IField* createDefaultStringField(const member& m, nv::string_id id);
IField* createDefaultRawField(const member& m, nv::raw_id id);
IField* createDefaultU32PairField(const member& m, nv::u32_id first, nv::u32_id second);
IField* createDefaultU32ArrayHeadField(const member& m, nv::u32_array_id id, unsigned missing);

// For a field that may be absent: `m` is a boolean that tells whether the inner binder's field is there.
IField* createOptionalField(const member& m, IField* inner);
