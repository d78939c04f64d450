#pragma once

#include <functional>

#include "gen/slots/compound/list.h"

// Several slots shown as one value, in one row and one column:
//
//     stuple("Bridge ID") | prefix("0x") | separator(".") | with({
//         snumber().id(1_u32), smacAddress().id(2_raw),
//     })
//
// Each child keeps its own member and its own field, and is sent unless the child itself is read-only. The
// tuple has no member: its convertor is given the whole record.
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
    const char* separator = "/";  // between the children's texts
    const char* prefix = nullptr; // in front of the whole text
    bool split = false;           // each child has its own column and, if there are two, its own editor
    bool flow = false;            // one of the two editors takes the spare width; false: they share it evenly
    bool flowOrientation = true;  // with `flow`: true if the first editor grows, false if the second

private:
    bool hasTwoEditors() const { return split && children.size() == 2 && !readOnly; }
    using EditorMaker = std::function<IView*(Slot* child, bool readOnly)>;
    IView* joinEditors(const void* record, bool readOnlyWindow, const EditorMaker& create) const;
    IConvertor* join(const vector<Slot*>& parts) const; // null if no part has a text
};

// Two lists edited as one list of pairs. There are as many pairs as the shorter list has elements.
class SMultiTuple : public AMulti {
public:
    SMultiTuple();
    ~SMultiTuple() override;
    SMultiTuple& add(AMulti& part);

    void realize(SlotMaster* master) override;
    member getMbr() override { return {}; }
    using AMulti::createView;
    IView* createView(void* record, bool readOnlyWindow) override;

    vector<AMulti*> parts;

protected:
    IAccessor* createAccessor() override;

private:
    STuple pair;
};

STuple& stuple(const char* name = nullptr);
SMultiTuple& smultiTuple(const char* name = nullptr);
