#pragma once

#include <initializer_list>

#include "api/message/message.h"
#include "api/message/protocol.h"

// The words in which the demo router's objects are written down. A field has a name and a kind,
//     constexpr Text name{0x10006};
// and name("ether1") is that field with a value, name.of(object) reads it and name.set(object, "wan") writes
// it.
namespace sample {

// An object, or a part of one, merged from the listed messages. If a field is given twice, the later value
// wins.
struct Fields : nv::message {
    Fields() = default;
    Fields(const nv::message& fields) : nv::message(fields) {}
    Fields(std::initializer_list<nv::message> parts);
};

// Addresses that samples give as text. A text that cannot be read stops the program.
struct Ip {
    Ip() = default;
    Ip(const char* dotted);
    Ip(unsigned networkOrder) : value(networkOrder) {}
    operator unsigned() const { return value; }
    unsigned value = 0;
};
struct Ip6 : IP6Address {
    Ip6() = default;
    Ip6(const char* text);
    Ip6(const IP6Address& address) : IP6Address(address) {}
};
struct MacBytes : nv::bytes {
    MacBytes() = default;
    MacBytes(const char* text);
    MacBytes(const nv::bytes& address) : nv::bytes(address) {}
};

template<class Value> struct Field {
    unsigned number;

    nv::message operator()(const Value& value) const;
    void set(nv::message& object, const Value& value) const;
    Value of(const nv::message& object) const; // empty, or 0, when the object lacks it
};

using Number = Field<unsigned>;
using BigNumber = Field<unsigned long long>;
using Text = Field<string>;
using Bytes = Field<nv::bytes>;
using Address = Field<Ip>;
using Address6 = Field<Ip6>;
using Mac = Field<MacBytes>;
using Nested = Field<Fields>;

using Flags = Field<vector<bool>>;
using Numbers = Field<vector<unsigned>>;
using BigNumbers = Field<vector<unsigned long long>>;
using Texts = Field<vector<string>>;
using Addresses = Field<vector<Ip>>;
using Addresses6 = Field<vector<Ip6>>;
using Macs = Field<vector<MacBytes>>;
using NestedList = Field<vector<Fields>>;

// A boolean field whose bare name in a sample means true: `running` is `running(true)`.
struct Flag : Field<bool> {
    constexpr Flag(unsigned number) : Field{number} {}
    operator nv::message() const { return (*this)(true); }
};

// Fields that any object may have. A sample without an id gets the next number after the highest so far.
constexpr Number id{STD_ID};
// Many lists keep an object's name in the standard field `listedName`.
constexpr Text comment{STD_DESCR}, listedName{0xfe0010};
constexpr Flag disabled{STD_DISABLED}, dynamic{STD_DYNAMIC}, invalid{STD_INACTIVE}, isDefault{0xfe000d};

unsigned now(); // seconds since 1970

} // namespace sample
