#pragma once

#include "api/message/identifiers.h"
#include "api/message/member.h"
#include "base/ibase.h"

namespace nv {
class message;
}

// Ties one member of a record to one or a few fields of a message. `record` is the start of the record. A
// member that isn't of the binder's kind is neither read nor written. One binder serves any number of
// records.
class IField : public virtual IBase {
public:
    virtual void unpack(const nv::message& msg, void* record) = 0; // a missing field leaves the member alone
    virtual void pack(nv::message& msg, void* record) = 0;
    virtual bool has(const nv::message& msg) = 0;
    virtual void set(void* record, const void* value) = 0; // the value has the member's own type
    virtual void get(void* record, void* value) = 0;
    virtual bool isFor(unsigned key) = 0; // the typed key of its field (identifiers.h)
};

// Each answers a new binder. The member's type is named where the field's doesn't tell it.

// The member is what the field holds
IField* createBoolField(const member& m, nv::bool_id id);
IField* createU32Field(const member& m, nv::u32_id id);
IField* createU64Field(const member& m, nv::u64_id id);
IField* createAddr6Field(const member& m, nv::addr6_id id);
IField* createStringField(const member& m, nv::string_id id);
IField* createRawField(const member& m, nv::raw_id id);
IField* createMessageArrayField(const member& m, nv::message_array_id id); // as their bytes
IField* createU32ArrayField(const member& m, nv::u32_array_id id);
IField* createU64ArrayField(const member& m, nv::u64_array_id id);
IField* createStringArrayField(const member& m, nv::string_array_id id);
IField* createRawArrayField(const member& m, nv::raw_array_id id);
IField* createAddr6ArrayField(const member& m, nv::addr6_array_id id);

// The member says the same in another way
IField* createInvBoolField(const member& m, nv::bool_id id);
IField* createU32BoolField(const member& m, nv::u32_id id);
IField* createBoolNumberField(const member& m, nv::bool_id id);               // unsigned, 0 or 1
IField* createScaledU32Field(const member& m, nv::u32_id id, unsigned scale); // member = field * scale
IField* createScaledBigField(const member& m, nv::u32_id id, unsigned scale); // the same in 64 bits
IField* createBoolArrayField(const member& m, nv::bool_array_id id);          // vector<unsigned> of 0 and 1
IField* createU32ArrayHeadField(const member& m, nv::u32_array_id id);        // the first element
IField* createU64ArrayHeadField(const member& m, nv::u64_array_id id);

// One of several booleans in a number: those of one number are packed one after the other
IField* createU32BitField(const member& m, nv::u32_id id, unsigned mask);
IField* createU32InvBitField(const member& m, nv::u32_id id, unsigned mask);
IField* createFlagField(const member& m, nv::u32_id id, unsigned value); // true stands for this one value

// Several fields, or two values in one member
IField* createU32PairField(const member& m, nv::u32_id first, nv::u32_id second); // no second: it is ~first
IField* createU32SetField(const member& m, nv::u32_array_id id);                  // a NumberPair
IField* createPairBitField(const member& m, nv::bool_id id, unsigned bit);        // a bit of a NumberPair
IField* createZonedAddr6Field(const member& m, nv::addr6_id id, nv::u32_id zone); // an IP6ZonedAddress
IField* createNetwork6Field(const member& m, nv::addr6_id id, nv::u32_id prefix); // there only with both
// A NumberPair: the number's whole multiples of the step, then what is left
IField* createSplitU32Field(const member& m, nv::u32_id id, unsigned step);
// Bits 1 and 0 of a number
IField* createBoolBitsField(const member& m, nv::bool_id first, nv::bool_id second);
// A PairOf what the fields hold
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

// The boolean member tells whether the inner binder's field is there.
IField* createOptionalField(const member& m, IField* inner);
