#pragma once

#include "api/message/identifiers.h"
#include "api/message/member.h"
#include "gen/type/slot.h"

// One value that may take the form of any of several slots, its alternatives. A typed text goes to the first
// alternative that accepts it.
//
//     sunion("Address") | keepsChoice | with({sipAddress().id(5_be32), sip6Address().id(19_addr6)})
//
// A plain union shows the first alternative that is set, and sends all of them. A union with a selector (`id`
// or keepsChoice) remembers which alternative is in use, and sends only that one. The router names the
// alternative in the selector's field or, without an id, by which fields it sends. The alternatives of such a
// union are no slots of the type, and can't be found by name.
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
    vector<unsigned> choiceValues;     // the selector's value for each alternative
    bool hasSelector = false;          // the union remembers which alternative is in use; see above
    unsigned defaultChoice = noChoice; // the selector's value in a new record
    bool ipAddressEdit = false;        // its editor also takes a host name
    Reference<IField> selectorBinder;  // moves the selector's own field; null without an id

private:
    SUnion& selectBy(IField* selectorField);
    // With a null record, no alternative counts as locked. Those of a union with a selector are always all
    // offered.
    IConvertor* join(const vector<ATextSlot*>& offered, const void* record) const;
};

SUnion& sunion(const char* name = nullptr);
