/*
 * Edits a set of members, stored as bits in a pair of numbers, with one check box per offered
 * member. load copies bits into the boxes, and write merges the boxes back into both numbers
 * without touching bits that have no box. A click marks the view as edited and tells the value
 * listeners; the record changes only in write. The two layouts differ in how they meet a list of
 * members that is not complete yet: one adds boxes as members arrive, the other waits and fills
 * its row once.
 */
#include "base/numberpair.h"
#include "ui/view/fieldview.h"
#include "ui/view/viewlabel.h"
#include "ui/view/views.h"
#include "values/convertors/enums.h"
#include "wtk/edit/choices.h"
#include "wtk/panes/flowpane.h"
#include "wtk/panes/framedpane.h"
#include "wtk/panes/gridpane.h"
#include "wtk/widget/checkbox.h"
#include "wtk/window/events.h"

namespace {

// The remainder is taken before the shift: member 5 gives 32, and so does member 37. Members that
// are 32 apart share a bit.
unsigned bitOf(unsigned member) { return 1u << member % 32; }

// A check box for each member that a set may have. Bits without a box stay as they are.
class BoxesView : public FieldView {
public:
    BoxesView(const string& name, NumberPair* value, IEnum* names)
        : FieldView(name), names(names), value(value) {}

    void load() override {
        for (const Box& box : boxes) showBit(box);
        markClean();
        tellValueListeners();
    }
    void write(bool tentative) override {
        // An inactive view writes nothing and returns its boxes to the bits of the record.
        if (!isActive()) return load();
        // A ticked box sets its bit in first and clears it in second; an unticked one does the
        // reverse. With {5, 2}, boxes for members 0 and 1 and only 1 ticked, ticked is 2 and clear
        // is 1, which gives {6, 1}. Bit 2 has no box and stays set in first.
        const unsigned ticked = collect(true), clear = collect(false);
        *value = {(value->first | ticked) & ~clear, (value->second | clear) & ~ticked};
        if (!tentative) markClean();
    }
    bool isActive() override { return isEnabled(); }
    // The result lies in current, which getRecordValue uses too, so the next call of either
    // overwrites it.
    void* getValue() override {
        current = collect(true);
        return &current;
    }
    void* getRecordValue() override {
        // Ticked and unticked boxes together give the bits that have a box. Others are masked out,
        // so that the result can be compared with getValue.
        current = value->first & (collect(true) | collect(false));
        return &current;
    }

protected:
    struct Box {
        unsigned member;
        Reference<CheckBox> window;
    };

    virtual void markClean() { setState(Clean); }
    virtual void onClick(WidgetEvent*) {
        setEdited();
        tellValueListeners();
    }

    // One that comes late must show its bit too, or the next store would clear it.
    void addBox(unsigned member) {
        const Box box{member, createCheckBox(enumValueName(names, member))};
        showBit(box);
        box.window->setTooltip(names->tooltip(member));
        box.window->setEnabled(isEnabled());
        box.window->addListener(on(&BoxesView::onClick));
        boxes.push_back(box);
        widget->add(box.window);
    }
    void showNewBoxes() {
        if (widget->isRealized()) widget->relayout();
        tellValueListeners();
    }
    IEventSource* getSource() { return names ? names->getEventSource() : nullptr; }

    const Reference<IEnum> names;
    vector<Box> boxes;

private:
    void showBit(const Box& box) {
        const Muted muted(this);
        box.window->setChecked(value->first & bitOf(box.member));
    }
    unsigned collect(bool checked) const {
        unsigned bits = 0;
        for (const Box& box : boxes)
            if (box.window->isChecked() == checked) bits |= bitOf(box.member);
        return bits;
    }
    void enabledChanged(bool enabled) override {
        for (const Box& box : boxes) box.window->setEnabled(enabled);
    }

    NumberPair* const value;
    unsigned current = 0;
};

// In columns, under a title. It grows with its list.
class SetView : public BoxesView {
public:
    SetView(const string& name, NumberPair* value, IEnum* names, unsigned columns)
        : BoxesView(name, value, names), columns(std::max(1u, columns)) {}

    IWindow* getLabel() override { return createFramedPane(name); }
    IWindow* createWidgets(IWindow* label) override {
        auto* frame = castTo<IFramedPane>(label);
        // The boxes need the frame that getLabel makes. With any other label there is no widget,
        // and no box is added.
        if (!frame) return nullptr;
        joinLabel(label);
        GridPane* const grid = createGridPane(6, 6);
        // Set before the first addBox, which adds its window to widget.
        widget = grid;
        grid->setColumns(int(columns));
        frame->setCenter(grid);
        follow(getSource(), on(&SetView::onListChanged));
        for (unsigned member : getChoices(names, false)) addBox(member);
        return nullptr;
    }

private:
    void onListChanged(IEnumEvent* event) {
        const auto isThere = [&](const Box& box) { return box.member == event->getValue(); };
        // The list is followed before its present members are read, so one may be reported that
        // already has a box. A second box for the same bit could contradict the first in collect.
        if (event->getType() != IEnumEvent::Added || std::any_of(boxes.begin(), boxes.end(), isThere)) return;
        addBox(event->getValue());
        showNewBoxes();
    }

    const unsigned columns;
};

// In one row, which is filled as soon as the list has come. Without a label the row takes the label's place,
// so the boxes themselves show what was changed.
class SmallSetView : public BoxesView {
public:
    SmallSetView(const string& name, NumberPair* value, IEnum* names, bool labelled)
        : BoxesView(name, value, names), labelled(labelled) {}

    // Without a label the row is made here, and createWidgets then finds widget set and returns
    // null instead of making a second row.
    IWindow* getLabel() override { return labelled ? BoxesView::getLabel() : createRow(); }
    IWindow* createWidgets(IWindow* label) override {
        if (castTo<IViewLabel>(label)) joinLabel(label);
        return widget ? nullptr : createRow();
    }
    bool isModified() override { return isTouched(); }

private:
    IWindow* createRow() {
        widget = labelled ? static_cast<IWindow*>(createFlowPane(6, false)) : createGridPane(6, 0);
        // A list that is already there needs no listener, so the row follows the source only while
        // it is empty.
        if (!fill()) follow(getSource(), on(&SmallSetView::onListChanged));
        return widget;
    }
    bool fill() {
        const vector<unsigned> members = getChoices(names, false);
        if (members.empty()) return false;
        // As many columns as members keeps all boxes in one row.
        if (auto* grid = castTo<GridPane>(widget)) grid->setColumns(int(members.size()));
        for (unsigned member : members) addBox(member);
        return true;
    }
    void onListChanged(IEvent* event) {
        if (!isLastOfChange(event) || !fill()) return;
        // Stops following once the row is filled; another fill would add every box again.
        follow(nullptr, nullptr);
        showNewBoxes();
    }

    void markClean() override {
        // Asked before the base class sets the state to Clean, while the touch still shows.
        if (isTouched())
            for (const Box& box : boxes) box.window->setForeground(getLabelColor(Clean));
        BoxesView::markClean();
    }
    void onClick(WidgetEvent* event) override {
        // The colour marks the click, not a difference from the record: a box ticked and unticked
        // again stays marked until the next load or final write.
        castTo<CheckBox>(event->getSource())->setForeground(getLabelColor(Changed));
        BoxesView::onClick(event);
    }

    const bool labelled;
};

} // namespace

IView* setView(const string& name, NumberPair* value, IEnum* names, unsigned columns) {
    return new SetView(name, value, names, columns);
}

IView* smallSetView(const string& name, NumberPair* value, IEnum* names, bool labelled) {
    return new SmallSetView(name, value, names, labelled);
}
