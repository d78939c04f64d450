/*
 * Checks how a member, an offset with a type descriptor, finds a value in a record, turns it into
 * raw bytes and back, and shares a joined descriptor among copies.
 */
#include "api/message/member.h"

#include <gtest/gtest.h>

#include "base/ip6address.h"

struct Record {
    unsigned number = 1;
    string text = "ether1";
    vector<unsigned> list = {7, 8};
};

template<class T> static member fieldAt(unsigned offset) { return member(offset, mbr_type<T>()); }

TEST(Member, FindsTheValueOfItsOwnKindOnly) {
    Record record;
    member text = fieldAt<string>(offsetof(Record, text));
    EXPECT_EQ(*memberPtr<string>(&record, text), "ether1");
    EXPECT_EQ(memberPtr<vector<unsigned>>(&record, text), nullptr);
    EXPECT_EQ(memberPtr<unsigned>(&record, member()), nullptr);
    // unsigned and float both take four bytes here, so one passes for the other.
    EXPECT_NE(memberPtr<float>(&record, fieldAt<unsigned>(0)), nullptr); // plain kinds are told by their size
    EXPECT_EQ(mbr_type_generic(100), mbr_type_generic(100));
    EXPECT_EQ(mbr_type<vector<string>>(), mbr_type<vector<IP6Address>>());
    EXPECT_NE(mbr_type<vector<string>>(), mbr_type<IP6Address>()); // as large, but without memory of its own
}

TEST(Member, TurnsValuesIntoBytesAndBack) {
    // Two bytes hold the length of the first number, 4, then both numbers follow, low byte first:
    // 2 + 4 + 4 = 10.
    EXPECT_EQ(toRaw(NumberPair{1, 2}), string("\4\0\1\0\0\0\2\0\0\0", 10));
    EXPECT_EQ(fromRaw<NumberPair>(toRaw(NumberPair{1, 2})).second, 2u);
    EXPECT_EQ(fromRaw<NumberPair>("\4").first, 0u);
    EXPECT_EQ(toRaw(vector<unsigned>{1, 2, 3}).size(), 12u);
    // Ten bytes hold two elements of four; the two bytes left over are dropped.
    EXPECT_EQ(fromRaw<vector<unsigned>>(string(10, 'a')).size(), 2u); // whole elements only
    EXPECT_EQ(fromRaw<string>("text"), "text");
    EXPECT_EQ(fromRaw<unsigned>("abc"), 0u);

    unsigned value = 5;
    string three = "abc", four("\1\0\0\0", 4);
    // Bytes of the wrong size are refused, and the old value stays.
    EXPECT_FALSE(fromRaw(&three, &value));
    EXPECT_EQ(value, 5u);
    EXPECT_TRUE(fromRaw(&four, &value));
    EXPECT_EQ(value, 1u);
    // Without a source the given default is the result.
    EXPECT_EQ(fromRaw<unsigned>(nullptr, 9u), 9u);
}

TEST(Member, JoinsThreeFieldsOfARecord) {
    member all;
    mbr_pair(all, fieldAt<unsigned>(offsetof(Record, number)), fieldAt<string>(offsetof(Record, text)),
             fieldAt<vector<unsigned>>(offsetof(Record, list)));
    Record saved{42, "wlan", {1, 2, 3}}, loaded;
    all.type->fromRaw(all.type, &loaded, all.type->toRaw(all.type, &saved));
    EXPECT_EQ(loaded.number, 42u);
    EXPECT_EQ(loaded.text, "wlan");
    EXPECT_EQ(loaded.list.size(), 3u);

    member copy(all);
    // Assigning a member to itself must not release the descriptor it still uses. The copy makes
    // two users, and destroy() leaves one.
    assign(copy, copy);
    destroy(all);
    EXPECT_EQ(copy.type->count, 1); // the last one takes the joined descriptor along
}
