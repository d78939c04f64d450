/*
 * Changes messages at random but along the lines of a vocabulary. spoil makes one or more changes,
 * each a refusal, additional objects or altered fields; inventNotification builds a message from
 * nothing with the same means. Both end in spoilField, which reads a field by the type in its tag,
 * sends the value through the fitting overload of spoiled, and writes it back. Inner messages lead
 * back into spoilFields, with depth as the limit. The Dice make all choices, so the same bytes
 * spoil in the same way.
 */
#include "tests/fuzz/session/spoiler.h"

#include <bit>

#include "api/message/protocol.h"

// STD_ID is there twice, to be picked twice as often.
static constexpr unsigned standardFields[] = {
    STD_ID,       STD_ID,   STD_NEXTID, STD_DEAD,    STD_GETALLID, STD_NEXTPAGE, STD_TOTAL,
    STD_FINISHED, STD_STEP, STD_VALUES, STD_DYNAMIC, STD_INACTIVE, STD_DISABLED, STD_DESCR};
static constexpr int deepest = 3;

static nv::bytes flatten(const nv::message& message) {
    nv::bytes flat;
    message.flatten(flat);
    return flat;
}

// Messages

void Spoiler::spoil(nv::message& message) {
    // Goes on with a chance of two in three, so a message gets three changes on average.
    do spoilOnce(message);
    while (dice.oneIn(3));
}

void Spoiler::spoilOnce(nv::message& message) {
    if (dice.oneIn(12)) return refuse(message);
    if (dice.oneIn(6)) return addObjects(message);
    if (message.hasArray(STD_OBJS) && !dice.oneIn(5)) return spoilField(message, STD_OBJS);
    if (dice.oneIn(3)) // what the demo router doesn't know or refuses may well succeed elsewhere
        for (const unsigned tag : {SYS_STATUS, SYS_ERRNO}) message.eraseU32(tag);
    spoilFields(message);
}

void Spoiler::spoilFields(nv::message& message) {
    if (dice.oneIn(6)) return fillAsDeclared(message);
    // Read once, before the changes. A field that a later turn erases can still be picked again,
    // and is then written anew.
    const Tags present = tagsOf(message);
    do {
        // A third of the turns, and all in an empty message, may add a field that the router
        // hasn't sent: a standard one or one known at this path.
        if (present.empty() || dice.oneIn(3))
            spoilField(message, dice.oneIn(3) || words.tags.empty() ? dice.pick(standardFields)
                                                                    : dice.pick(words.tags));
        else if (dice.oneIn(6))
            message.erase(dice.pick(present), ~0u);
        else
            spoilField(message, dice.pick(present));
    } while (!dice.oneIn(3));
}

void Spoiler::fillAsDeclared(nv::message& message) {
    const unsigned sparseness = dice.pick({1, 1, 2, 5});
    // Takes all known tags or the fields of one declared type. What makes an object that object,
    // or dead, or a list is left to the callers. A sparseness of 1 fills every field, 5 about
    // every fifth.
    for (const unsigned tag : words.types.empty() || dice.oneIn(3) ? words.tags : dice.pick(words.types))
        if (tag != STD_ID && tag != STD_OBJS && tag != STD_DEAD && dice.oneIn(sparseness))
            spoilField(message, tag);
}

void Spoiler::refuse(nv::message& reply) {
    reply.setU32(SYS_STATUS, STATUS_ERROR);
    // Mostly one of the 16 numbers from ERROR_UNKNOWN on, else any number.
    reply.setU32(SYS_ERRNO, dice.oneIn(8) ? spoiled(0u) : ERROR_UNKNOWN + dice.below(16));
    if (dice.oneIn(2)) reply.setString(SYS_ERRSTR, spoiled(string()));
}

nv::message Spoiler::inventObject() {
    nv::message object = words.objects.empty() || dice.oneIn(5) ? nv::message() : dice.pick(words.objects);
    // An object without a number gets one; a known one changes its own in a third of the cases,
    // and so becomes another object.
    if (!object.hasU32(STD_ID) || dice.oneIn(3)) object.setU32(STD_ID, spoiled(0u));
    if (dice.oneIn(5))
        object.setU32(STD_DEAD, 1);
    else if (dice.oneIn(3))
        fillAsDeclared(object);
    else
        spoilFields(object);
    return object;
}

void Spoiler::addObjects(nv::message& message) {
    // The router's own objects stay in front, and the invented ones follow.
    vector<nv::bytes> objects = message.getMessageArray(STD_OBJS);
    for (unsigned left = dice.pick({1, 1, 1, 2, 4, 8, 30}); left > 0; --left)
        objects.push_back(flatten(inventObject()));
    message.setMessageArray(STD_OBJS, objects);
}

nv::message Spoiler::inventNotification() {
    nv::message message;
    if (dice.oneIn(8)) { // all are gone
        // Works on copies, so the vocabulary keeps its objects alive for later notifications.
        for (nv::message object : words.objects) {
            object.setU32(STD_DEAD, 1);
            message.messageArrayRef(STD_OBJS)->push_back(flatten(object));
        }
    } else if (!dice.oneIn(4)) {
        addObjects(message);
    }
    // With no objects, by choice or because none are known yet, the message gets fields of its
    // own.
    if (!message.hasArray(STD_OBJS) || dice.oneIn(6)) fillAsDeclared(message);
    message.setU32(SYS_CMD,
                   dice.oneIn(10) ? dice.pick({CMD_NOOP + dice.below(24), dice.below(12)}) : CMD_NOTIFY);
    return message;
}

// Values

unsigned Spoiler::spoiled(unsigned number) {
    // A third of the cases give small numbers, which fit enumerations and counts. Others stay near
    // the old number or change one bit of it.
    switch (dice.below(9)) {
    case 0:
    case 1:
        return dice.below(4);
    case 2:
        return dice.below(dice.pick({16, 16, 70, 300}));
    case 3:
        // The number of another known object makes references that lead somewhere. learn keeps
        // only objects that have one.
        return words.objects.empty() ? number : dice.pick(words.objects).getU32(STD_ID);
    case 4:
        // Wraps around: 1 - 2 gives 4294967295.
        return number + dice.between(-2, 2);
    case 5:
        return dice.pick({noID, noID, noID - 1, 0x7fffffffu, 0x80000000u});
    case 6: {
        // Both sides of a limit: a shift by 8 gives 256 or 255.
        const unsigned power = 1u << dice.below(32);
        return power - dice.below(2);
    }
    case 7:
        return number ^ 1u << dice.below(32);
    default:
        return dice.any();
    }
}

unsigned long long Spoiler::spoiled(unsigned long long number) {
    if (dice.oneIn(4)) return dice.pick({~0ull, ~0ull >> 1, 1ull << 63, 1ull << 32});
    // Half of the results fit into 32 bits; in the others each half is spoiled by itself.
    const unsigned long long high = dice.oneIn(2) ? 0 : spoiled(unsigned(number >> 32));
    return high << 32 | spoiled(unsigned(number));
}

IP6Address Spoiler::spoiled(const IP6Address& address) {
    unsigned parts[4];
    std::memcpy(parts, &address, sizeof parts);
    for (unsigned& part : parts) part = dice.oneIn(2) ? 0 : spoiled(part);
    return std::bit_cast<IP6Address>(parts);
}

string Spoiler::spoiled(const string& text) {
    static constexpr const char* pieces[] = {
        "",  " ",  "a",    "ether1", "1",        "-1",    "4294967296", "%s%n", "&",          "..",
        "/", "\t", "\r\n", "\n",     "\xff\x80", "\x1b[", "../../a",    ",",    "http://a/b", "a.b"};
    switch (dice.below(8)) {
    case 0:
        return text.substr(0, dice.below(text.size()));
    case 1:
        return text + dice.pick(pieces) + text;
    case 2:
        // string(1, ...) keeps a zero byte, so the text goes on behind it.
        return text + string(1, char(dice.oneIn(2) ? 0 : dice.any())) + "a";
    case 3: {
        const char* const piece = dice.pick(pieces);
        string repeated;
        for (unsigned left = dice.oneIn(20) ? 5000 : dice.pick({3, 20, 300}); left > 0; --left)
            repeated += piece;
        return repeated;
    }
    default:
        return dice.pick(pieces);
    }
}

nv::bytes Spoiler::spoiled(const nv::bytes& raw) {
    nv::bytes bytes = raw;
    if (bytes.empty() || dice.oneIn(3)) bytes.resize(dice.pick({0, 1, 4, 5, 6, 6, 7, 8, 16, 17, 40, 300}));
    // An empty block has no byte to change, and below(0) would still give the index 0.
    for (unsigned left = bytes.empty() ? 0 : dice.pick({1, 2, 20}); left > 0; --left)
        bytes[dice.below(bytes.size())] = spoiled(0u);
    return bytes;
}

nv::bytes Spoiler::spoiledMessage(const nv::bytes& flat) {
    // A vocabulary may hold tags of inner messages, and spoiling such a field creates it where
    // it's absent. Without this limit the nesting could go on and on. At the limit, and now and
    // then before it, the bytes are changed without regard to their form.
    if (depth == deepest || dice.oneIn(30)) return spoiled(flat);
    nv::message inner(flat);
    ++depth;
    spoilFields(inner);
    --depth;
    return flatten(inner);
}

template<class T, class Spoil> vector<T> Spoiler::spoiledList(vector<T> list, Spoil spoilOne) {
    if (list.empty() || dice.oneIn(6)) {
        const T copied = list.empty() ? T() : dice.pick(list);
        // Long lists come only in the outer message, since they would multiply with each level.
        // Equal elements are wanted too: a quarter are plain copies.
        for (unsigned left = !depth && dice.oneIn(20) ? 70 : dice.below(4); left > 0; --left)
            list.push_back(dice.oneIn(4) ? copied : spoilOne(copied));
    } else if (dice.oneIn(6)) {
        // Loses at least one element, and may lose all.
        list.resize(dice.below(list.size()));
    } else if (dice.oneIn(10)) {
        std::reverse(list.begin(), list.end());
    } else {
        // In a list of 10, a sparseness of 1 changes all elements and one of 10 a single one on
        // average.
        const unsigned sparseness = 1 + dice.below(list.size());
        for (T& element : list)
            if (dice.oneIn(sparseness)) element = spoilOne(element);
    }
    return list;
}

template<class T> vector<T> Spoiler::spoiledList(const vector<T>& list) {
    return spoiledList(list, [this](const T& element) { return spoiled(element); });
}

void Spoiler::spoilField(nv::message& message, unsigned tag) {
    using namespace nv;
    // A tag of a type without a case leaves the message as it is.
    switch (tag & typeMask) {
// Each use gives two cases, for one value and for a list. What the getter returns selects the
// overload of spoiled.
#define SPOIL(type, Name)                                                                                    \
    case type:                                                                                               \
        message.set##Name(tag, spoiled(message.get##Name(tag)));                                             \
        return;                                                                                              \
    case arrayType + type:                                                                                   \
        return message.set##Name##Array(tag, spoiledList(message.get##Name##Array(tag)));
        SPOIL(boolType, Bool)
        SPOIL(u32Type, U32)
        SPOIL(u64Type, U64)
        SPOIL(addr6Type, Addr6)
        SPOIL(stringType, String)
        SPOIL(rawType, Raw)
#undef SPOIL
    case messageType:
        return message.setMessageBytes(tag, spoiledMessage(message.getMessageBytes(tag)));
    case arrayType + messageType:
        return message.setMessageArray(tag, spoiledList(message.getMessageArray(tag),
                                                        [this](auto& flat) { return spoiledMessage(flat); }));
    }
}
