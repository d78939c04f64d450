/*
 * Checks the message container, the bytes it travels as, the hash table that orders keys, and the
 * readable dump. A message with a field of each kind goes through copying, merging, erasing and a
 * round trip through bytes, and results are compared by inclusion in both directions. Hand-written
 * bytes pin down two forms: one that opens with 4D 32 and an older one that opens with a count.
 * Copies share their fields until one changes, so some checks compare addresses instead of values.
 */
#include "api/message/message.h"

#include <gtest/gtest.h>

#include "api/message/fieldtable.h"
#include "api/message/protocol.h"
#include "base/log.h"

using nv::bytes;
using nv::message;

static const IP6Address address = {{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16}};

// A field of every kind, numbered from 1.
static message everyKind() {
    // Some values sit at a size limit of the byte form: 255 fits a one-byte number while 256 needs
    // four bytes, and 256 characters are too many for a one-byte length.
    message nested, all;
    nested.setU32(1, 5);
    bytes flat;
    nested.flatten(flat);
    all.setBool(1, true);
    all.setBool(2, false);
    all.setU32(3, 255);
    all.setU32(4, 256);
    all.setU64(5, 1ull << 40);
    all.setAddr6(6, address);
    all.setString(7, "ether1");
    all.setString(8, string(256, 'x'));
    all.setRaw(9, bytes{0, 1, 2});
    all.setMessageBytes(10, flat);
    all.setBoolArray(11, {true, false});
    all.setU32Array(12, {13, 4});
    all.setU64Array(13, {1ull << 33});
    all.setAddr6Array(14, {address, IP6Address()});
    all.setStringArray(15, {"", "a"});
    all.setRawArray(16, {bytes(), bytes{9}});
    all.setMessageArray(17, {flat, flat});
    return all;
}

static bytes flat(const message& m) {
    bytes out;
    EXPECT_TRUE(m.flatten(out));
    return out;
}

static bytes fromHex(const char* text) {
    bytes out;
    // strtoul skips leading blanks and leaves end behind the number. The text may not end in a
    // blank, because strtoul would then find no number, end would stay at text and the loop would
    // go on forever.
    for (char* end; *text; text = end) out.push_back(strtoul(text, &end, 16));
    return out;
}

static bool same(const message& a, const message& b) { return a.includes(b) && b.includes(a); }

TEST(Message, KeepsEachKindOfFieldByItself) {
    message m = everyKind();
    EXPECT_TRUE(m.getBool(1));
    EXPECT_TRUE(m.hasBool(2));
    // The default is true, so the false can come from the stored field alone.
    EXPECT_FALSE(m.getBool(2, true));
    EXPECT_EQ(m.getU32(4), 256u);
    EXPECT_EQ(m.getU32(5, 77), 77u); // the field with this number is of another type
    EXPECT_EQ(m.findU32(5), nullptr);
    EXPECT_EQ(m.getU64(5), 1ull << 40);
    EXPECT_EQ(m.getAddr6(6), address);
    EXPECT_EQ(m.getString(7), "ether1");
    EXPECT_EQ(m.getString(70, "none"), "none");
    EXPECT_EQ(*m.findString(70), "");
    EXPECT_EQ(message(m.getMessageBytes(10)).getU32(1), 5u);
    EXPECT_EQ(m.u32ArraySize(12), 2u);
    EXPECT_EQ(m.getStringArray(15)[1], "a");
    EXPECT_EQ(m.getRawArray(17).size(), 0u);

    m.setString(7, "wlan1");
    m.eraseArray(nv::u32_array_id(12).tag());
    m.eraseU32(3);
    m.eraseBool(1);
    EXPECT_EQ(m.getString(7), "wlan1");
    EXPECT_FALSE(m.hasArray(nv::u32_array_id(12).tag()) || m.hasU32(3) || m.hasBool(1));
}

TEST(Message, SharesItsFieldsUntilOneCopyChanges) {
    message plain;
    plain.setString(7, "ether1");
    message copy = plain;
    EXPECT_EQ(plain.findString(7), copy.findString(7));
    copy.setU32(3, 1);
    EXPECT_FALSE(plain.hasU32(3));
    EXPECT_NE(plain.findString(7), copy.findString(7));

    // What is held through a pointer, and what has arrived, belongs to one message alone.
    message received(flat(plain));
    copy = received;
    EXPECT_NE(received.findString(7), copy.findString(7));
    message first = everyKind();
    // The pointer is taken before the copy and written through after it. If the two shared their
    // fields then, the 99 would show up in third as well.
    vector<unsigned>* path = first.u32ArrayRef(12);
    message third = first;
    path->push_back(99);
    EXPECT_EQ(third.u32ArraySize(12), 2u);
    EXPECT_EQ(first.u32ArraySize(12), 3u);

    message empty, assigned;
    assigned = first;
    assigned = message();
    EXPECT_TRUE(same(assigned, empty));
}

TEST(Message, ErasesByPatternAndMerges) {
    message m = everyKind();
    m.setU32(SYS_CMD, CMD_GETALL);
    m.setBool(SYS_REPLYEXP, true);
    m.setString(SYS_ERRSTR, "text");
    m.setU32Array(SYS_TO, {20, 0});
    // The arguments are a pattern and a mask: a field goes if its tag, under the mask, equals the
    // pattern. The SYS numbers end in FF, as in 07 00 FF, so those four go. The next call looks at
    // the type byte: u32 arrays have 88 and go, a single u32 has 08 and stays.
    m.erase(0xff0000, 0xff0000);
    EXPECT_TRUE(same(m, everyKind()));
    m.erase(0x88000000, 0xf8000000);
    EXPECT_FALSE(m.hasArray(nv::u32_array_id(12).tag()));
    EXPECT_TRUE(m.hasU32(3));

    message other;
    other.setBool(2, true);
    other.setBool(20, true);
    other.setString(7, "merged");
    other.setU32Array(12, {1});
    EXPECT_FALSE(m.includes(other));
    m.merge(other);
    EXPECT_TRUE(m.includes(other));
    EXPECT_FALSE(other.includes(m));
    EXPECT_TRUE(m.getBool(1) && m.getBool(2));
    message merged;
    merged.merge(m);
    EXPECT_TRUE(same(merged, m));
}

TEST(Encoding, ReadsWhatItWrites) {
    message m = everyKind();
    bytes out = flat(m);
    EXPECT_LE(out.size(), m.flatSize());
    EXPECT_TRUE(same(message(out), m));
    EXPECT_EQ(flat(message()).size(), 2u);
    EXPECT_EQ(message().flatSize(), 2u);

    // Cut anywhere, it is refused, or the cut lies between two fields.
    for (unsigned length = 2; length < out.size(); length++) {
        bytes cut(out.begin(),
                  out.begin() + length); // a block of its own, so that the sanitizer sees its end
        message part;
        // A cut that is accepted must have been used up whole. If half a field were dropped
        // silently, writing the part again would give fewer bytes than were read.
        if (part.unflatten(cut.begin(), length)) {
            EXPECT_EQ(flat(part).size(), length);
        }
    }
}

// The order of the fields is part of the form: a request to {20,0} by handler 5, and a reply.
TEST(Encoding, WritesTheBytesThatTravel) {
    // The fields are set in another order than they are written: bool, numbers, arrays. In 05 00
    // FF 01 the type byte itself says true, 09 is followed by a one-byte number, 08 by four bytes
    // with the low one first, and 88 02 00 opens an array of two.
    message request;
    request.setU32(SYS_CMD, CMD_GETALL);
    request.setBool(SYS_REPLYEXP, true);
    request.setU32(SYS_REQID, 1);
    request.setU32Array(SYS_TO, {20, 0});
    request.setU32Array(SYS_FROM, {0, 5});
    EXPECT_EQ(
        flat(request),
        fromHex(
            "4D 32 05 00 FF 01 06 00 FF 09 01 07 00 FF 08 04 00 FE 00 02 00 FF 88 02 00 00 00 00 00 05 00 "
            "00 00 01 00 FF 88 02 00 14 00 00 00 00 00 00 00"));
}

TEST(Encoding, RefusesWhatIsWrong) {
    // Fields read before the mistake stay in the message although unflatten returns false, which
    // the last column checks through field 1. The claimed arrays announce FF FF, that is 65535,
    // elements with one or two bytes behind them.
    struct {
        const char* what;
        const char* flat;
        bool isGood;
        unsigned fields; // that came before the mistake; u32 fields
    } cases[] = {
        {"nothing", "", true, 0},
        {"one byte", "4D", false, 0},
        {"no field", "4D 32", true, 0},
        {"unknown form", "00 01", false, 0},
        {"half a tag", "4D 32 01 00 00 09 07 01 02", false, 1},
        {"unknown type", "4D 32 01 00 00 09 07 01 00 00 38", false, 1},
        {"unknown array type", "4D 32 01 00 00 09 07 01 00 00 B8 00 00", false, 1},
        {"number without its bytes", "4D 32 01 00 00 09 07 02 00 00 08 01 02 03", false, 1},
        {"text past the end", "4D 32 01 00 00 21 05 61", false, 0},
        {"a claimed array", "4D 32 01 00 00 98 FF FF 00", false, 0},
        {"a claimed array of texts", "4D 32 01 00 00 A0 FF FF 00 00", false, 0},
        {"a number twice", "4D 32 01 00 00 09 07 01 00 00 09 08", true, 1},
        {"older form, cut", "02 00 02 01 00 00 00 01 00 00 00 07 00 00 00", false, 1},
        {"older form, unknown kind", "01 00 06 01 00 00 00 01 00 00 00 07 00 00 00", false, 0},
    };
    for (auto& c : cases) {
        message m;
        bytes in = fromHex(c.flat);
        EXPECT_EQ(m.unflatten(in.begin(), in.size()), c.isGood) << c.what;
        EXPECT_EQ(m.hasU32(1), c.fields == 1) << c.what;
    }
}

TEST(Encoding, ReadsTheOlderForm) {
    message m;
    // After a two-byte count of fields, each has a kind, a four-byte number, a four-byte count of
    // values and the values. 05 00 00 03 is read as SYS_REPLYEXP, which the newer form writes as
    // 05 00 FF. The text length 3 includes the closing zero. A count of 1 gives a single field, 2
    // or 0 an array.
    bytes in = fromHex("06 00 "
                       "01 05 00 00 03 01 00 00 00 01 "                      // SYS_REPLYEXP = true
                       "02 07 00 00 03 01 00 00 00 04 00 FE 00 "             // SYS_CMD
                       "03 09 00 00 01 01 00 00 00 03 00 61 62 00 "          // STD_DESCR = "ab"
                       "02 01 00 00 03 02 00 00 00 14 00 00 00 00 00 00 00 " // SYS_TO = {20, 0}
                       "03 01 00 00 00 00 00 00 00 "                         // an empty array
                       "05 02 00 00 00 01 00 00 00 02 00 4D 32");
    EXPECT_TRUE(m.unflatten(in.begin(), in.size()));
    EXPECT_TRUE(m.getBool(SYS_REPLYEXP));
    EXPECT_EQ(m.getU32(SYS_CMD), CMD_GETALL);
    EXPECT_EQ(m.getString(STD_DESCR), "ab");
    EXPECT_EQ(m.getU32Array(SYS_TO)[0], 20u);
    EXPECT_TRUE(m.hasArray(nv::string_array_id(1).tag()));
    EXPECT_EQ(m.getMessageBytes(2).size(), 2u);
}

TEST(Encoding, KeepsTheLaterOfThousandsOfFields) {
    // Both rounds write the same 5000 numbers, so the second must replace what the first left. A
    // field takes six bytes: three for the number, then type, length and one character. The 0u
    // keeps the braced list to one type, unsigned.
    bytes in = fromHex("4D 32");
    for (int round = 0; round < 2; round++)
        for (unsigned i = 0; i < 5000; i++)
            for (unsigned char byte : {i & 0xff, i >> 8, 0u, 0x21u, 1u, '0' + round + 0u}) in.push_back(byte);
    message m(in);
    EXPECT_EQ(m.getString(0), "1");
    EXPECT_EQ(m.getString(4999), "1");
    EXPECT_EQ(flat(m).size(), 2 + 5000 * 6u);
}

TEST(Encoding, RefusesToWriteWhatDoesNotFit) {
    message m;
    m.setString(1, string(65535, 'x'));
    EXPECT_TRUE(same(message(flat(m)), m));
    unsigned char buffer[10];
    unsigned length = sizeof buffer;
    EXPECT_FALSE(m.flatten(buffer, length));
    m.setString(1, string(65536, 'x'));
    bytes out;
    EXPECT_FALSE(m.flatten(out));
    EXPECT_TRUE(out.empty());
}

TEST(FieldTable, PutsKeysWhereThePeersExpectThem) {
    // 3, 14 and 25 all leave 3 when divided by 11, so they collide and line up behind each other.
    // Erasing 14 must not hide 25 behind the gap, and 36, which also leaves 3, fills it.
    hash_table<unsigned> table;
    auto order = [&table] {
        std::string keys;
        for (unsigned i = table.next(table.none); i < table.getCapacity(); i = table.next(i))
            keys += std::to_string(table.at(i).key) + " ";
        return keys;
    };
    for (unsigned key : {3, 14, 25}) table.findOrInsert(key);
    EXPECT_EQ(order(), "3 14 25 ");
    table.erase(14);
    EXPECT_TRUE(table.find(25));
    table.findOrInsert(36); // takes the place that became free
    EXPECT_EQ(order(), "3 36 25 ");
    table.erase(36);
    table.findOrInsert(14);
    table.findOrInsert(1);
    table.findOrInsert(2);
    EXPECT_EQ(table.getCapacity(), 11u);
    // With five keys in 11 places, the call doubles the table although it adds nothing. Divided by
    // 22, 25 leaves 3 and lands behind the 3, while 14 gets a place further on and now comes last.
    table.findOrInsert(2); // there already, and yet the table grows
    EXPECT_EQ(table.getCapacity(), 22u);
    EXPECT_EQ(order(), "1 2 3 25 14 ");
}

// A stream into a text.
class Text : streambuf, public ostream {
public:
    // The streambuf base is built first, so ostream gets a pointer to a finished object. The text
    // member is built after both, so nothing may be written before this constructor is done.
    Text() : ostream(this) {}
    const std::string& get() const { return text; }

private:
    int xsputn(const char* from, int n) override {
        text.append(from, n);
        return n;
    }
    int overflow(int c) override {
        text += char(c);
        return c;
    }
    std::string text;
};

TEST(Dump, ShowsEveryFieldByName) {
    message nested, m;
    nested.setU32(1, 258);
    m.setBool(SYS_REPLYEXP, true);
    m.setU32(SYS_CMD, CMD_GETALL);
    m.setString(STD_DESCR, "a comment");
    m.setRaw(5, bytes(300, 0));
    m.setU32Array(SYS_TO, {13, 4});
    m.setMessageArray(STD_OBJS, {flat(nested)});
    Text text;
    m.dump(text, "> ", 0);
    EXPECT_EQ(text.get(), "> --- nv::message --------\n"
                          ">  bool [SYS_REPLYEXP]=true\n"
                          ">  u32 [SYS_CMD]=CMD_GETALL\n"
                          ">  raw [global(5)]=#300\n"
                          ">  string [STD_DESCR]=a comment\n"
                          ">  message[] [STD_OBJS]..\n"
                          ">     --- nv::message --------\n"
                          ">      u32 [global(1)]=258 0x102 2.1.0.0\n"
                          ">     ------------------------\n"
                          "\n"
                          ">  u32[] [SYS_TO]=13(ID_USER), 4, \n"
                          "> ------------------------\n");
}

TEST(Dump, StopsInEndlessNesting) {
    message m;
    // Each round wraps the message before it. Two frame lines of 24 characters for a thousand
    // levels would make 48000, so a text below 10000 shows that the dump stopped early.
    for (int depth = 0; depth < 1000; depth++) {
        message outer;
        outer.setMessageBytes(1, flat(m));
        m = outer;
    }
    Text text;
    m.dump(text, "", 0);
    EXPECT_LT(text.get().size(), 10000u);
}
