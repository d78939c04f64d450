#pragma once

#include "gen/slots/kit/valueslot.h"

// Slots that wrap one other slot, which takes the wrapper's name if it has none. Firewall rules nest them:
//
//     sopt("Src. Port").id(439_bool).slot(snot().id(215_bool).slot(snumberRangeList().id(98_u32s)))

// What SOpt and SNot share: a boolean member of their own beside the wrapped value.
class AFlagged : public AValueSlot<bool> {
public:
    void realize(SlotMaster* master) override;

    ASlot* cont = nullptr; // the wrapped slot
};

// Says whether the wrapped value is given at all. If the option has an id, that flag and the value are both
// always sent. Without an id, the value's field is sent only while the value is given, and a message that has
// the field counts as giving it.
class SOpt : public AFlagged {
public:
    SOpt& id(nv::bool_id field);
    SOpt& idInv(nv::bool_id field); // the value is given while the field is false
    SOpt& slot(ASlot& value);
    void setDefault(std::same_as<bool> auto given) { defaultValue = given; }

    void realize(SlotMaster* master) override;
    bool packChildren() override { return !movesValue; }
    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;
    using ATextSlot::createView;
    IView* createView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) override;
    void addView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) override;
    IColumn* createColumn() override;
    string toString(void* record) override;

    bool defaultValue = false; // whether the value is given in a new record

protected:
    bool initial() override { return defaultValue; }

private:
    bool movesValue = false; // it has no id, and so its binder moves the value
};

// Says whether the wrapped value is negated: "!80". Without a wrapped slot it is a lone check box.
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

// Puts its own name in front of the wrapped value, for a part of a tuple's text. An optional value that is
// absent shows nothing, not even the prefix.
class SPrefix : public ASlot {
public:
    SPrefix& slot(ASlot& value);

    void realize(SlotMaster* master) override;
    IConvertor* createConvertor() override;
    int getFieldWidth() override;

    ASlot* cont = nullptr; // the wrapped slot
};

SOpt& sopt(const char* name = nullptr);
SNot& snot(const char* name = nullptr);
SPrefix& sprefix(const char* text);
