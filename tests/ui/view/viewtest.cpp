/*
 * Gives the form tests a list of names that can change while it is shown, and a form that is
 * worked like a user would. Form::add() puts a view into the group and its widgets into the pane,
 * then loads it. Later calls find widgets by walking the window tree, so their indexes follow its
 * order, and colours are read from the painted screen.
 */
#include "tests/ui/view/viewtest.h"

#include "wtk/widget/compactbuttons.h"
#include "wtk/widget/label.h"

namespace viewtest {

void Names::values(vector<unsigned>& out) {
    for (const auto& entry : entries) out.push_back(entry.first);
}

// The first entry with this number wins. A caller that only wants to know whether it exists passes
// null, and out stays untouched when nothing is found.
bool Names::name(unsigned value, string* out) {
    const auto found = std::ranges::find(entries, value, &Entries::value_type::first);
    if (found != entries.end() && out) *out = found->second;
    return found != entries.end();
}

void Names::add(unsigned value, const char* name, bool more) {
    entries.push_back({value, name});
    tell(IEnumEvent::Added, value, more);
}

void Names::remove(unsigned value) {
    std::erase_if(entries, [=](const auto& entry) { return entry.first == value; });
    tell(IEnumEvent::Removed, value);
}

void Names::tell(IEnumEvent::EventType type, unsigned value, bool more) {
    listeners.tell(createEnumEvent(type, value, more));
    // With more set, time stands still, so several changes can be told in a row before the last
    // one lets the clock run.
    if (!more) advance(20);
}

unsigned ip(const char* text) {
    unsigned address = 0;
    EXPECT_TRUE(string2ip(text, &address));
    return address;
}

IViewFactory* elements(std::function<IView*(void*)> create) {
    struct Factory : IViewFactory {
        IView* createView(void* element) override { return create(element); }
        std::function<IView*(void*)> create;
    };
    auto* factory = new Factory;
    factory->create = create;
    return factory;
}

IView* numberList(vector<unsigned>* list, unsigned min, unsigned max, bool shared) {
    return multiView("Ports", list, arrayAccessor(),
                     elements([](void* element) { return textView({}, element, numbers(), 0, 1); }), min, max,
                     shared);
}

void FormFrame::layout() {
    if (IWindow* child = getChild(nullptr)) child->setBounds(nullptr, getClientAreaBounds(), 0);
}

Point FormFrame::computeSize(int width, int height) { return getChild(nullptr)->computeSize(width, height); }

IView* placeView(FieldPane* pane, IView* view) {
    IWindow* const label = view->getLabel();
    // A view that returns no field gets a wide row with its label alone.
    if (IWindow* field = view->createWidgets(label))
        pane->addRowAfter(label, field, nullptr, nullptr);
    else
        pane->addWideRowAfter(label, nullptr);
    return view;
}

void findBelow(IWindow* root, const std::function<void(IWindow*)>& visit) {
    // A parent is visited before its children, and a hidden window is skipped with all below it.
    // visit must leave the child in place, since the next one is found from it.
    for (IWindow* child = root->getChild(nullptr); child; child = root->getChild(child)) {
        if (!child->isShown()) continue;
        visit(child);
        findBelow(child, visit);
    }
}

static void clickAt(IWindow* window, const Point& offset) {
    const Point place = window->toScreen(window->getClientAreaBounds().corner() + offset);
    advance(600); // no double click
    click(place.x, place.y);
}

void clickOn(IWindow* window) { clickAt(window, {6, 6}); }

void replaceText(IWindow* edit, const std::string& text) {
    clickOn(edit);
    stroke(VK_HOME);
    stroke(VK_END, true);
    // Typing replaces the selected line, but typing nothing would leave it there, so an empty text
    // needs Delete.
    text.empty() ? stroke(VK_DELETE) : type(text);
}

Form::Form() { frame->add(pane); }

IView* Form::add(IView* view) {
    group->add(nullptr, view);
    placeView(pane, view)->load();
    frame->relayout();
    settle();
    return view;
}

void Form::close() {
    // Runs again from the destructor after a test has closed the form itself, so both steps must
    // bear repeating.
    frame->destroy();
    group = nullptr;
}

std::string Form::apply() {
    string title, text;
    if (!group->validate(title, text)) return (title + "|" + text).c_str();
    group->store();
    return {};
}

std::string Form::texts() {
    std::string joined;
    for (ITextEdit* one : all<ITextEdit>()) joined += (one->getText() + ',').c_str();
    return joined;
}

std::string Form::ticks() {
    std::string joined;
    for (CheckBox* one : all<CheckBox>()) joined += one->isChecked() ? 'x' : '-';
    return joined;
}

void Form::pick(unsigned row, unsigned index) {
    const Rect place = combo(index)->getBounds();
    clickAt(combo(index), {place.width() - 8, 8});
    // The list opens below the box in rows 13 high: row 2 is clicked 6 + 26 = 32 under the lower
    // edge.
    clickAt(combo(index), {20, place.height() + 6 + int(row) * 13});
}

void Form::pressButton(unsigned index, bool lower) {
    clickAt(all<CompactButtons>().at(index), {8, lower ? 15 : 5});
    moveMouse(0, 0);
}

std::string Form::color(IWindow* window) {
    settle();
    const Rect area = (window ? window : all<Label>().at(0))->getBounds();
    // Skips the tick box, so that only the text beside it is judged.
    const int left = area.left + (dynamic_cast<CheckBox*>(window) ? 18 : 0);
    const Picture picture = screen();
    // White gives 0 and a pixel without green 510, so red, blue and black ink all stand out from a
    // light ground.
    const auto darkness = [](std::uint32_t pixel) { return 510 - int(pixel >> 8 & 255) * 2; }; // by its green
    std::uint32_t ink = picture.at(left, area.top);
    for (int y = area.top; y < std::min(area.bottom, area.top + 13); ++y)
        for (int x = left; x < area.right; ++x)
            if (darkness(picture.at(x, y)) > darkness(ink)) ink = picture.at(x, y);
    // Pure blue differs by 255 and is named at once. Equal parts are told apart by brightness: 0
    // is black, 128 grey.
    const int red = ink >> 16, blue = ink & 255;
    if (std::abs(red - blue) > 100) return red > blue ? "red" : "blue";
    return red < 100 ? "black" : "grey";
}

} // namespace viewtest
