#pragma once

#include "api/message/identifiers.h"

// A field of a message as the menus write it: its number, with its type as the suffix, as in 10_u32 or
// 0x10006_string. A plural suffix means an array: 98_u32s.

consteval unsigned fieldNumber(unsigned long long number) {
    if (number & ~0xffffffull) throw "a field's number has 24 bits, and no type in front of them";
    return unsigned(number);
}

#define FIELD_LITERAL(suffix, Id)                                                                            \
    consteval nv::Id operator""##suffix(unsigned long long number) { return nv::Id(fieldNumber(number)); }
FIELD_LITERAL(_bool, bool_id)
FIELD_LITERAL(_u32, u32_id)
FIELD_LITERAL(_be32, be32_id)
FIELD_LITERAL(_u64, u64_id)
FIELD_LITERAL(_addr6, addr6_id)
FIELD_LITERAL(_string, string_id)
FIELD_LITERAL(_raw, raw_id)
FIELD_LITERAL(_message, message_id)
FIELD_LITERAL(_bools, bool_array_id)
FIELD_LITERAL(_u32s, u32_array_id)
FIELD_LITERAL(_be32s, be32_array_id)
FIELD_LITERAL(_u64s, u64_array_id)
FIELD_LITERAL(_addr6s, addr6_array_id)
FIELD_LITERAL(_strings, string_array_id)
FIELD_LITERAL(_raws, raw_array_id)
FIELD_LITERAL(_messages, message_array_id)
#undef FIELD_LITERAL
