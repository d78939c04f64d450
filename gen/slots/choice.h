#pragma once

#include "gen/slots/valueslot.h"

// Fields whose value is picked from their named values, which they must have. In a form the list may depend
// on the object (CEnum::getFor); tables use the one that doesn't.

class SEnum : public AValueSlot<unsigned> {
public:
    static constexpr unsigned asDefault = 0xFFFFFFFF;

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
    bool ownDefault = false;         // it holds over that of `otherSlot`
    unsigned unsetValue = asDefault; // what "Set to default" stores in an optional one
    bool radio = false;
    bool radioPlain = false;   // the buttons stand behind a label, not in a frame
    bool byValue = false;      // the list keeps its order, and the column sorts by number; else both by name
    bool inTitle = false;      // it stands in its window's caption: as a text, while there is no choice
    Slot* otherSlot = nullptr; // shows and reads the values that the list lacks, in this slot's member

protected:
    unsigned initial() override { return defaultValue; }
    bool startsZeroed() override { return !defaultValue && !otherSlot; }

private:
    IView* createEditor(void* record, IEnum* names);
};

// A check box for each named value, which is the number of a bit. The member has the bits that are in the
// set, then those that are left out.
class SSet : public AValueSlot<NumberPair> {
public:
    SSet& id(nv::u32_id included, nv::u32_id leftOut = nv::u32_id(0xFFFFFFFF)); // or only the first travels
    SSet& id(nv::u32_array_id both);
    void setDefault(unsigned bits) { defaultBits = bits; }

    void realize(SlotMaster* master) override;
    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;
    IView* createView(void* record, bool readOnlyWindow) override;
    IView* createView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) override;
    bool canBeTyped() override { return true; }

    unsigned columns = 2; // of check boxes in a frame; 0: all in one row
    bool compact = false; // that row has a label
    unsigned defaultBits = 0;
    bool loginDefault = false; // a new record has the user's own rights in place of `defaultBits`

protected:
    NumberPair initial() override;

private:
    IView* createEditor(void* record, IEnum* names);
};

SEnum& senum(const char* name = nullptr);
SSet& sset(const char* name = nullptr);
