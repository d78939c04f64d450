#pragma once

#include "gen/slots/kit/valueslot.h"

// Fields whose value is picked from named values, so each needs `values`. In a form the list may depend on
// the object (CEnum::getFor); tables use the plain list (CEnum::get).

class SEnum : public AValueSlot<unsigned> {
public:
    static constexpr unsigned asDefault = 0xFFFFFFFF; // as unsetValue: the same as defaultValue

    SEnum& id(nv::u32_id field);
    SEnum& id(nv::bool_id field); // 0 or 1
    void setDefault(unsigned value) { defaultValue = value, ownDefault = true; }

    void realize(SlotMaster* master) override;
    void ctor(void* record) override;
    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;
    IView* createView(void* record, bool readOnlyWindow) override;
    IView* createView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) override;
    void addView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) override;

    unsigned defaultValue = 0;
    bool ownDefault = false;         // defaultValue was given, and wins over the default of `otherSlot`
    unsigned unsetValue = asDefault; // what "Set to default" stores, if the slot is optional
    bool radio = false;              // radio buttons in place of a drop-down list
    bool radioPlain = false;         // the radio buttons stand behind a label, not in a frame
    bool byValue = false; // the list keeps its order, and the column sorts by number; else both by name
    // The editor stands in the window's caption, with `unit` as the title. While the list offers fewer than
    // two values, the caption shows a text instead.
    bool inTitle = false;
    // A number slot that prints and parses the values that the list lacks. It works on this slot's member.
    Slot* otherSlot = nullptr;

protected:
    unsigned initial() override { return defaultValue; }
    bool startsZeroed() override { return !defaultValue && !otherSlot; }

private:
    IView* createEditor(void* record, IEnum* names);
};

// A check box for each named value, which is the number of a bit. The member is a pair: the bits that are in
// the set, and the bits that are left out.
class SSet : public AValueSlot<NumberPair> {
public:
    // Without `leftOut`, only the included bits travel.
    SSet& id(nv::u32_id included, nv::u32_id leftOut = nv::u32_id(0xFFFFFFFF));
    SSet& id(nv::u32_array_id both);
    void setDefault(unsigned bits) { defaultBits = bits; }

    void realize(SlotMaster* master) override;
    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;
    IView* createView(void* record, bool readOnlyWindow) override;
    IView* createView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) override;
    bool canBeTyped() override { return true; }

    unsigned columns = 2; // of check boxes in a frame; 0: all in one row
    bool compact = false; // with 0 columns: the row has a label
    unsigned defaultBits = 0;
    bool loginDefault = false; // a new record has the user's own rights in place of `defaultBits`

protected:
    NumberPair initial() override;

private:
    IView* createEditor(void* record, IEnum* names);
};

SEnum& senum(const char* name = nullptr);
SSet& sset(const char* name = nullptr);
