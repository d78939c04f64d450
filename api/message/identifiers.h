#pragma once

// A field's tag: its type in the five upper bits, then a namespace (bits 16 to 23) and a number. The
// declarations name fields by typed identifiers, which hold only the namespace and the number: the field's
// type follows from the identifier's C++ type.
namespace nv {

enum field_type : unsigned {
    boolType = 0x00000000,
    u32Type = 0x08000000, // also an IPv4 address, in network byte order
    u64Type = 0x10000000,
    addr6Type = 0x18000000,
    stringType = 0x20000000,
    messageType = 0x28000000,
    rawType = 0x30000000,
    arrayType = 0x80000000, // added to the type of the elements
    typeMask = 0xf8000000
};

constexpr unsigned makeTag(unsigned number, unsigned type) { return (number & ~typeMask) | type; }

// `variant` gives a distinct C++ type to fields that travel alike but mean something else, as be32_id does.
template<unsigned fieldType, int variant = 0> struct field_id {
    constexpr explicit field_id(unsigned number) : number(number) {}
    constexpr unsigned tag() const { return makeTag(number, fieldType); }

    unsigned number;
};

using bool_id = field_id<boolType>;
using u32_id = field_id<u32Type>;
using be32_id = field_id<u32Type, 1>; // an IPv4 address
using u64_id = field_id<u64Type>;
using addr6_id = field_id<addr6Type>;
using string_id = field_id<stringType>;
using raw_id = field_id<rawType>;
using message_id = field_id<messageType>;
using bool_array_id = field_id<arrayType + boolType>;
using u32_array_id = field_id<arrayType + u32Type>;
using be32_array_id = field_id<arrayType + u32Type, 1>;
using u64_array_id = field_id<arrayType + u64Type>;
using addr6_array_id = field_id<arrayType + addr6Type>;
using string_array_id = field_id<arrayType + stringType>;
using raw_array_id = field_id<arrayType + rawType>;
using message_array_id = field_id<arrayType + messageType>;

} // namespace nv

// The key under which a packer finds the binder of a field. Bits 24 to 26 tell such a key from the small
// plain numbers of the standard attributes.
constexpr unsigned typedKeyBits = 0x07000000;
template<unsigned fieldType> constexpr unsigned id2unsigned(nv::field_id<fieldType> id) {
    return id.tag() | typedKeyBits;
}
