#pragma once

#include "tests/gen/gentest.h"
#include "ui/table/itable.h"

namespace shapetest {

using namespace sample;
using Samples = std::initializer_list<Fields>;

// The fields at the router
constexpr Text name{1}, text{2};
constexpr Number kind{3}, count{4};
constexpr Flag active{5}, other{6};
constexpr Address address{7};

// Slots that shape windows and tables, in windows on a large desktop. What the user does goes to the window
// in front.
class ShapeTest : public GenTest {
protected:
    ShapeTest();

    // A list at {200, 1} whose objects are called by "Name", the first of its slots; and the same as an item.
    CMap& serveList(SlotRows rows, Samples samples, const SectionPlan& plan = {});
    CItem& serveItem(SlotRows rows, const Fields& fields, const SectionPlan& plan = {});
    void change(unsigned id, const Fields& fields); // as another user does
    void remove(unsigned id);
    Fields stored(unsigned id = itemID) { return section->get(id).fields; }
    std::string askedIDs(unsigned command); // "1 2", with "-" for a request that names no object

    template<class Window> std::vector<Window*> shownOf() { return shownBelow<Window>(front()); }
    std::string title() { return front() ? front()->getText().c_str() : ""; }
    std::string labels(); // of the shown rows, as "Name Kind"; a disabled field in brackets
    void bringToFront(IWindow* frame);
    void turnToTab(int index);

    int answerAllBoxes() { // with OK; how many there were
        int boxes = 0;
        for (; !box().empty() && !HasFailure(); ++boxes) answer("OK");
        return boxes;
    }

    ITable* table() { return shownOf<ITable>().at(0); }
    std::string rows(); // their ids, from the top
    Point placeOfRow(unsigned id);
    void selectRows(std::initializer_list<unsigned> ids);
    void chooseEntry(unsigned rowID, int entry); // of the declared ones in the row's menu

    Section* section = nullptr;
};

std::string columnNames(CType& type); // "Name|(Hidden)|[Filter]"
bool passes(IObject* record, const std::string& column, const char* is);

} // namespace shapetest
