#include "api/packer/field.h"

#include <gtest/gtest.h>

#include "api/message/message.h"
#include "api/message/protocol.h"
#include "api/packer/packer.h"
#include "base/reference.h"

using nv::message;

// What a binder does with a member that held `before` when `received` comes, and what it sends for the
// result.
template<class T> struct Exchange {
    const char* what;
    IField* binder;
    message received;
    T before, after;
    message sent;
};

template<class T> static void run(std::initializer_list<Exchange<T>> exchanges) {
    for (auto& e : exchanges) {
        Reference<IField> binder = e.binder;
        T value = e.before, copy{};
        binder->unpack(e.received, &value);
        EXPECT_TRUE(value == e.after) << e.what;
        message sent;
        binder->pack(sent, &value);
        EXPECT_TRUE(sent.includes(e.sent) && e.sent.includes(sent)) << e.what;
        EXPECT_TRUE(binder->has(sent)) << e.what;
        binder->get(&value, &copy);
        EXPECT_TRUE(copy == e.after) << e.what;
    }
}

template<class T> static member whole() { return member(0, mbr_type<T>()); }

static message u32(unsigned value) {
    message m;
    m.setU32(1, value);
    return m;
}
static message flag(bool value, unsigned tag = 1) {
    message m;
    m.setBool(tag, value);
    return m;
}
static message list(vector<unsigned> values) {
    message m;
    m.setU32Array(1, values);
    return m;
}
static message both(message a, const message& b) {
    a.merge(b);
    return a;
}

TEST(Binder, KeepsBooleans) {
    member m = whole<bool>();
    nv::bool_id id(1);
    nv::u32_id number(1);
    run<bool>({
        {"plain", createBoolField(m, id), flag(true), false, true, flag(true)},
        {"plain, missing", createBoolField(m, id), {}, true, true, flag(true)},
        {"default, missing", createDefaultBoolField(m, id), {}, true, false, flag(false)},
        {"inverted", createInvBoolField(m, id), flag(true), true, false, flag(true)},
        {"number", createU32BoolField(m, number), u32(7), false, true, u32(1)},
        {"bit", createU32BitField(m, number, 4), u32(5), false, true, u32(4)},
        {"bit, missing", createU32BitField(m, number, 4), {}, true, true, u32(4)},
        {"inverted bit", createU32InvBitField(m, number, 2), u32(2), true, false, u32(2)},
        {"one value", createFlagField(m, number, 3), u32(3), false, true, u32(3)},
        {"another value", createFlagField(m, number, 3), u32(1), true, false, u32(0)},
    });
}

TEST(Binder, KeepsNumbers) {
    member m = whole<unsigned>();
    nv::u32_id id(1);
    nv::u32_array_id array(1);
    run<unsigned>({
        {"plain", createU32Field(m, id), u32(7), 1, 7, u32(7)},
        {"default, missing", createDefaultU32Field(m, id, 9), {}, 1, 9, u32(9)},
        {"scaled", createScaledU32Field(m, id, 1000), u32(5), 1, 5000, u32(5)},
        {"scaled, missing", createScaledU32Field(m, id, 1000), {}, 4999, 4999, u32(4)},
        {"boolean", createBoolNumberField(m, nv::bool_id(1)), {}, 7, 1, flag(true)},
        {"head", createU32ArrayHeadField(m, array), list({4, 5}), 1, 4, list({4})},
        {"empty array", createU32ArrayHeadField(m, array), list({}), 1, 1, list({1})},
        {"two booleans", createBoolBitsField(m, nv::bool_id(1), nv::bool_id(2)), flag(true), 0, 2,
         both(flag(true), flag(false, 2))},
    });
}

TEST(Binder, KeepsPairsAndLists) {
    member m = whole<NumberPair>(), numbers = whole<vector<unsigned>>();
    nv::u32_id first(1), second(2), none(noID);
    message two = u32(3);
    two.setU32(2, 4);
    run<NumberPair>({
        {"two fields", createU32PairField(m, first, second), two, {}, {3, 4}, two},
        {"the complement",
         createU32PairField(m, first, none),
         u32(0xffff),
         {},
         {0xffff, 0xffff0000},
         u32(0xffff)},
        {"one element", createU32SetField(m, nv::u32_array_id(1)), list({7}), {}, {7, 7}, list({7, 7})},
        {"three elements",
         createU32SetField(m, nv::u32_array_id(1)),
         list({7, 9, 11}),
         {},
         {7, 9},
         list({7, 9})},
        {"a bit", createPairBitField(m, nv::bool_id(1), 3), flag(true), {1, 0}, {9, ~9u}, flag(true)},
    });

    message booleans;
    booleans.setBoolArray(1, {true, false});
    run<vector<unsigned>>({
        {"numbers",
         createU32ArrayField(numbers, nv::u32_array_id(1)),
         list({1, 2}),
         {5},
         {1, 2},
         list({1, 2})},
        {"booleans", createBoolArrayField(numbers, nv::bool_array_id(1)), booleans, {5}, {1, 0}, booleans},
    });

    message raw;
    raw.setRaw(2, {6});
    Reference<IField> binder = createRawPairField(whole<PairOf<nv::bytes>>(), nv::raw_id(1), nv::raw_id(2));
    PairOf<nv::bytes> value = {{5}, {}};
    binder->unpack(raw, &value);
    EXPECT_TRUE(value.first == nv::bytes{5} && value.second == nv::bytes{6});
    EXPECT_TRUE(binder->has(raw) && binder->isFor(id2unsigned(nv::raw_id(2))));
}

TEST(Binder, LeavesMembersOfOtherKindsAlone) {
    string text = "text";
    Reference<IField> binder =
        createAddr6Field(member(0, mbr_type<string>()), nv::addr6_id(1)); // as many bytes
    message received;
    received.setAddr6(1, IP6Address{{1}});
    binder->unpack(received, &text);
    binder->pack(received, &text);
    EXPECT_EQ(text, "text");
    EXPECT_DEATH(createU32Field(member(0, mbr_type<string>()), nv::u32_id(1)), "");
}

TEST(Packer, FindsBindersByTheirKeys) {
    struct Record {
        unsigned speed = 1, limit = 2;
        bool hasLimit = true;
    } record;
    auto at = [](unsigned offset) { return member(offset, mbr_type<unsigned>()); };
    Reference<IPacker> packer = createPacker();
    packer->add(createU32Field(at(0), nv::u32_id(1)), 1);
    packer->addUnpackOnly(createU32Field(at(0), nv::u32_id(2)), 1);
    packer->add(createOptionalField(member(offsetof(Record, hasLimit), mbr_type<bool>()),
                                    createU32Field(at(offsetof(Record, limit)), nv::u32_id(3))),
                5);

    message received = u32(10);
    received.setU32(2, 20);
    packer->unpack(received, &record);
    EXPECT_EQ(record.speed, 20u); // by the second binder, which is only read
    EXPECT_FALSE(record.hasLimit);
    message sent;
    packer->pack(sent, &record);
    EXPECT_TRUE(sent.includes(u32(20)) && u32(20).includes(sent));

    unsigned value = 30;
    EXPECT_TRUE(packer->set(id2unsigned(nv::u32_id(3)), &record, &value));
    EXPECT_TRUE(record.hasLimit && record.limit == 30);
    EXPECT_TRUE(packer->get(1, &record, &value));
    EXPECT_EQ(value, 20u);
    EXPECT_FALSE(packer->get(2, &record, &value) || packer->set(2, &record, &value));
    EXPECT_TRUE(packer->has(5) && packer->isPacked(1));
    EXPECT_TRUE(packer->has(id2unsigned(nv::u32_id(2))));
    EXPECT_FALSE(packer->isPacked(id2unsigned(nv::u32_id(2))));
}
