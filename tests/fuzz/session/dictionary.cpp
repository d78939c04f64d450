/*
 * Gathers, for each path, the tags of the fields that make sense there. They come from two
 * sources: readDeclarations lets each type that has a path write a fresh record, and learn takes
 * the messages that go by, down into their inner ones. Both rest on tagsOf, which walks over the
 * flat bytes and steps past the values.
 */
#include "tests/fuzz/session/dictionary.h"

#include "api/message/protocol.h"
#include "api/object/iobject.h"
#include "api/packer/field.h"
#include "gen/type/alltypes.h"
#include "gen/type/ctype.h"

static constexpr unsigned routingSpace = 0xff0000, mostObjects = 40;

// A message lists its fields only in its flat form (api/message/encoding.cpp).
Tags tagsOf(const nv::message& message) {
    constexpr unsigned shortBit = 0x01000000;
    constexpr unsigned sizes[] = {1, 4, 8, 16, 0, 0, 0, 0}; // by type; 0: it tells its length
    nv::bytes flat;
    message.flatten(flat);
    // The tags begin behind the first two bytes.
    unsigned at = 2;
    const auto take = [&](unsigned size) {
        unsigned number = 0;
        std::memcpy(&number, &flat[std::exchange(at, at + size)], size);
        return number;
    };
    const auto skip = [&](unsigned size) { at += size; };
    Tags tags;
    while (at < flat.size()) {
        const unsigned tag = take(4), type = tag & nv::typeMask, size = sizes[tag >> 27 & 7];
        // take moves past a length before skip adds it. Two strings of 3 and 5 bytes in an array
        // take 2 + (2 + 3) + (2 + 5) = 14 bytes after the tag.
        if (type & nv::arrayType)
            for (unsigned left = take(2); left > 0; --left) skip(size ? size : take(2));
        else if (type != nv::boolType)
            skip(!size ? take(tag & shortBit ? 1 : 2) : tag & shortBit ? 1 : size);
        // The short form depends on the value, so its bit goes: one field has one tag.
        if ((tag & routingSpace) != routingSpace) tags.push_back(tag & ~shortBit);
    }
    return tags;
}

static void addNew(Tags& known, const Tags& more) {
    for (const unsigned tag : more)
        if (std::ranges::find(known, tag) == known.end()) known.push_back(tag);
}

void Vocabulary::learn(const nv::message& message) {
    const Tags heard = tagsOf(message);
    addNew(tags, heard);
    if (message.hasU32(STD_ID) && objects.size() < mostObjects) objects.push_back(message);
    // Goes through heard, not tags: the inner calls add to tags, which may move its elements.
    for (const unsigned tag : heard) {
        if ((tag & nv::typeMask) == nv::messageType) learn(nv::message(message.getMessageBytes(tag)));
        if ((tag & nv::typeMask) != nv::arrayType + nv::messageType) continue;
        for (const nv::bytes& inner : message.getMessageArray(tag)) learn(nv::message(inner));
    }
}

// Each binder tells its fields by writing them, also one that the client only reads with.
static Tags fieldsOf(CType& type) {
    const Reference<IObject> record = type.create();
    nv::message written;
    for (Slot* slot : type.slots)
        if (slot && slot->binder) slot->binder->pack(written, slot->memberIn(record.get()));
    return tagsOf(written);
}

void Dictionary::readDeclarations() {
    for (CType* type : getAllTypes()) {
        if (!type->routerPath) continue;
        const unsigned* end = type->routerPath;
        while (*end != endOfPath) ++end;
        Vocabulary& words = paths[{type->routerPath, end}];
        words.types.push_back(fieldsOf(*type));
        addNew(words.tags, words.types.back());
    }
}

// A path may end with the number of a parent.
Vocabulary& Dictionary::at(const vector<unsigned>& path) {
    const std::vector<unsigned> whole(path.begin(), path.end());
    // An unknown {7, 2, 5} gives the words of {7, 2}. References stay valid when paths are added,
    // as a std::map doesn't move its elements.
    if (whole.size() > 2 && !paths.count(whole)) return paths[{whole.begin(), whole.end() - 1}];
    return paths[whole];
}
