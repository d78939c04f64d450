/*
 * Turns typed sample values into message fields and back. Wire<Value> says as what type a value
 * lies in a message and which getter and setter move it; convert() changes between that type and
 * Value, and Field<Value> joins the two. The templates are defined here, so the list at the end
 * has to instantiate them for the types that other files use.
 */
#include "demo/sample.h"

#include <ctime>

#include "base/address.h"
#include "base/check.h"
#include "base/macaddress.h"
#include "platform/sockets.h"

namespace sample {

Fields::Fields(std::initializer_list<nv::message> parts) {
    for (const nv::message& part : parts) merge(part);
}

Ip::Ip(const char* dotted) : value(inet_addr(dotted)) {
    check(value != INADDR_NONE || string(dotted) == "255.255.255.255");
}
// The parsing itself happens in the check's argument, so removing the check would leave the
// address unset.
Ip6::Ip6(const char* text) { check(parseIp6(this, text)); }
MacBytes::MacBytes(const char* text) { check(string2mac(text, this, true)); }

unsigned now() { return static_cast<unsigned>(std::time(nullptr)); }

namespace {

// How each kind of value lies in a message.
template<class Value> struct Wire;
template<class Stored, auto getter, auto setter> struct Single {
    // The {} is the fallback for a field that is absent: false, 0 or an empty value.
    static Stored read(const nv::message& object, unsigned field) { return (object.*getter)(field, {}); }
    static void write(nv::message& object, unsigned field, const Stored& value) {
        (object.*setter)(field, value);
    }
};
template<class Stored, auto getter, auto setter> struct Array {
    static vector<Stored> read(const nv::message& object, unsigned field) { return (object.*getter)(field); }
    static void write(nv::message& object, unsigned field, const vector<Stored>& all) {
        (object.*setter)(field, all);
    }
};

using M = nv::message;
template<> struct Wire<bool> : Single<bool, &M::getBool, &M::setBool> {};
template<> struct Wire<unsigned> : Single<unsigned, &M::getU32, &M::setU32> {};
template<> struct Wire<unsigned long long> : Single<unsigned long long, &M::getU64, &M::setU64> {};
template<> struct Wire<string> : Single<string, &M::getString, &M::setString> {};
template<> struct Wire<nv::bytes> : Single<nv::bytes, &M::getRaw, &M::setRaw> {};
// An Ip is stored as a plain number and, below, MacBytes as raw bytes and Fields as a flattened
// message.
template<> struct Wire<Ip> : Wire<unsigned> {};
template<> struct Wire<Ip6> : Single<IP6Address, &M::getAddr6, &M::setAddr6> {};
template<> struct Wire<MacBytes> : Wire<nv::bytes> {};
template<> struct Wire<Fields> : Single<nv::bytes, &M::getMessageBytes, &M::setMessageBytes> {};
template<> struct Wire<vector<bool>> : Array<bool, &M::getBoolArray, &M::setBoolArray> {};
template<> struct Wire<vector<unsigned>> : Array<unsigned, &M::getU32Array, &M::setU32Array> {};
template<>
struct Wire<vector<unsigned long long>> : Array<unsigned long long, &M::getU64Array, &M::setU64Array> {};
template<> struct Wire<vector<string>> : Array<string, &M::getStringArray, &M::setStringArray> {};
template<> struct Wire<vector<Ip>> : Wire<vector<unsigned>> {};
template<> struct Wire<vector<Ip6>> : Array<IP6Address, &M::getAddr6Array, &M::setAddr6Array> {};
template<> struct Wire<vector<MacBytes>> : Array<nv::bytes, &M::getRawArray, &M::setRawArray> {};
template<> struct Wire<vector<Fields>> : Array<nv::bytes, &M::getMessageArray, &M::setMessageArray> {};

template<class From, class To> void convert(const From& from, To& to) { to = from; }
// For these types the plain functions win over the template above. They must stand before the
// vector version, whose call for each element finds them by ordinary lookup.
void convert(const nv::bytes& flat, Fields& fields) { fields.parse(flat); }
void convert(const Fields& fields, nv::bytes& flat) { fields.flatten(flat); }
// Converts one element at a time, so a vector<Fields> becomes a vector of flattened messages.
// Vectors of the same type are excluded and take the plain assignment above.
template<class From, class To>
requires(!std::is_same_v<From, To>) void convert(const vector<From>& from, vector<To>& to) {
    to.resize(from.size());
    for (unsigned i = 0; i < from.size(); ++i) convert(from[i], to[i]);
}

} // namespace

template<class Value> nv::message Field<Value>::operator()(const Value& value) const {
    nv::message field;
    set(field, value);
    return field;
}

template<class Value> void Field<Value>::set(nv::message& object, const Value& value) const {
    // read() isn't called here; it only names the stored type, such as vector<unsigned> for
    // vector<Ip>.
    decltype(Wire<Value>::read(object, number)) stored;
    convert(value, stored);
    Wire<Value>::write(object, number, stored);
}

template<class Value> Value Field<Value>::of(const nv::message& object) const {
    // Value needs a default constructor, because convert() fills an object that exists already.
    Value value;
    convert(Wire<Value>::read(object, number), value);
    return value;
}

// A new type needs a Wire above and a line here; without the line, other files that use its Field
// don't link.
template struct Field<bool>;
template struct Field<unsigned>;
template struct Field<unsigned long long>;
template struct Field<string>;
template struct Field<nv::bytes>;
template struct Field<Ip>;
template struct Field<Ip6>;
template struct Field<MacBytes>;
template struct Field<Fields>;
template struct Field<vector<bool>>;
template struct Field<vector<unsigned>>;
template struct Field<vector<unsigned long long>>;
template struct Field<vector<string>>;
template struct Field<vector<Ip>>;
template struct Field<vector<Ip6>>;
template struct Field<vector<MacBytes>>;
template struct Field<vector<Fields>>;

} // namespace sample
