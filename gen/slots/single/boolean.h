#pragma once

#include "gen/slots/kit/valueslot.h"
#include "values/convertors/accessors.h"

// A check box, which tables show as "yes" or "no". Several check boxes may share one number of the message,
// each with its own mask.
class SBool : public AValueSlot<bool> {
public:
    SBool& id(nv::bool_id field);
    SBool& idInv(nv::bool_id field); // true while the field is false
    SBool& id(nv::u32_id field);
    SBool& id(nv::u32_id field, unsigned mask);    // true while any of these bits is set
    SBool& idInv(nv::u32_id field, unsigned mask); // true while none of these bits is set
    void setDefault(std::same_as<bool> auto value) { defaultValue = value; }

    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;
    using ATextSlot::createView;
    IView* createView(void* record, bool readOnlyWindow) override;
    bool canBeTyped() override { return true; }

    bool defaultValue = false;

protected:
    bool initial() override { return defaultValue; }
};

// A choice among named values that can also be negated: the element of smultiTristate and
// smultiTristateArray.
class STristate : public AValueSlot<Tristate> {
public:
    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;
    using ATextSlot::createView;
    IView* createView(void* record, bool readOnlyWindow) override;
    bool canBeTyped() override { return true; }
};

SBool& sbool(const char* name = nullptr);
STristate& stristate(const char* name = nullptr);
