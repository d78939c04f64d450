/*
 * Reduces nested calls and user edits to single changes of a view's state. The enable and show
 * counters call their hooks only on crossing their limits, and setEdited numbers an edit before
 * setState passes the state to the label's row. By these numbers a load that had to wait can spare
 * newer edits. Listeners made by guard reach the view through the shared life object, which the
 * destructor clears.
 */
#include "ui/view/fieldview.h"

#include "base/ienum.h"
#include "ui/view/focuskeeper.h"
#include "wtk/window/events.h"
#include "wtk/window/navigation.h"
#include "wtk/window/timer.h"

FieldView::FieldView(const string& name) : name(name) { life->view = this; }

FieldView::~FieldView() {
    life->view = nullptr;
    follow(nullptr, nullptr);
}

// Enabling and showing

void FieldView::enable() {
    if (label) label->enable();
    // The count starts at 0, which means enabled, and may rise above it: after two calls of
    // enable, only the third disable reaches -1 and switches the widget off.
    if (++enableCount == 0) enabledChanged(true);
}

void FieldView::disable() {
    if (label) label->disable();
    if (--enableCount == -1) enabledChanged(false);
}

void FieldView::enabledChanged(bool enabled) {
    if (widget) widget->setEnabled(enabled);
}

void FieldView::passEnableCount(IView* part) const {
    for (int i = enableCount; i < 0; ++i) part->disable();
    for (int i = 0; i < enableCount; ++i) part->enable();
}

void FieldView::show() {
    if (++showCount == 1) visibleChanged(true);
}

void FieldView::hide() {
    if (--showCount == 0) visibleChanged(false);
}

void FieldView::visibleChanged(bool visible) {
    if (labelWindow) labelWindow->setVisible(visible);
    if (widget) widget->setVisible(visible);
}

// Loading

void FieldView::loadAsEdit() {
    load();
    setEdited(isValid() ? Changed : ChangedInvalid);
}

bool FieldView::waitsForList(IWindow* part) {
    constexpr unsigned period = 100;
    if (!hasOpenList(part)) return false;
    // One timer serves all loads that come while it runs; each of them only renews the limit.
    if (!lateLoad) addTimer(period, on(&FieldView::loadLate), nullptr, false);
    lateLoad = getLastEdit();
    return true;
}

// The limit is cleared before loading, so that a load which must wait again can start a new timer.
void FieldView::loadLate(IEvent*) { loadOverEdits(*std::exchange(lateLoad, std::nullopt)); }

// The label

void FieldView::joinLabel(IWindow* window) {
    labelWindow = castTo<IWindow>(window);
    label = getViewLabel(window);
    if (!label) label = getViewLabel(createViewLabel({})); // never shown: it only holds the row's state
    row = label->addRow();
}

void FieldView::setState(State newState) {
    const bool wasTouched = isTouched();
    state = newState;
    // Only the step from untouched to touched takes a number here; going from Changed to
    // ChangedInvalid keeps the old one.
    if (isTouched() && !wasTouched) lastEdit = countEdit();
    if (label) label->setState(row, state);
}

void FieldView::setEdited(State newState) {
    lastEdit = countEdit();
    setState(newState);
}

// Reports

static const char wrongTitle[] = "Wrong ", errorOpening[] = "Error in ";

void FieldView::reportExpected(const string& what, string& title, string& text) {
    title = wrongTitle + name;
    text = errorOpening + name + " - " + what + " expected!";
    revealAndFocus(widget);
}

void FieldView::nameReport(string& title, string& text) const {
    if (title != wrongTitle) return;
    title += name;
    // Skips the prefix of 9 characters, not counting its terminating zero: for the name Port,
    // "Error in  - number expected!" becomes "Error in Port - number expected!".
    text = errorOpening + name + text.substr(sizeof errorOpening - 1);
}

// Listeners

void FieldView::tellValueListeners() {
    if (valueListeners.empty()) return;
    // At count 0, releasing a temporary reference would destroy the view, so none is taken.
    const Reference<IView> kept = getCount() > 0 ? this : nullptr;
    valueListeners.tell(createEvent());
}

EventListener* FieldView::guard(EventListener* listener) {
    return bindFunction([life = life, listener = Reference(listener)](IEvent* event) {
        FieldView* const view = life->view;
        if (!view || view->getCount() < 1 || view->mutes) return;
        const Reference<IView> kept = view;
        tell(listener, event);
    });
}

void FieldView::follow(IEventSource* newSource, EventListener* listener) {
    if (source) source->removeListener(sourceListener);
    source = newSource;
    sourceListener = listener;
    if (source) source->addListener(sourceListener);
}

bool isLastOfChange(IEvent* event) {
    auto* change = dynamic_cast<IEnumEvent*>(event);
    return !change || !change->isMore();
}

void FieldView::writePart(IView* part, bool tentative) {
    if (part->isSuspended()) return part->load();
    tentative ? part->storeTentatively() : part->store();
}
