/*
 * Ties a yes/no value, or a named number with a negation flag, to its message field, text, filter
 * and editor. Each id overload creates a field over the slot's own member and passes it to bound;
 * the overloads differ in the field's type, in a mask, and in whether the bit is inverted.
 */
#include "gen/slots/single/boolean.h"

#include "ui/view/hiddenview.h"
#include "ui/view/views.h"
#include "values/convertors/booleans.h"
#include "values/convertors/choices.h"
#include "values/convertors/wrappers.h"
#include "values/filters/filters.h"

SBool& SBool::id(nv::bool_id field) { return bound(*this, createBoolField(getMbr(), field)); }
SBool& SBool::idInv(nv::bool_id field) { return bound(*this, createInvBoolField(getMbr(), field)); }
SBool& SBool::id(nv::u32_id field) { return bound(*this, createU32BoolField(getMbr(), field)); }
SBool& SBool::id(nv::u32_id field, unsigned mask) {
    return bound(*this, createU32BitField(getMbr(), field, mask));
}
SBool& SBool::idInv(nv::u32_id field, unsigned mask) {
    return bound(*this, createU32InvBitField(getMbr(), field, mask));
}

IConvertor* SBool::createConvertor() { return boolConvertor(); }
IFilter* SBool::createFilterFor(IEnum*) { return boolFilter(getMbr()); }

// A read-only slot keeps a check box instead of falling back to text, but one of the kind that
// doesn't notify.
IView* SBool::createView(void* record, bool readOnlyWindow) {
    if (hidden) return new HiddenView(memberIn(record));
    const auto create = isEditable(readOnlyWindow) ? notifyingCheckBoxView : checkBoxView;
    return create(label(), &valueOf(record));
}

IConvertor* STristate::createConvertor() { return tristateConvertor(enumConvertor(namedValues(), 0, false)); }
// The filter reads a plain unsigned at the slot's offset, so the number must stay the first part
// of Tristate. The negation isn't passed to it.
IFilter* STristate::createFilterFor(IEnum* names) {
    return enumValueFilter({offset, mbr_type<unsigned>()}, names);
}

IView* STristate::createView(void* record, bool readOnlyWindow) {
    if (hidden || !isEditable(readOnlyWindow)) return ATextSlot::createView(record, readOnlyWindow);
    // This must bind by reference: the views get the addresses of both parts, and those of a local
    // copy would dangle after the return.
    auto& [value, negated] = valueOf(record);
    return notView(&negated, enumView("", &value, namedValues(), true));
}

SBool& sbool(const char* name) { return declareSlot<SBool>(name); }
STristate& stristate(const char* name) { return declareSlot<STristate>(name); }
