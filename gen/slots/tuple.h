#pragma once

#include "gen/slots/list.h"

// Several slots shown as one value, in one row and one column:
//
//     stuple("Bridge ID") | prefix("0x") | separator(".") | with({snumber().id(1_u32),
//     smacAddress().id(2_raw)})
//
// Each keeps its own member and its own field, and is sent unless it is read-only itself. The tuple has no
// member: its value is the whole record.
class STuple : public ATextSlot {
public:
    STuple();
    STuple& add(Slot& child);

    void realize(SlotMaster* master) override;
    bool packChildren() override;
    member getMbr() override;
    IConvertor* createConvertor() override;
    IView* createView(void* record, bool readOnlyWindow) override;
    IView* createView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) override;
    void addColumn(ITablePane* pane) override;
    int getFieldWidth() override;
    bool canBeTyped() override;

    vector<Slot*> children;
    const char* separator = "/";
    const char* prefix = nullptr;
    bool split = false;          // each child has its own column; and its own editor, when there are two
    bool flow = false;           // those editors don't share the row evenly:
    bool flowOrientation = true; // the first takes what is spare, or else the second

private:
    bool hasTwoEditors() const { return split && children.size() == 2 && !readOnly; }
    IView* joinEditors(IView* first, IView* second) const;
};

// Two lists edited as one, of pairs. It has as many as the shorter of them.
class SMultiTuple : public AMulti {
public:
    SMultiTuple();
    ~SMultiTuple() override;
    SMultiTuple& add(AMulti& part);

    void realize(SlotMaster* master) override;
    member getMbr() override { return {}; }

    vector<AMulti*> parts;

protected:
    IAccessor* createAccessor() override;

private:
    STuple pair;
};

STuple& stuple(const char* name = nullptr);
SMultiTuple& smultiTuple(const char* name = nullptr);
