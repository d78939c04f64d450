/*
 * Answers questions about an object from its owner, from the attributes that its packer reads, and
 * from a table beside the objects that tells which are copies. Colour and standard flags come from
 * the same few attributes, with a default for a missing one, so they work for an object of any
 * type. The table holds bare pointers, so the destructor must clear an object's entry before its
 * address is used again.
 */
#include "api/object/iobject.h"

#include "base/check.h"
#include "base/map.h"
#include "platform/drawing.h"
#include "wtk/widget/iflag.h"

string IObject::getType() {
    check(owner);
    return owner->getObjectType();
}

// The number's bytes are taken in memory order: on a little-endian machine 0x64636261 gives
// "abcd".
string IObject::getSubtype() {
    unsigned characters = 0;
    IPacker* packer = getPacker();
    if (!packer || !packer->get(subtypeAttribute, this, &characters)) return {};
    return string(reinterpret_cast<const char*>(&characters), sizeof characters);
}

// Each copy with the id of its original. Copies are few, and another field in each object would cost a large
// table megabytes.
static map<const IObject*, unsigned>& copies() {
    // Never freed, since objects destroyed while the program exits still erase their entries here.
    static auto& all = *new map<const IObject*, unsigned>;
    return all;
}

bool IObject::isCopy() const { return copies().count(this); }

void IObject::setCopy(bool isCopied, unsigned original) {
    if (isCopied)
        copies()[this] = original;
    else
        copies().erase(this);
}

// A copy may also have noID here, so only isCopy tells whether it is one.
unsigned IObject::getOriginal() const {
    const auto found = copies().find(this);
    return found == copies().end() ? noID : found->value;
}

Color IObject::getColor() { return getObjectColor(this); }

Color getObjectColor(IObject* object) {
    // The first match wins: a disabled object that is also invalid is grey, not red.
    if (!getAttribute(object, enabledAttribute, true)) return SysColor(COLOR_GRAYTEXT);
    if (getAttribute(object, invalidAttribute, false)) return Color(255, 0, 0);
    if (getAttribute(object, presetAttribute, false)) return Color(64, 64, 192);
    return SysColor(COLOR_WINDOWTEXT);
}

// Each standard flag is made once, and all objects share it.
static IFlag* makeMark(char letter, const char* text) { return createFlag(letter, text, Color(0, 0, 0), 0); }

void getFlags(IObject* object, vector<IFlag*>& flags) {
    static const Reference<IFlag> dynamic = makeMark('D', "dynamic");
    static const Reference<IFlag> enabled = makeMark(0, "enabled");
    static const Reference<IFlag> disabled = makeMark('X', "disabled");
    static const Reference<IFlag> invalid = makeMark('I', "invalid");
    static const Reference<IFlag> valid = makeMark(0, ""); // a blank where the "I" would stand
    static const Reference<IFlag> preset = makeMark('*', "default");

    if (IPacker* packer = object->getPacker()) {
        bool isEnabled = getAttribute(object, enabledAttribute, true);
        if (getAttribute(object, dynamicAttribute, false))
            flags.push_back(dynamic);
        else if (packer->has(enabledAttribute))
            flags.push_back((isEnabled ? enabled : disabled).get());
        // A disabled object gets the blank even if it is invalid; one without the attribute gets
        // neither.
        if (packer->has(invalidAttribute))
            flags.push_back(isEnabled && getAttribute(object, invalidAttribute, false) ? invalid.get()
                                                                                       : valid.get());
        if (getAttribute(object, presetAttribute, false)) flags.push_back(preset);
    }
    object->getFlags(flags);
}

void IObjectOwner::disown(IObject* object) {
    // An object that has since passed to another owner keeps that one.
    if (object && object->getOwner() == this) object->setOwner(nullptr);
}
