/*
 * Finds the fields whose values differ between two messages. findChangedFields starts at the top
 * bit of the tag, and compareHalves splits both messages bit by bit until a single tag is left.
 * compareField then describes the change, going back to findChangedFields for nested messages.
 */
#include "tests/walk/fieldchanges.h"

#include "tests/walk/textbuffer.h"

using Changes = std::vector<FieldChange>;

static bool isEmpty(const nv::message& fields) { return nv::message().includes(fields); }

// Takes the second line of the dump without its first character: with the first line break at
// index 1, the text starts at 3.
static std::string describe(const nv::message& oneField) {
    TextBuffer buffer;
    ostream out(&buffer);
    oneField.dump(out, {}, 0);
    const std::size_t start = buffer.text.find('\n') + 2;
    return buffer.text.substr(start, buffer.text.find('\n', start) - start);
}

static Changes compareField(unsigned tag, const nv::message& before, const nv::message& after) {
    vector<nv::bytes> were, are;
    if ((tag & nv::typeMask) == nv::messageType) {
        were = {before.getMessageBytes(tag)};
        are = {after.getMessageBytes(tag)};
    } else if ((tag & nv::typeMask) == nv::arrayType + nv::messageType) {
        were = before.getMessageArray(tag);
        are = after.getMessageArray(tag);
    }
    // Plain fields leave both lists empty and are reported whole, as are arrays whose lengths
    // differ. Otherwise messages are compared by position.
    if (were.empty() || were.size() != are.size()) return {{tag, describe(before), describe(after)}};
    Changes changes;
    for (unsigned i = 0; i < were.size(); ++i)
        for (const FieldChange& change : findChangedFields(nv::message(were[i]), nv::message(are[i])))
            changes.push_back({tag, describe(before) + " " + change.before, change.after});
    return changes;
}

// A message doesn't list its fields: both are halved by the bits of their tags, as long as they differ.
static void compareHalves(const nv::message& before, const nv::message& after, unsigned tag, unsigned bit,
                          Changes& changes) {
    // A field that just one message has is no change, so an empty side ends the search.
    if (isEmpty(after) || after.includes(before)) return;
    if (bit == 0) {
        for (const FieldChange& change : compareField(tag, before, after)) changes.push_back(change);
        return;
    }
    for (const unsigned kept : {0u, bit}) {
        nv::message halfBefore = before, halfAfter = after;
        // Keeping 0 erases the tags with this bit set, keeping the bit erases those without it.
        halfBefore.erase(kept ^ bit, bit);
        if (isEmpty(halfBefore)) continue;
        halfAfter.erase(kept ^ bit, bit);
        compareHalves(halfBefore, halfAfter, tag | kept, bit >> 1, changes);
    }
}

Changes findChangedFields(const nv::message& before, const nv::message& after) {
    Changes changes;
    compareHalves(before, after, 0, 0x80000000, changes);
    return changes;
}
