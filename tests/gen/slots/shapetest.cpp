/*
 * Puts a list or an item on the test's router and boils down what its windows show to short
 * strings that a test can compare. serveList() or serveItem() has to come first, since they set
 * the section that change(), remove() and stored() work on. The table helpers find a row by
 * probing points for its key, then act on it through the mouse and keyboard of the test desktop.
 */
#include "tests/gen/slots/shapetest.h"

#include "wtk/tabs/tabpane.h"

namespace shapetest {

static void append(std::string& all, const std::string& part, const char* between = " ") {
    all += (all.empty() ? "" : between) + part;
}

ShapeTest::ShapeTest() {
    host->window->setBounds(nullptr, {0, 0, 1024, 768}, 0);
    host->desktop->setBounds(nullptr, {0, 0, 1024, 768}, 0);
}

CMap& ShapeTest::serveList(SlotRows rows, Samples samples, const SectionPlan& plan) {
    // A copy, because the path is replaced whatever the caller gave: the section and the map have
    // to meet at the same one.
    SectionPlan placed = plan;
    placed.path = path;
    section = &router.add(placed, samples);
    return serve(cmap("Rules").path(200, 1) | with({sstring("Name").id(1_string) | width(80)}) | with(rows) |
                 named("Rule", "Name"));
}

CItem& ShapeTest::serveItem(SlotRows rows, const Fields& fields, const SectionPlan& plan) {
    SectionPlan placed = plan;
    placed.path = path;
    placed.kind = Section::item;
    section = &router.add(placed, {fields});
    return serve(citem("Settings").path(200, 1) | with(rows));
}

void ShapeTest::change(unsigned id, const Fields& fields) {
    router.set(*section, id, fields);
    talk();
}

void ShapeTest::remove(unsigned id) {
    router.change(*section, id, {});
    talk();
}

std::string ShapeTest::askedIDs(unsigned command) {
    std::string ids;
    for (const nv::message& request : asked(command))
        append(ids, request.hasU32(STD_ID) ? std::to_string(request.getU32(STD_ID)) : "-");
    return ids;
}

std::string ShapeTest::labels() {
    std::string names;
    for (IWindow* window : shownBelow(front())) {
        std::string label = window->getText().c_str();
        // The colon is what marks a label: "Name:" yields "Name", or "(Name)" if the editor beside
        // it is disabled.
        if (!label.ends_with(':')) continue;
        label.pop_back();
        const IWindow* editor = window->getParent()->getChild(window);
        append(names, editor && !editor->isEnabled() ? "(" + label + ")" : label);
    }
    return names;
}

void ShapeTest::bringToFront(IWindow* frame) {
    frame->requestFocus();
    host->activateWindow(frame);
    talk();
}

void ShapeTest::turnToTab(int index) {
    shownOf<ITabPane>().at(0)->select(index);
    talk();
}

std::string ShapeTest::rows() {
    std::string ids;
    unsigned above = noID;
    // Steps of 5 pixels hit the same row several times, and `above` lets only the first hit count.
    for (int y = 0; y < table()->getBounds().height(); y += 5) {
        const unsigned id = table()->keyAt({30, y}, false);
        if (id != noID && id != above) append(ids, std::to_string(id));
        above = id;
    }
    return ids;
}

Point ShapeTest::placeOfRow(unsigned id) {
    // Goes upwards, so the first hit is the row's lowest pixel and the point 7 pixels higher lies
    // within the row. A missing row fails the test, but the caller still gets a point.
    for (int y = table()->getBounds().height(); y > 0; --y)
        if (table()->keyAt({30, y}, false) == id) return table()->toScreen({60, y - 7});
    ADD_FAILURE() << "no row " << id;
    return {};
}

void ShapeTest::selectRows(std::initializer_list<unsigned> ids) {
    for (const unsigned id : ids) {
        const Point place = placeOfRow(id);
        testdesk::click(place.x, place.y);
        testdesk::advance(600); // the next is no double click
        // Pressed only after the first click, which thus selects its row alone; the later clicks
        // add theirs.
        testdesk::keyDown(VK_CONTROL);
    }
    testdesk::keyUp(VK_CONTROL);
    talk();
}

void ShapeTest::chooseEntry(unsigned rowID, int entry) {
    constexpr int firstEntry = 0x4000;
    const Point place = placeOfRow(rowID);
    // Has to be set before the click that opens the menu. Entry 2, for example, is chosen as
    // 0x4002.
    testdesk::whenMenuOpens([=] { testdesk::chooseMenuItem(firstEntry + entry); });
    testdesk::click(place.x, place.y, MK_RBUTTON);
    wait(600);
}

std::string columnNames(CType& type) {
    std::string names;
    for (const DeclaredColumn& column : columnsOf(type))
        append(names,
               !column.renderer ? "[" + column.name + "]"
               : column.visible ? column.name
                                : "(" + column.name + ")",
               "|");
    return names;
}

bool passes(IObject* record, const std::string& column, const char* is) {
    const Reference<IFilterPredicate> condition =
        columnOf(*record->getCType(), column).filter->createPredicate(IFilter::Is, is);
    // No predicate for the text counts as not passed.
    return condition && condition->test(record);
}

} // namespace shapetest
