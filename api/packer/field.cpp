/*
 * Makes binders, which carry values between a member of a record and fields of a message. The
 * create functions hand a few small lambdas to `bind`, directly or through a helper such as
 * bindField, and get back a Binder. The lambdas handle the message and convert between the field's
 * type and the member's; Binder finds the member in the record through memberPtr. The default and
 * optional binders instead hold another binder and add steps around its calls. Binders don't
 * remember the records or messages that they have served.
 */
#include "api/packer/field.h"

#include "api/message/message.h"
#include "api/message/protocol.h"
#include "base/address.h"
#include "base/check.h"
#include "base/contains.h"
#include "base/reference.h"

using nv::bytes;
using nv::message;

// One row for each type of field: how to look for its value (null when it is missing) and how to write it.
#define ACCESS(Id, T, has, Name)                                                                             \
    static const T* find(const message& msg, Id id) {                                                        \
        return msg.has(id.tag()) ? msg.find##Name(id.tag()) : nullptr;                                       \
    }                                                                                                        \
    static void put(message& msg, Id id, const T& value) { msg.set##Name(id.tag(), value); }
// Each row makes an overload of find and one of put, and the type of the id picks the row. That
// lets a template such as bindField call find(msg, id) without naming the value's type. Raw arrays
// and message arrays are both vector<bytes>, so just the id keeps them apart.
ACCESS(nv::bool_id, bool, hasBool, Bool)
ACCESS(nv::u32_id, unsigned, hasU32, U32)
ACCESS(nv::u64_id, unsigned long long, hasField, U64)
ACCESS(nv::addr6_id, IP6Address, hasField, Addr6)
ACCESS(nv::string_id, string, hasField, String)
ACCESS(nv::raw_id, bytes, hasField, Raw)
ACCESS(nv::bool_array_id, vector<bool>, hasArray, BoolArray)
ACCESS(nv::u32_array_id, vector<unsigned>, hasArray, U32Array)
ACCESS(nv::u64_array_id, vector<unsigned long long>, hasArray, U64Array)
ACCESS(nv::addr6_array_id, vector<IP6Address>, hasArray, Addr6Array)
ACCESS(nv::string_array_id, vector<string>, hasArray, StringArray)
ACCESS(nv::raw_array_id, vector<bytes>, hasArray, RawArray)
ACCESS(nv::message_array_id, vector<bytes>, hasArray, MessageArray)
#undef ACCESS

// The typed keys for which a binder's isFor is true. Single values and arrays of messages have such a key;
// other arrays have none.
template<class Id> static vector<unsigned> keysOf(Id id) {
    bool hasKey = !(id.tag() & nv::arrayType) || std::is_same_v<Id, nv::message_array_id>;
    return hasKey ? vector<unsigned>{id2unsigned(id)} : vector<unsigned>();
}

namespace {

// A binder of a member of type T. It does its work through three functions:
//     unpack(const message&, T&)    pack(message&, const T&)    has(const message&) -> bool
template<class T, class Unpack, class Pack, class Has> class Binder : public IField {
public:
    Binder(const member& m, vector<unsigned> keys, Unpack unpack, Pack pack, Has has)
        : m(m), keys(keys), unpackValue(unpack), packValue(pack), hasValue(has) {
        // `set` and `get` copy through untyped pointers as a T, so a member of another size would
        // be overrun. The check compares sizes only; the caller answers for the type itself.
        check(m.type && m.type->size == sizeof(T));
    }

    void unpack(const message& msg, void* record) override {
        if (T* value = memberPtr<T>(record, m)) unpackValue(msg, *value);
    }
    void pack(message& msg, void* record) override {
        // Without a member to read, the field isn't written at all and no error is reported.
        if (T* value = memberPtr<T>(record, m)) packValue(msg, *value);
    }
    bool has(const message& msg) override { return hasValue(msg); }
    void set(void* record, const void* from) override {
        if (T* value = memberPtr<T>(record, m)) *value = *static_cast<const T*>(from);
    }
    void get(void* record, void* to) override {
        if (T* value = memberPtr<T>(record, m)) *static_cast<T*>(to) = *value;
    }
    bool isFor(unsigned key) override { return contains(keys, key); }

private:
    member m;
    vector<unsigned> keys;
    Unpack unpackValue;
    Pack packValue;
    Has hasValue;
};

} // namespace

template<class T, class Unpack, class Pack, class Has>
static IField* bind(const member& m, vector<unsigned> keys, Unpack unpack, Pack pack, Has has) {
    return new Binder<T, Unpack, Pack, Has>(m, keys, unpack, pack, has);
}

// A binder for one field: `read` sets the member from the field's value and isn't called for a missing field;
// `write` returns the field's value for the member.
template<class T, class Id, class Read, class Write>
static IField* bindField(const member& m, Id id, Read read, Write write) {
    // The lambdas capture by value, since `id`, `read` and `write` are gone once this function
    // returns, while the binder lives on.
    return bind<T>(
        m, keysOf(id),
        [=](const message& msg, T& value) {
            if (auto* field = find(msg, id)) read(value, *field);
        },
        [=](message& msg, const T& value) { put(msg, id, write(value)); },
        [=](const message& msg) { return find(msg, id) != nullptr; });
}

template<class T, class Id> static IField* bindSame(const member& m, Id id) {
    return bindField<T>(
        m, id, [](T& value, const T& field) { value = field; }, [](const T& value) { return value; });
}

IField* createBoolField(const member& m, nv::bool_id id) { return bindSame<bool>(m, id); }
IField* createU32Field(const member& m, nv::u32_id id) { return bindSame<unsigned>(m, id); }
IField* createU64Field(const member& m, nv::u64_id id) { return bindSame<unsigned long long>(m, id); }
IField* createAddr6Field(const member& m, nv::addr6_id id) { return bindSame<IP6Address>(m, id); }
IField* createStringField(const member& m, nv::string_id id) { return bindSame<string>(m, id); }
IField* createRawField(const member& m, nv::raw_id id) { return bindSame<bytes>(m, id); }
IField* createMessageArrayField(const member& m, nv::message_array_id id) {
    return bindSame<vector<bytes>>(m, id);
}
IField* createU32ArrayField(const member& m, nv::u32_array_id id) {
    return bindSame<vector<unsigned>>(m, id);
}
IField* createU64ArrayField(const member& m, nv::u64_array_id id) {
    return bindSame<vector<unsigned long long>>(m, id);
}
IField* createStringArrayField(const member& m, nv::string_array_id id) {
    return bindSame<vector<string>>(m, id);
}
IField* createRawArrayField(const member& m, nv::raw_array_id id) { return bindSame<vector<bytes>>(m, id); }
IField* createAddr6ArrayField(const member& m, nv::addr6_array_id id) {
    return bindSame<vector<IP6Address>>(m, id);
}

IField* createInvBoolField(const member& m, nv::bool_id id) {
    return bindField<bool>(
        m, id, [](bool& value, bool field) { value = !field; }, [](bool value) { return !value; });
}

// Any nonzero number counts as true, but true is packed as 1, so a field of 5 is sent back as 1.
IField* createU32BoolField(const member& m, nv::u32_id id) {
    return bindField<bool>(
        m, id, [](bool& value, unsigned field) { value = field; }, [](bool value) { return value; });
}

// The member is its own fallback, so a missing field leaves a 0 or a 1 as it was. In packing, any
// number but 0 becomes true.
IField* createBoolNumberField(const member& m, nv::bool_id id) {
    return bind<unsigned>(
        m, keysOf(id), [=](const message& msg, unsigned& value) { value = msg.getBool(id.tag(), value); },
        [=](message& msg, unsigned value) { msg.setBool(id.tag(), value); },
        [=](const message& msg) { return msg.hasBool(id.tag()); });
}

template<class T> static IField* bindScaled(const member& m, nv::u32_id id, T scale) {
    // The scale is a divisor in packing, so it must not be 0.
    check(scale);
    // The product is computed in T. With a scale of 1000, a field of 5000000 gives 5000000000 in
    // 64 bits, but wraps to 705032704 in an unsigned. Packing rounds down: a member of 5999 is
    // sent as 5.
    return bindField<T>(
        m, id, [=](T& value, unsigned field) { value = field * scale; },
        [=](T value) { return unsigned(value / scale); });
}

IField* createScaledU32Field(const member& m, nv::u32_id id, unsigned scale) {
    return bindScaled<unsigned>(m, id, scale);
}
IField* createScaledBigField(const member& m, nv::u32_id id, unsigned scale) {
    return bindScaled<unsigned long long>(m, id, scale);
}

IField* createBoolArrayField(const member& m, nv::bool_array_id id) {
    return bindField<vector<unsigned>>(
        m, id,
        [](vector<unsigned>& numbers, const vector<bool>& field) {
            // An empty array is a field too and gets here, so clearing first makes the member
            // empty instead of leaving its old numbers.
            numbers.clear();
            for (bool element : field) numbers.push_back(element);
        },
        [](const vector<unsigned>& numbers) {
            vector<bool> field;
            for (unsigned number : numbers) field.push_back(number);
            return field;
        });
}

template<class T, class Id> static IField* bindHead(const member& m, Id id) {
    // An empty array counts as missing, for unpacking as well as for `has`, since it has no head
    // to take.
    auto headOf = [=](const message& msg) {
        const vector<T>* field = find(msg, id);
        return field && !field->empty() ? field->begin() : nullptr;
    };
    // Having no keys, the binder can't be reached by a typed key. The rest of the array isn't
    // kept: a field of 4, 5, 6 sets the member to 4, and packing writes an array with just that 4.
    return bind<T>(
        m, {},
        [=](const message& msg, T& value) {
            if (const T* head = headOf(msg)) value = *head;
        },
        [=](message& msg, T value) { put(msg, id, {value}); },
        [=](const message& msg) { return headOf(msg) != nullptr; });
}

IField* createU32ArrayHeadField(const member& m, nv::u32_array_id id) { return bindHead<unsigned>(m, id); }
IField* createU64ArrayHeadField(const member& m, nv::u64_array_id id) {
    return bindHead<unsigned long long>(m, id);
}

// The bit is set when the member has the value `whenSet`.
static IField* bindBit(const member& m, nv::u32_id id, unsigned mask, bool whenSet) {
    // Packing adds the bit to the number that is already in the message and never takes one away.
    // With mask 4 and a message that holds 3, the number becomes 7 if the member equals `whenSet`
    // and otherwise stays 3.
    return bind<bool>(
        m, keysOf(id),
        [=](const message& msg, bool& value) {
            // One common bit is enough: with mask 6, a field of 2 counts as set, which makes the
            // member of an inverted binder false.
            if (auto* field = find(msg, id)) value = (*field & mask ? true : false) == whenSet;
        },
        [=](message& msg, bool value) { put(msg, id, msg.getU32(id.tag()) | (value == whenSet ? mask : 0)); },
        [=](const message& msg) { return msg.hasU32(id.tag()); });
}

IField* createU32BitField(const member& m, nv::u32_id id, unsigned mask) {
    return bindBit(m, id, mask, true);
}
IField* createU32InvBitField(const member& m, nv::u32_id id, unsigned mask) {
    return bindBit(m, id, mask, false);
}

IField* createFlagField(const member& m, nv::u32_id id, unsigned flag) {
    // Compares the whole number instead of testing bits: with flag 2, a field of 2 gives true and
    // a field of 3 gives false. Packing writes the whole number too, the flag or 0.
    return bindField<bool>(
        m, id, [=](bool& value, unsigned field) { value = field == flag; },
        [=](bool value) { return value ? flag : 0; });
}

IField* createU32PairField(const member& m, nv::u32_id first, nv::u32_id second) {
    bool hasSecond = second.number != noID;
    // `has` asks about the first field alone, though unpacking also reads a second field that
    // comes without the first.
    return bind<NumberPair>(
        m, {},
        [=](const message& msg, NumberPair& pair) {
            // The first number must be up to date before its complement is taken: a field of 5
            // gives 0xfffffffa as the second number. The complement is renewed even when the field
            // is missing.
            pair.first = msg.getU32(first.tag(), pair.first);
            pair.second = hasSecond ? msg.getU32(second.tag(), pair.second) : ~pair.first;
        },
        [=](message& msg, const NumberPair& pair) {
            put(msg, first, pair.first);
            if (hasSecond) put(msg, second, pair.second);
        },
        [=](const message& msg) { return msg.hasU32(first.tag()); });
}

IField* createU32SetField(const member& m, nv::u32_array_id id) {
    return bindField<NumberPair>(
        m, id,
        [](NumberPair& pair, const vector<unsigned>& field) {
            // The index is a comparison, so it is 0 or 1: an array of just 7 gives the pair 7, 7,
            // and 7, 9, 11 gives 7, 9. An empty array leaves the member alone, although `has` is
            // true for it.
            if (!field.empty()) pair = {field[0], field[field.size() > 1]};
        },
        [](const NumberPair& pair) {
            return vector<unsigned>{pair.first, pair.second};
        });
}

IField* createPairBitField(const member& m, nv::bool_id id, unsigned bit) {
    check(bit < 32);
    unsigned mask = 1u << bit;
    return bind<NumberPair>(
        m, {},
        [=](const message& msg, NumberPair& pair) {
            // The present bit is the fallback for a missing field. With bit 3 the mask is 8: a
            // first number of 1 becomes 9 when the field is true, and the second number becomes
            // its complement, 0xfffffff6.
            bool isSet = msg.getBool(id.tag(), pair.first & mask);
            pair.first = isSet ? pair.first | mask : pair.first & ~mask;
            pair.second = ~pair.first;
        },
        [=](message& msg, const NumberPair& pair) { put(msg, id, pair.first & mask); },
        [=](const message& msg) { return msg.hasBool(id.tag()); });
}

IField* createBoolBitsField(const member& m, nv::bool_id first, nv::bool_id second) {
    return bind<unsigned>(
        m, {},
        [=](const message& msg, unsigned& value) {
            // The shift binds tighter than the `|`, so the field lands in bit 1. Starting from 1,
            // a true `first` gives 3, and then a false `second` gives 2. A missing field leaves
            // its bit alone.
            if (auto* field = find(msg, first)) value = (value & ~2u) | *field << 1;
            if (auto* field = find(msg, second)) value = (value & ~1u) | *field;
        },
        [=](message& msg, unsigned value) {
            put(msg, first, value & 2);
            put(msg, second, value & 1);
        },
        [=](const message& msg) { return find(msg, first) || find(msg, second); });
}

// A binder for a member T that consists of an IPv6 address and a number.
template<class T, class Has>
static IField* bindAddr6(const member& m, vector<unsigned> keys, nv::addr6_id id, nv::u32_id numberID,
                         Has has) {
    return bind<T>(
        m, keys,
        [=](const message& msg, T& value) {
            // These name the parts of the old value, which stand in for missing fields. The new T
            // is complete before it is assigned, so they are still unchanged when they are read.
            const auto& [address, number] = value;
            value = {msg.getAddr6(id.tag(), address), msg.getU32(numberID.tag(), number)};
        },
        [=](message& msg, const T& value) {
            const auto& [address, number] = value;
            put(msg, id, address);
            put(msg, numberID, number);
        },
        has);
}

IField* createZonedAddr6Field(const member& m, nv::addr6_id id, nv::u32_id zone) {
    return bindAddr6<IP6ZonedAddress>(m, {}, id, zone,
                                      [=](const message& msg) { return msg.hasField(id.tag()); });
}

IField* createNetwork6Field(const member& m, nv::addr6_id id, nv::u32_id prefix) {
    // The typed key of either field leads to this binder, and `set` and `get` then take a whole
    // IP6Network, not the address or the prefix alone.
    return bindAddr6<IP6Network>(m, {id2unsigned(id), id2unsigned(prefix)}, id, prefix,
                                 [=](const message& msg) { return find(msg, id) && find(msg, prefix); });
}

IField* createSplitU32Field(const member& m, nv::u32_id id, unsigned step) {
    check(step);
    return bindField<NumberPair>(
        m, id,
        [=](NumberPair& pair, unsigned field) {
            // With a step of 100, a field of 250 gives 200 and 50, which packing adds up to 250
            // again.
            pair = {field - field % step, field % step};
        },
        [](const NumberPair& pair) { return pair.first + pair.second; });
}

template<class T, class Id>
static IField* bindTwo(const member& m, vector<unsigned> keys, Id first, Id second) {
    using Two = PairOf<T>;
    // The fields are read independently: a missing one leaves its half of the pair alone, and one
    // of them is enough for `has`.
    return bind<Two>(
        m, keys,
        [=](const message& msg, Two& value) {
            if (auto* field = find(msg, first)) value.first = *field;
            if (auto* field = find(msg, second)) value.second = *field;
        },
        [=](message& msg, const Two& value) {
            put(msg, first, value.first);
            put(msg, second, value.second);
        },
        [=](const message& msg) { return find(msg, first) || find(msg, second); });
}

IField* createRawPairField(const member& m, nv::raw_id first, nv::raw_id second) {
    return bindTwo<bytes>(m, {id2unsigned(first), id2unsigned(second)}, first, second);
}

IField* createU32ArrayPairField(const member& m, nv::u32_array_id first, nv::u32_array_id second) {
    return bindTwo<vector<unsigned>>(m, {}, first, second);
}

namespace {

// Passes everything on to another binder.
class Wrapper : public IField {
public:
    // The Reference keeps the inner binder alive. `unpack` isn't passed on, so a derived class
    // must define it.
    explicit Wrapper(IField* inner) : inner(inner) { check(inner); }

    void pack(message& msg, void* record) override { inner->pack(msg, record); }
    bool has(const message& msg) override { return inner->has(msg); }
    void set(void* record, const void* value) override { inner->set(record, value); }
    void get(void* record, void* value) override { inner->get(record, value); }
    bool isFor(unsigned key) override { return inner->isFor(key); }

protected:
    Reference<IField> inner;
};

// Sets the member to a default before the inner binder unpacks, which then overwrites what the
// message has. T must be exactly the member's type, because the default goes through `set` as an
// untyped pointer. The create functions let T be deduced from the second argument, so the type of
// that argument matters.
template<class T> class DefaultField : public Wrapper {
public:
    DefaultField(IField* inner, const T& missing) : Wrapper(inner), missing(missing) {}

    void unpack(const message& msg, void* record) override {
        set(record, &missing);
        inner->unpack(msg, record);
    }

private:
    T missing;
};

// The inner member counts only while the boolean is true. Unpacking a message without the field
// clears the boolean and leaves the old value in the inner member.
class OptionalField : public Wrapper {
public:
    OptionalField(const member& m, IField* inner) : Wrapper(inner), m(m) {
        check(m.type && m.type->size == sizeof(bool));
    }

    void unpack(const message& msg, void* record) override {
        setThere(record, has(msg));
        // Reads the boolean back instead of asking the message again: where the boolean isn't
        // accessible in this record, the inner member isn't unpacked either.
        if (isThere(record)) inner->unpack(msg, record);
    }
    void pack(message& msg, void* record) override {
        if (isThere(record)) inner->pack(msg, record);
    }
    void set(void* record, const void* value) override {
        inner->set(record, value);
        setThere(record, true);
    }
    void get(void* record, void* value) override {
        // For an absent value, `value` keeps what it held and the caller isn't told, so it should
        // be initialised beforehand.
        if (isThere(record)) inner->get(record, value);
    }

private:
    bool isThere(void* record) {
        bool* value = memberPtr<bool>(record, m);
        return value && *value;
    }
    void setThere(void* record, bool isThere) {
        if (bool* value = memberPtr<bool>(record, m)) *value = isThere;
    }

    member m;
};

} // namespace

IField* createDefaultBoolField(const member& m, nv::bool_id id) {
    return new DefaultField(createBoolField(m, id), false);
}
IField* createDefaultU32Field(const member& m, nv::u32_id id, unsigned missing) {
    return new DefaultField(createU32Field(m, id), missing);
}
IField* createDefaultU64Field(const member& m, nv::u64_id id, unsigned long long missing) {
    return new DefaultField(createU64Field(m, id), missing);
}
IField* createDefaultStringField(const member& m, nv::string_id id) {
    return new DefaultField(createStringField(m, id), string());
}
IField* createDefaultRawField(const member& m, nv::raw_id id) {
    return new DefaultField(createRawField(m, id), bytes());
}
IField* createDefaultU32PairField(const member& m, nv::u32_id first, nv::u32_id second) {
    // When `second` is noID and the first field is missing, the inner binder still replaces the
    // default's second number by the complement of its first.
    return new DefaultField(createU32PairField(m, first, second), NumberPair());
}
IField* createDefaultU32ArrayHeadField(const member& m, nv::u32_array_id id, unsigned missing) {
    return new DefaultField(createU32ArrayHeadField(m, id), missing);
}

IField* createOptionalField(const member& m, IField* inner) { return new OptionalField(m, inner); }
