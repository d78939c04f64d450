/*
 * Builds a slot that has no value of its own: its text is put together from two other slots each
 * time it is asked for.
 */
#include "gen/slots/single/concat.h"

#include "api/object/iobject.h"
#include "gen/type/slot.h"

namespace {

class SConcat : public Slot {
public:
    SConcat(const ASlotRef& first, const ASlotRef& second, const char* separator)
        : first(first), second(second), separator(separator) {}

    string toString(void* record) override {
        const string left = textOf(first, record), right = textOf(second, record);
        return left.empty() || right.empty() ? left + right : left + separator + right;
    }

private:
    // The cast is unchecked, so the record must be an IObject. A part whose slot isn't found gives
    // an empty text, not an error.
    static string textOf(const ASlotRef& part, void* record) {
        Slot* slot = part.lookupSlot(static_cast<IObject*>(record));
        return !slot || slot->isOmitted(record) ? string() : slot->toString(record);
    }

    const ASlotRef first, second;
    // Only the pointer is kept, so the characters must outlive the slot, as a literal does.
    const char* const separator;
};

} // namespace

Slot& concat(ConcatPart first, ConcatPart second, const char* separator) {
    return declare<SConcat>(first, second, separator);
}
