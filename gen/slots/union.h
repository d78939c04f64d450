#pragma once

#include "api/message/identifiers.h"
#include "api/message/member.h"
#include "gen/type/slot.h"

// One value that may take the form of any of several slots. A typed text goes to the first that takes it.
//
//     sunion("Address") | keepsChoice | with({sipAddress().id(5_be32), sip6Address().id(19_addr6)})
//
// A plain union shows the first alternative that is set, and sends all. One with a selector knows which is in
// use, and sends only that: the router tells it in the selector's field, or else by the fields that it sends.
// Its alternatives are no slots of the type, and nobody finds them by name.
class SUnion : public ATextSlot {
public:
    static constexpr unsigned noChoice = 0xFFFFFFFF;

    SUnion();
    ~SUnion() override;
    SUnion& id(nv::u32_id selector);
    SUnion& id(nv::bool_id selector);
    SUnion& add(ATextSlot& alternative); // for the selector's values 0, 1, 2, ...
    SUnion& add(unsigned choiceValue, ATextSlot& alternative);
    void setDefault(unsigned choiceValue) { defaultChoice = choiceValue; }

    void realize(SlotMaster* master) override;
    bool packChildren() override { return !hasSelector; }
    member getMbr() override;
    void ctor(void* record) override;
    void copy(void* toRecord, const void* fromRecord) override;
    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;
    using ATextSlot::createView;
    IView* createView(void* record, bool readOnlyWindow) override;
    void addView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) override;
    int getFieldWidth() override;

    vector<ATextSlot*> alternatives;
    vector<unsigned> choiceValues; // one for each
    bool hasSelector = false;
    unsigned defaultChoice = noChoice;
    bool ipAddressEdit = false; // its editor also takes a host name
    Reference<IField> selectorBinder;

private:
    SUnion& selectBy(IField* selectorField);
    Reference<IEnum> joinedValues() const;
};

SUnion& sunion(const char* name = nullptr);
