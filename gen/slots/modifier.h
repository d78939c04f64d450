#pragma once

#include "gen/slots/valueslot.h"

// Slots around one other, which takes their name when it has none. Rules nest them:
//
//     sopt("Src. Port").id(439_bool).slot(snot().id(215_bool).slot(snumberRangeList().id(98_u32s)))

// What the first two share: a flag of their own beside the value.
class AFlagged : public AValueSlot<bool> {
public:
    void realize(SlotMaster* master) override;

    ASlot* cont = nullptr;
};

// Whether the value is given at all. With a field of its own the value always travels beside it; without
// one, the value's field is sent only while it is given, and being there is what says so.
class SOpt : public AFlagged {
public:
    SOpt& id(nv::bool_id field);
    SOpt& idInv(nv::bool_id field);
    SOpt& slot(ASlot& value);
    void setDefault(std::same_as<bool> auto given) { defaultValue = given; }

    void realize(SlotMaster* master) override;
    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;
    using ATextSlot::createView;
    IView* createView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) override;
    void addView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) override;
    IColumn* createColumn() override;
    string toString(void* record) override;

    bool defaultValue = false;

protected:
    bool initial() override { return defaultValue; }
};

// Whether the value is negated: "!80". Without a value it is a lone check box.
class SNot : public AFlagged {
public:
    SNot& id(nv::bool_id field);
    SNot& slot(ASlot& value);

    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;
    IView* createView(void* record, bool readOnlyWindow) override;
    IView* createView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) override;
    IColumn* createColumn() override;
    bool canBeTyped() override { return true; }
};

// Its name in front of the value, as a part of a tuple's text. Nothing for an optional value that is absent.
class SPrefix : public ASlot {
public:
    SPrefix& slot(ASlot& value);

    void realize(SlotMaster* master) override;
    IConvertor* createConvertor() override;
    int getFieldWidth() override;

    ASlot* cont = nullptr;
};

SOpt& sopt(const char* name = nullptr);
SNot& snot(const char* name = nullptr);
SPrefix& sprefix(const char* text);
