#pragma once

#include <concepts>

#include "gen/type/slot.h"

class DeckView;

// One page of a deck, and when it shows. Among a deck's rows it stands before those of the page:
//
//     sdeck() | selectedBy("Action") | with({
//         spane(jump),           sstring("Jump Target").id(21_string),
//         spane(srcNat, netmap), snetwork("To Addresses").id(1_be32, 2_be32),
//                                snumberRange("To Ports").id(3_u32, 4_u32),
//     })
class DeckPaneDecl : public Slot {
public:
    static constexpr unsigned mostValues = 5;

    // One of the three
    vector<unsigned> values;             // of the selector
    bool (*predicate)(void*) = nullptr;  // is asked about the selector's value, and in a table about the row
    const char* conditionName = nullptr; // in a deck without a selector

    SlotCondition* paneCondition = nullptr;
    vector<Slot*> slots;
};

DeckPaneDecl& spane(std::initializer_list<unsigned> values);
DeckPaneDecl& spane(bool (*predicate)(void*));
DeckPaneDecl& spane(const char* conditionName);
template<std::convertible_to<unsigned>... Values> DeckPaneDecl& spane(Values... values) {
    static_assert(sizeof...(values) >= 1 && sizeof...(values) <= DeckPaneDecl::mostValues);
    return spane({unsigned(values)...});
}

// Pages of rows, of which a form shows the first that applies. A deck with a name is a tab, which is there
// while one of its pages applies. In a table, the columns of a page are empty in the rows of the others.
class SDeck : public Slot {
public:
    template<class... When> SDeck& pane(When... when) { return add(spane(when...)); }
    SDeck& add(Slot& slot); // a page, or a row of the newest page

    void realize(SlotMaster* master) override;
    void addView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;
    void addColumn(ITablePane* pane) override;
    Slot* lookupSlot(const char* slotName) override;

    const char* selectorName = nullptr; // of a number that stands before the deck
    bool byCondition = false; // it follows the object as the router tells it, not what the user picks

private:
    DeckView* createDeck(IObjectPane* pane, void* record, Views& views);

    Slot* selector = nullptr;
    vector<DeckPaneDecl*> panes;
};

SDeck& sdeck(const char* name = nullptr);
