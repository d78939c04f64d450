/*
 * Builds a group of rows under a header that the user can open and close, where being closed means
 * that the record holds none of the section's values. Loading opens or closes the section to match
 * the record, and storing writes the state back, clearing the values of a closed section. The
 * views belong to the same view group as the section, which only switches them on and off. The
 * number of the user's last toggle, compared with the edit numbers of the views, decides whether a
 * load may change the state.
 */
#include "ui/objwin/collapsiblesection.h"

#include <limits>

#include "base/iconvertor.h"
#include "ui/objwin/conditions.h"
#include "ui/objwin/rows.h"
#include "ui/view/focuskeeper.h"
#include "ui/view/iviewgroup.h"
#include "ui/view/views.h"
#include "wtk/panes/fieldpane.h"
#include "wtk/widget/header.h"
#include "wtk/window/navigation.h"

namespace {

constexpr int closedPicture = 2137, openPicture = 2138;

// Null for a view that has no such flag, so callers must check the pointer before the value.
bool* getProvidedFlag(IView* view) { return static_cast<bool*>(view->cast(IView::providedCastId)); }

class FieldSection : public CollapsibleSection, public ViewSwitch {
public:
    FieldSection(FieldPane* page, IViewGroup* group, Conditions* conditions, const string& title,
                 bool* expanded);
    ~FieldSection() override {
        if (header) header->removeListener(headerListener);
    }

    void addView(IView* view, const string& unit) override;
    void addOptionalView(bool* provided, IView* inner, const string& unit) override {
        addView(optionalView(provided, "", inner, ""), unit);
    }
    void addConditionalView(IView* view, ViewCondition* condition, const string& unit) override {
        addView(view, unit);
        condition->addView(view);
    }
    void addOptionalConditionalView(bool* provided, IView* inner, ViewCondition* condition,
                                    const string& unit) override {
        addConditionalView(optionalView(provided, "", inner, ""), condition, unit);
    }
    void addTrigger(IConvertor* convertor, void* value) override { triggers.push_back({convertor, value}); }
    void addSeparator() override { addSeparatorRow(body); }
    void setEnabled(bool enabled) override {
        if (header) header->setEnabled(enabled);
    }

    IWindow* getLabel() override { return nullptr; }
    IWindow* createWidgets(IWindow*) override { return nullptr; }
    // No toggle is newer than the highest number, so a load always replaces what the user did.
    void load() override { loadOverEdits(std::numeric_limits<EditNumber>::max()); }
    // Any toggle by the user counts as newer than noEdit, so an update leaves it alone.
    void update() override { loadOverEdits(noEdit); }
    EditNumber getLastEdit() override { return userToggled; }
    void loadOverEdits(EditNumber last) override;
    void store() override {
        storeTentatively();
        userToggled = noEdit;
    }
    void storeTentatively() override;
    bool isModified() override { return userToggled != noEdit; }
    void enable() override {}
    void disable() override {}
    bool isActive() override { return true; }
    void show() override { shown.show(getWindow()); }
    void hide() override { shown.hide(getWindow()); }
    bool isValid() override { return true; }
    void reportError(string&, string&) override {}

    const ViewList& getSwitchedViews() override { return views; }
    bool isOn() override { return open; }
    // Without a header the section can't be closed, so it was on whatever the record says.
    bool wasOn(const WasActive&) override { return !header || isOpenInRecord(); }
    bool isClosedByUser() override { return !open && userToggled != noEdit; }

private:
    struct Trigger {
        Reference<IConvertor> convertor;
        void* value;
    };

    // The header contains the body, so showing or hiding the header covers both.
    IWindow* getWindow() const { return header ? static_cast<IWindow*>(header) : body; }
    bool isOpenInRecord() const;
    bool mustBeOpen() const;
    void toggle();
    void onHeaderClick(IEvent*);

    IViewGroup* const group; // keeps the section
    const Reference<Conditions> conditions;
    bool* const expanded;
    const Reference<FieldPane> body = createPage(0);
    Reference<Header> header; // none without a title
    const Reference<EventListener> headerListener = bindMember(this, &FieldSection::onHeaderClick);

    vector<Reference<IView>> views;
    vector<Trigger> triggers;
    ShowCount shown;
    // Stays true in a section without a title, which has no header to toggle it.
    bool open = true;
    EditNumber userToggled = noEdit;
};

FieldSection::FieldSection(FieldPane* page, IViewGroup* group, Conditions* conditions, const string& title,
                           bool* expanded)
    : group(group), conditions(conditions), expanded(expanded) {
    if (!title.empty()) {
        // A titled section starts closed, and a later load opens it if the record calls for that.
        // State, icon and visibility must agree from the start, because toggle() only flips them.
        open = false;
        body->setMargins({0, 2, 0, 0});
        body->setVisible(false);
        header = createHeader(title);
        header->setIcon(getBitmapIcon(closedPicture));
        header->setListener(headerListener);
        header->add(body);
    }
    page->addWideRowAfter(getWindow(), nullptr);
}

void FieldSection::addView(IView* view, const string& unit) {
    group->add(nullptr, view);
    views.push_back(view);
    addRow(body, view, unit);
    // A view that joins a closed section must be disabled like the others, or it would store its
    // value although the section is off.
    if (!open) view->disable();
}

bool FieldSection::isOpenInRecord() const {
    // With a flag of its own, the section ignores what its views and triggers hold.
    if (expanded) return *expanded;
    const auto holdsSomething = [](IView* view) {
        const bool* provided = getProvidedFlag(view);
        return provided && *provided;
    };
    const auto isSet = [](const Trigger& trigger) { return trigger.convertor->isSet(trigger.value); };
    return std::any_of(views.begin(), views.end(), holdsSomething) ||
           std::any_of(triggers.begin(), triggers.end(), isSet);
}

bool FieldSection::mustBeOpen() const {
    const auto isChanged = [](IView* view) { return view->isModified(); };
    // Changed views count only without an expanded flag, for then the values themselves tell
    // whether the section is open.
    return isOpenInRecord() || (!expanded && std::any_of(views.begin(), views.end(), isChanged));
}

// A section that holds a newer edit stays open: closing it would drop that edit at the next save.
void FieldSection::loadOverEdits(EditNumber last) {
    // A toggle newer than `last` wins over the record and is kept as an unsaved edit.
    if (userToggled > last) return;
    // With a toggle numbered 5, a view edited at 7 and `last` at 6, the toggle gives way but the
    // open section stays open, as 7 is above 6.
    const bool holdsEdit = open && getLastEditOf(views) > last;
    const FocusKeeper keeper(body);
    if (header && !holdsEdit && mustBeOpen() != open) toggle();
    userToggled = noEdit;
}

// The section's views are stored after this call. In a closed section they are disabled, so they don't write
// their edits over the values that are cleared here.
void FieldSection::storeTentatively() {
    if (expanded) *expanded = open;
    // An open section leaves its values to its views. When the conditions spare told values, a
    // closed one clears them only if the user closed it, so that values which merely arrived in
    // the record survive.
    if (open || (conditions->isSparingToldValues() && !isClosedByUser())) return;
    // Views without a flag are passed over, and their values stay in the record.
    for (IView* view : views)
        if (bool* provided = getProvidedFlag(view)) *provided = false;
    for (const Trigger& trigger : triggers) trigger.convertor->setNoValue(trigger.value);
}

// Needs a header, so callers must rule out a section without a title.
void FieldSection::toggle() {
    open = !open;
    header->setIcon(getBitmapIcon(open ? openPicture : closedPicture));
    body->setVisible(open);
    for (IView* view : views) open ? view->enable() : view->disable();
    // Must follow the change of `open` and of the views, since the conditions can ask the section
    // whether it is on.
    conditions->retest();
    if (header->isRealized()) header->relayout();
}

void FieldSection::onHeaderClick(IEvent*) {
    const Reference<FieldSection> kept = this;
    // Set before the toggle, so that isClosedByUser() already answers correctly when toggle() has
    // the conditions tested again.
    userToggled = countEdit();
    toggle();
    // Opening leads the user to the first field. Closing can hide the field that had the focus; if
    // no window has it then, it moves on to what follows the header.
    if (open)
        focusFirstChild(body);
    else if (!IWindow::getFocusWindow())
        focusNextChild(header->getTopParent() ? header->getTopParent() : header->getParent(), header);
}

} // namespace

CollapsibleSection* addCollapsibleSection(FieldPane* page, IViewGroup* group, Conditions* conditions,
                                          const string& title, bool* expandedOrNull) {
    check(page);
    auto* section = new FieldSection(page, group, conditions, title, expandedOrNull);
    // The section joins the group before any of its views can be added, which puts its storing
    // ahead of theirs. The group also keeps it alive, so the caller gets a borrowed pointer.
    group->add(nullptr, section);
    conditions->addSection(section);
    return section;
}
