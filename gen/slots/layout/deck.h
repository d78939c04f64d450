#pragma once

#include <concepts>

#include "gen/type/slot.h"

class DeckView;

// One page of a deck, and when it shows. In the deck's rows, each spane is followed by the rows of its page:
//
//     sdeck() | selectedBy("Action") | with({
//         spane(jump),           sstring("Jump Target").id(21_string),
//         spane(srcNat, netmap), snetwork("To Addresses").id(1_be32, 2_be32),
//                                snumberRange("To Ports").id(3_u32, 4_u32),
//     })
class DeckPaneDecl : public Slot {
public:
    static constexpr unsigned mostValues = 5;

    // Exactly one of these three says when the page shows.
    vector<unsigned> values;             // the values of the deck's selector for which it shows
    bool (*predicate)(void*) = nullptr;  // gets the selector's value in a form, and the row in a table
    const char* conditionName = nullptr; // a condition of the type; only in a deck without a selector

    SlotCondition* paneCondition = nullptr; // the condition that conditionName names, once realized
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
// while one of its pages applies. In a table, a page's columns are empty in the rows to which the page
// doesn't apply.
class SDeck : public Slot {
public:
    template<class... When> SDeck& pane(When... when) { return add(spane(when...)); }
    SDeck& add(Slot& slot); // a page, or a row of the newest page

    void realize(SlotMaster* master) override;
    void addView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;
    void addColumn(ITablePane* pane) override;
    Slot* lookupSlot(const char* slotName) override;

    // The slot whose number picks the page; it is declared before the deck.
    const char* selectorName = nullptr;
    // The page is picked by the object as the router sent it, not by what the user edits.
    bool byCondition = false;

private:
    DeckView* createDeck(IObjectPane* pane, void* record, Views& views);

    Slot* selector = nullptr;
    vector<DeckPaneDecl*> panes;
};

SDeck& sdeck(const char* name = nullptr);
