// The fields of MenuTest.
#include "tests/menus/menutest.h"
#include "wtk/edit/icombobox.h"
#include "wtk/edit/itextedit.h"
#include "wtk/edit/staticbox.h"
#include "wtk/widget/checkbox.h"
#include "wtk/widget/compactbuttons.h"
#include "wtk/widget/header.h"

using Text = std::string;
using Widgets = std::vector<IWindow*>;

static bool isEditor(IWindow* window) { return castTo<ITextEdit>(window) || castTo<IComboBox>(window); }

static Text tooltipAt(IWindow* window, const Point& offset) {
    const Reference<IWindow> tooltip = window->getTooltipWindow(window->getBounds().corner() + offset);
    return tooltip ? tooltip->getText().c_str() : "";
}

static bool isNotBox(IWindow* window) { return castTo<CheckBox>(window) && tooltipAt(window, {}) == "Not"; }

static Widgets only(bool (*test)(IWindow*), Widgets widgets) {
    std::erase_if(widgets, [=](IWindow* widget) { return !test(widget); });
    return widgets;
}

// Finding

IWindow* MenuTest::findLabel(const Text& name) {
    const std::size_t mark = name.rfind('#');
    const bool isCounted = mark != Text::npos && mark > 0 && std::isdigit(name[mark + 1]);
    const Text plain = isCounted ? name.substr(0, mark) : name;
    int wanted = isCounted ? std::stoi(name.substr(mark + 1)) : 1;
    for (IWindow* window : shownBelow(front())) {
        if (isEditor(window)) continue;
        const Text text = labelOf(window);
        const bool isIt = text == plain + ":" || (text == plain && castTo<CheckBox>(window));
        if (isIt && --wanted == 0) return window;
    }
    return nullptr;
}

static void collectWidgets(IWindow* window, Widgets& found) {
    if (!window->isShown()) return;
    if (isEditor(window) || castTo<CheckBox>(window) || dynamic_cast<StaticBox*>(window) ||
        dynamic_cast<CompactButtons*>(window))
        return found.push_back(window);
    for (IWindow* child = window->getChild(nullptr); child; child = window->getChild(child))
        collectWidgets(child, found);
}

// What stands to the right of the label, down to the next thing in the labels' column.
Widgets MenuTest::widgetsOf(const Text& name) {
    IWindow* label = findLabel(name);
    if (!label) {
        ADD_FAILURE() << title() << " shows no field " << name;
        return {};
    }
    Widgets found;
    if (castTo<CheckBox>(label)) found.push_back(label);
    if (!labelOf(label).ends_with(':')) return found;

    Widgets below;
    IWindow* pane = label->getParent();
    const Rect own = label->getBounds();
    for (IWindow* other = pane->getChild(nullptr); other; other = pane->getChild(other))
        if (other != label && other->isShown() && other->getBounds().bottom > own.top + 2)
            below.push_back(other);
    int end = INT_MAX;
    for (IWindow* other : below)
        if (const Rect place = other->getBounds(); place.left < own.right && place.top > own.top)
            end = std::min<int>(end, place.top);
    std::ranges::stable_sort(below, {}, [](IWindow* other) { return other->getBounds().top; });
    for (IWindow* other : below)
        if (const Rect place = other->getBounds(); place.left >= own.right && place.top + 10 < end)
            collectWidgets(other, found);
    return found;
}

// Looking

Text MenuTest::shownOf(const Text& names) {
    Texts shown = split(names);
    std::erase_if(shown, [this](const Text& name) { return !hasField(name); });
    return join(shown);
}

bool MenuTest::isEditable(const Text& name) {
    return std::ranges::any_of(widgetsOf(name), [](IWindow* widget) {
        if (!widget->isEnabled() || dynamic_cast<StaticBox*>(widget)) return false;
        if (auto* edit = castTo<ITextEdit>(widget)) return edit->isEditable();
        auto* checkBox = castTo<CheckBox>(widget);
        return !checkBox || checkBox->isEditable();
    });
}

Text MenuTest::textOf(const Text& name) {
    if (!hasField(name)) return "(no such field)";
    const Widgets widgets = widgetsOf(name);
    if (widgets.size() == 1 && widgets[0] == findLabel(name))
        return castTo<CheckBox>(widgets[0])->isChecked() ? "yes" : "no";
    Texts texts;
    Text negation;
    for (IWindow* widget : widgets) {
        auto* checkBox = castTo<CheckBox>(widget);
        if (checkBox && (!checkBox->isChecked() || checkBox == findLabel(name))) continue;
        if (isNotBox(widget)) negation = "!";
        if (const Text text = widget->getText().c_str(); !text.empty())
            texts.push_back(std::exchange(negation, {}) + text);
    }
    return join(texts) + negation;
}

// Goes down the open list with the keys, until it is at that value or at its end. Answers what it has seen.
static std::vector<Text> walkList(IComboBox* combo, const Text* wanted) {
    combo->requestFocus();
    testdesk::stroke(VK_DOWN);
    const auto step = [combo](int key) {
        combo->onKeyDown(key, 0); // in a field for text, Home would move the caret
        return Text(combo->getText().c_str());
    };
    std::vector<Text> seen{step(VK_HOME)};
    for (unsigned before = noID, value; !(wanted && seen.back() == *wanted); before = value) {
        combo->getValue(&before);
        const Text next = step(VK_DOWN);
        if (!combo->getValue(&value) || (value == before && next == seen.back())) break;
        seen.push_back(next);
    }
    if (combo->isDroppedDown()) testdesk::stroke(VK_RETURN);
    return seen;
}

Text MenuTest::textsOf(const Text& names) {
    Texts texts;
    for (const Text& name : split(names)) texts.push_back(textOf(name));
    return join(texts);
}

Text MenuTest::choices(const Text& name, int editor) {
    auto* combo = castTo<IComboBox>(provideEditor(name, editor));
    if (!combo) return "(no list)";
    const string text = combo->getText();
    unsigned value;
    const bool isNamed = combo->getValue(&value);
    const Texts all = walkList(combo, nullptr);
    isNamed ? combo->setValue(value) : combo->setText(text);
    talk();
    return join(all);
}

// Doing

// The last of the field's small buttons that has one of these tooltips, or the first.
static bool findSmallButton(const Widgets& widgets, std::initializer_list<Text> tooltips, bool last,
                            Point& place) {
    bool found = false;
    for (IWindow* widget : widgets)
        for (const Point offset : {Point(8, 5), Point(8, 15)}) {
            if (!dynamic_cast<CompactButtons*>(widget) || (found && !last)) continue;
            if (!std::ranges::count(tooltips, tooltipAt(widget, offset))) continue;
            place = placeIn(widget, offset);
            found = true;
        }
    return found;
}

IWindow* MenuTest::provideEditor(const Text& name, int editor) {
    Point place;
    if (int(only(isEditor, widgetsOf(name)).size()) <= editor &&
        (findSmallButton(widgetsOf(name), {"Provide new value"}, false, place) ||
         findSmallButton(widgetsOf(name), {"Add new value"}, true, place))) {
        clickAt(place);
        testdesk::moveMouse(0, 0); // small buttons hold the mouse that rests on them
    }
    const Widgets editors = only(isEditor, widgetsOf(name));
    return editor < int(editors.size()) ? editors[editor] : nullptr;
}

void MenuTest::enter(const Text& name, const Text& text, int editor) {
    IWindow* widget = provideEditor(name, editor);
    ASSERT_TRUE(widget && widget->isEnabled()) << "nothing can be typed into " << name;
    auto* combo = castTo<IComboBox>(widget);
    ASSERT_TRUE(!combo || combo->getTextEdit()) << name << " is a choice";
    click(widget);
    (combo ? combo->getTextEdit() : castTo<ITextEdit>(widget))->setSelection(0, noID);
    if (!text.empty())
        testdesk::type(text);
    else if (!widget->getText().empty())
        testdesk::stroke(VK_BACK);
    talk();
}

void MenuTest::pick(IWindow* comboBox, const Text& value) {
    const Texts seen = walkList(castTo<IComboBox>(comboBox), &value);
    EXPECT_EQ(seen.back(), value) << "is not among " << join(seen);
    talk();
}

void MenuTest::choose(const Text& name, const Text& value, int editor) {
    SCOPED_TRACE(name);
    IWindow* widget = provideEditor(name, editor);
    for (IWindow* other : widgetsOf(name))
        if (castTo<CheckBox>(other) && value == other->getText().c_str()) return click(other);
    ASSERT_TRUE(castTo<IComboBox>(widget) && widget->isEnabled()) << "it offers no " << value;
    pick(widget, value);
}

void MenuTest::negate(const Text& name, int editor) {
    if (only(isNotBox, widgetsOf(name)).empty()) provideEditor(name, 0);
    const Widgets boxes = only(isNotBox, widgetsOf(name));
    ASSERT_LT(editor, int(boxes.size())) << name << " can't be negated";
    click(boxes[editor]);
}

void MenuTest::unset(const Text& name) {
    Point place;
    ASSERT_TRUE(findSmallButton(widgetsOf(name), {"Set to default", "Remove value"}, false, place)) << name;
    clickAt(place);
    testdesk::moveMouse(0, 0);
}

void MenuTest::toggleSection(const Text& wanted) {
    for (Header* header : shownBelow<Header>(front()))
        if (wanted == header->getText().c_str()) return clickAt(placeIn(header, {30, 6}));
    ADD_FAILURE() << title() << " shows no section " << wanted;
}
