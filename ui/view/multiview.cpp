/*
 * Edits a list held in a record by giving every element a row with its own view, which works on a
 * private copy of the element. load copies elements from the record into the rows and matches
 * their number to the record's; write goes the other way, clearing the list and appending the
 * copies in row order. The user's additions and removals change the rows alone and stamp resized,
 * which marks the list as modified until a load or a final write resets it. After the number of
 * rows has changed, showRows must run to move the label and set the buttons, and showState to
 * combine the row states.
 */
#include <memory>

#include "ui/view/editorkeys.h"
#include "ui/view/fieldview.h"
#include "ui/view/focuskeeper.h"
#include "ui/view/validation.h"
#include "ui/view/viewlabel.h"
#include "ui/view/views.h"
#include "values/convertors/accessors.h"
#include "values/convertors/numbers.h"
#include "wtk/edit/staticbox.h"
#include "wtk/panes/fieldpane.h"
#include "wtk/panes/flowpane.h"
#include "wtk/widget/compactbuttons.h"
#include "wtk/window/navigation.h"
#include "wtk/window/strayclicks.h"

namespace {

constexpr int bothPicture = 2134, addOnlyPicture = 2135, removeOnlyPicture = 2136, neitherPicture = 2139;
constexpr unsigned removeButton = 0, addButton = 1;

// One element of the list: a copy of its value, the view that edits the copy, and the line that shows the
// view.
struct Row : IBase {
    // The storage starts as zeroed raw bytes, and constructElement then makes an element in it.
    // The matching destroyElement in the destructor has to run before the bytes are freed, which
    // holds because members go after the destructor's body.
    explicit Row(IAccessor* accessor) : accessor(accessor), storage(new char[accessor->elementSize()]()) {
        accessor->constructElement(element());
    }
    ~Row() override {
        // The view was created on the address of the element, so this reference is dropped before
        // the element is destroyed.
        view = nullptr;
        accessor->destroyElement(element());
    }

    void* element() { return storage.get(); }
    void focus() {
        if (editor)
            editor->requestFocus();
        else
            focusFirstChild(line);
    }

    const Reference<IAccessor> accessor;
    const std::unique_ptr<char[]> storage;
    Reference<IView> view;
    Reference<InnerLabel> label;
    const Reference<IWindow> line = createFlowPane(1, true);
    Reference<IWindow> editor;         // null when the view has no edit or combo box
    Reference<CompactButtons> buttons; // null when the number of rows is fixed
};

// Walks the whole tree of parts, level by level: collectParts may append to the vector that is
// being walked. Hence the index and the fresh size() in every round, as an iterator would not
// survive a reallocation.
void reveal(IView* view, bool isRevealed) {
    vector<IView*> parts{view};
    for (unsigned i = 0; i < parts.size(); ++i) {
        parts[i]->setRevealed(isRevealed);
        parts[i]->collectParts(parts);
    }
}

// The editor of a list. Its own widget is the line shown while the list is empty. The lines of the rows
// follow that line in the same field pane, and the label stands beside the first visible line. Where the
// widget is no line of a field pane, as inside an optional view, the rows lie in a pane within the widget.
class MultiView : public FieldView {
public:
    MultiView(const string& name, void* value, IAccessor* accessor, IViewFactory* factory, unsigned minCount,
              unsigned maxCount, bool shared)
        : FieldView(name), value(value), accessor(accessor), factory(factory), minCount(minCount),
          maxCount(maxCount), shared(shared) {}

    void* cast(unsigned id) override;
    IWindow* createWidgets(IWindow* label) override;

    void load() override;
    void write(bool tentative) override;
    bool isModified() override;
    EditNumber getLastEdit() override { return std::max(resized, getLastEditOf(getViews())); }

    void enable() override;
    void disable() override;
    // An unshared list counts even while it is hidden; a shared one has to be visible too. This
    // decides in write whether the rows or the inactive branch apply.
    bool isActive() override { return isEnabled() && (!shared || isVisible()); }

    bool isValid() override { return !isTooShort() && !findInvalid(getViews()); }
    void reportError(string& title, string& text) override;
    bool isValidating(EventListener* done) override { return isAnyValidating(getViews(), done); }
    void cancelValidation() override;
    void setNew(bool isNew) override;
    void setRevealed(bool isRevealed) override;
    void loadAsEdit() override;
    void takeEdit(IView* twin) override;

private:
    // A maximum of 0 means that the user can't change the number of rows, not that the list is
    // empty: load still makes as many rows as the record has. With a minimum as well, the rows can
    // be edited in place; without one the list is read-only.
    bool isFixed() const { return maxCount == 0; }
    bool isReadOnly() const { return isFixed() && minCount == noMinCount; }
    bool isTooShort() const { return minCount != noMinCount && rows.size() < minCount; }
    bool canAdd() const { return rows.size() < maxCount; } // a loaded list may exceed the maximum
    // With a minimum of 2, three rows allow a removal and two don't.
    bool canRemove() const { return minCount == noMinCount || rows.size() > minCount; }
    FieldPane* getPane();
    ViewList getViews() const;

    Row* insertRow(unsigned index, bool fromRecord);
    void addControls(Row* row);
    void removeRow(unsigned index);
    EventListener* onRow(Row* row, void (MultiView::*handler)(unsigned));
    void showRows();
    void showState(IEvent* = nullptr);
    void enabledChanged(bool enabled) override;
    void visibleChanged(bool visible) override;

    void onAddFirst(IEvent*) { onInsert(0); }
    void onAddAfter(unsigned index) { onInsert(index + 1); }
    void onInsert(unsigned index);
    void onRemove(unsigned index);

    void* const value;
    const Reference<IAccessor> accessor;
    const Reference<IViewFactory> factory;
    const unsigned minCount, maxCount;
    const bool shared;
    Reference<IWindow> placeholder;
    Reference<CompactButtons> firstButtons; // null when the number of rows is fixed
    Reference<FieldPane> innerPane;         // null when the rows lie in the surrounding pane
    vector<Reference<Row>> rows;
    EditNumber resized = noEdit; // when the user last added or removed a row
    bool hasValues = false;
};

// Looks at the record, not at the rows, so elements that the user has added but not stored don't
// count. The answer points into this view and is overwritten by the next call.
void* MultiView::cast(unsigned id) {
    if (id != providedCastId) return nullptr;
    hasValues = accessor->count(value) > 0;
    return &hasValues;
}

IWindow* MultiView::createWidgets(IWindow* label) {
    joinLabel(label);
    widget = createFlowPane(1, true);
    placeholder = isFixed() ? createStaticBox({}, 0) : createPlaceholder(on(&MultiView::onAddFirst));
    widget->add(placeholder);
    if (isFixed()) return widget;
    firstButtons = createLineButtons(addOnlyPicture, neitherPicture, 2);
    firstButtons->setButtonEnabled(removeButton, false);
    firstButtons->addButtonListener(addButton, on(&MultiView::onAddFirst));
    firstButtons->setButtonTooltip(addButton, "Add new value");
    widget->add(firstButtons);
    return widget;
}

// Null until the widget has been placed.
FieldPane* MultiView::getPane() {
    IWindow* const parent = widget->getParent();
    if (innerPane || !parent) return innerPane;
    // A surrounding field pane takes the rows directly. Otherwise the first call after placement
    // makes the inner pane, and later calls return that one. It stays hidden until showRows finds
    // rows to show in it.
    if (auto* surrounding = castTo<FieldPane>(parent)) return surrounding;
    innerPane = createFieldPane();
    innerPane->setMargins({});
    innerPane->setVisible(false);
    widget->add(innerPane);
    return innerPane;
}

// The record

void MultiView::load() {
    if (!getPane()) return;
    // One line for which waitsForList holds stops the whole load before any row is touched, so the
    // rows never end up half updated.
    for (Row* row : rows)
        if (waitsForList(row->line)) return;
    const FocusKeeper keeper(widget->getParent());
    // With four rows and two elements in the record, rows 3 and 2 go, from the end so that the
    // remaining indexes stay valid, and rows 0 and 1 are filled again. With one row and three
    // elements, row 0 is filled again and rows 1 and 2 are inserted.
    const unsigned count = accessor->count(value), before = rows.size();
    while (rows.size() > count) removeRow(rows.size() - 1);
    for (unsigned i = 0; i < rows.size(); ++i) {
        // The copy must be refreshed before the view loads, since the view reads the copy and not
        // the record.
        accessor->get(value, i, rows[i]->element());
        rows[i]->view->setNew(fresh);
        rows[i]->view->load();
    }
    while (rows.size() < count) insertRow(rows.size(), true);
    resized = noEdit;
    if (count != before) showRows();
    showState();
}

void MultiView::loadAsEdit() {
    if (isReadOnly()) return;
    load();
    // Comes after load, which has just reset resized. The new stamp makes isModified true while
    // the view is enabled, so the loaded values are written like an edit.
    resized = countEdit();
    showState();
}

void MultiView::takeEdit(IView* twin) {
    auto* const edited = dynamic_cast<MultiView*>(twin);
    if (!edited || isReadOnly() || !getPane()) return;
    const FocusKeeper keeper(widget->getParent());
    while (rows.size() > edited->rows.size()) removeRow(rows.size() - 1);
    while (rows.size() < edited->rows.size()) insertRow(rows.size(), false);
    // The number of rows has been matched above, so both lists can be walked with one index. Rows
    // added there did not read the record, which may have no element at their index.
    for (unsigned i = 0; i < rows.size(); ++i) rows[i]->view->takeEdit(edited->rows[i]->view);
    resized = countEdit();
    showRows();
    showState();
}

void MultiView::write(bool tentative) {
    if (isReadOnly() || !getPane()) return;
    if (!isActive()) {
        // An inactive list that is not shared empties its part of the record. A shared one leaves
        // the record as it is. In both cases load then drops the edits by showing what the record
        // holds.
        if (!shared) accessor->clear(value);
        return load();
    }
    if (!isModified() && !isNew()) return;
    // The list is replaced as a whole, so unchanged rows are appended from their copies as well.
    // Each view has to write into its copy before that copy is appended.
    accessor->clear(value);
    for (Row* row : rows) {
        writePart(row->view, tentative);
        accessor->append(value, row->element());
    }
    // A tentative write keeps resized and the new marks, so a later final write still finds the
    // list modified.
    if (tentative) return;
    // Must precede setNew, which would otherwise skip the rows when fresh is false.
    resized = noEdit;
    setNew(fresh);
    showState();
}

bool MultiView::isModified() {
    const auto isChanged = [](Row* row) { return row->view->isModified(); };
    return isEnabled() && (resized || std::any_of(rows.begin(), rows.end(), isChanged));
}

void MultiView::setNew(bool isNew) {
    FieldView::setNew(isNew);
    if (resized && !isNew) return; // rows that the user has added stay new until they are stored
    for (Row* row : rows) row->view->setNew(isNew);
}

void MultiView::setRevealed(bool isRevealed) {
    const bool wasRevealed = revealed;
    FieldView::setRevealed(isRevealed);
    // Rows hear of it only when the view changes between revealed and not revealed. A nested call
    // that leaves it revealed passes nothing on; rows inserted meanwhile are revealed by
    // insertRow.
    if (wasRevealed == bool(revealed)) return;
    for (Row* row : rows) reveal(row->view, isRevealed);
}

// Validation

ViewList MultiView::getViews() const {
    ViewList views;
    for (Row* row : rows) views.push_back(row->view);
    return views;
}

void MultiView::reportError(string& title, string& text) {
    // An invalid row is reported first; the shortage of rows is the message when no row is
    // invalid. The focus then goes to the last row, or to the placeholder if there is none.
    if (const Reference<IView> invalid = findInvalid(getViews())) {
        invalid->reportError(title, text);
        return nameReport(title, text);
    }
    const string entries = minCount > 1 ? number2string(minCount, 10) + " entries" : "one entry";
    title = "Wrong " + name;
    text = "Erron in " + name + " - at least " + entries + " expected!";
    revealAndFocus(rows.empty() ? placeholder : rows.back()->line);
}

void MultiView::cancelValidation() {
    for (Row* row : rows) row->view->cancelValidation();
}

// Rows

Row* MultiView::insertRow(unsigned index, bool fromRecord) {
    const Reference<Row> row = new Row(accessor);
    // The element is filled before the view is made on it. A row added by the user keeps the value
    // that constructElement gave it, and its view is marked as new below even if the list is not.
    if (fromRecord) accessor->get(value, index, row->element());
    row->label = new InnerLabel(labelWindow, on(&MultiView::showState));
    row->view = factory->createView(row->element());
    row->view->setNew(fresh || !fromRecord);
    if (revealed) reveal(row->view, true);
    IWindow* const editorWidget = row->view->createWidgets(row->label);
    if (editorWidget) row->line->add(editorWidget);
    row->editor = findEditor(editorWidget);
    if (!isFixed()) addControls(row);
    row->line->setVisible(isVisible());

    // The neighbour is looked up in rows before the new row joins them. With two rows, index 1
    // goes before the line of rows[1], and index 2 after it. The first row of an empty list is
    // placed relative to the list's own widget.
    if (index < rows.size())
        getPane()->addRowBefore(nullptr, row->line, nullptr, rows[index]->line);
    else
        getPane()->addRowAfter(nullptr, row->line, nullptr, index ? rows[index - 1]->line : widget);
    // The row joins before its view loads, so that a showState called through its label already
    // counts it.
    rows.insert(rows.begin() + index, 1, row);
    row->view->load();
    // Earlier calls of enable and disable reached only the rows that existed then, so the new view
    // has to catch up.
    passEnableCount(row->view);
    return row;
}

void MultiView::addControls(Row* row) {
    // The key handler onInsert gets the row's own index and so inserts before the row, while the
    // add button inserts after it: from row 1, the new row becomes 1 by key and 2 by button.
    if (row->editor)
        addEditorKeys(row->editor, onRow(row, &MultiView::onRemove), onRow(row, &MultiView::onInsert));
    row->buttons = createLineButtons(bothPicture, neitherPicture, 2);
    row->buttons->setButtonTooltip(removeButton, "Remove value");
    row->buttons->addButtonListener(removeButton, onRow(row, &MultiView::onRemove));
    row->buttons->setButtonTooltip(addButton, "Add new value");
    row->buttons->addButtonListener(addButton, onRow(row, &MultiView::onAddAfter));
    row->buttons->setEnabled(isEnabled());
    row->line->add(row->buttons);
}

// A listener that calls the handler with the index that the row has at the time of the event.
EventListener* MultiView::onRow(Row* row, void (MultiView::*handler)(unsigned)) {
    return guard(bindFunction([=, this](IEvent*) {
        // The row is only compared here, not dereferenced. Once it has left the list it isn't
        // found, and a late event does nothing.
        const auto* found = std::find(rows.begin(), rows.end(), row);
        if (found != rows.end()) (this->*handler)(unsigned(found - rows.begin()));
    }));
}

void MultiView::removeRow(unsigned index) {
    // Keeps the row alive after the erase, until its line has been taken out of the pane.
    const Reference<Row> row = rows[index];
    rows.erase(rows.begin() + index);
    // The label belongs to the whole list and not to this line, so it is detached before the line
    // goes. showRows then gives it to another line.
    getPane()->setLabel(row->line, nullptr);
    if (row->line->isRealized())
        row->line->destroy();
    else
        getPane()->remove(row->line);
}

// Brings label, buttons and layout up to date after the number of rows has changed.
void MultiView::showRows() {
    FieldPane* const pane = getPane();
    if (innerPane) {
        placeholder->setVisible(rows.empty());
        if (firstButtons) firstButtons->setVisible(rows.empty());
        innerPane->setVisible(!rows.empty());
    } else {
        // The list's own line gives up the label before the loop below hands it to the first row.
        pane->setLabel(widget, rows.empty() ? labelWindow : nullptr);
        widget->setVisible(rows.empty() && isVisible());
    }
    // Indexed by canRemove, then canAdd. With a minimum of 1, a maximum of 5 and one row, that is
    // pictures[0][1], the add-only picture.
    const int pictures[2][2] = {{neitherPicture, addOnlyPicture}, {removeOnlyPicture, bothPicture}};
    for (Row* row : rows) {
        pane->setLabel(row->line, row == rows[0] && !innerPane ? labelWindow : nullptr);
        if (!row->buttons) continue;
        row->buttons->setButtonEnabled(removeButton, canRemove());
        row->buttons->setButtonEnabled(addButton, canAdd());
        row->buttons->setImage(getBitmapIcon(pictures[canRemove()][canAdd()]));
    }
    if (pane->isRealized()) pane->relayout();
}

void MultiView::showState(IEvent*) {
    // Starts with the state of the list itself and lets the rows only raise it. This relies on the
    // State values being ordered from harmless to worst.
    State worst = isTooShort() ? ChangedInvalid : resized ? Changed : Clean;
    for (Row* row : rows) worst = std::max(worst, row->label->getWorstState());
    setState(worst);
}

// Enabling and showing

void MultiView::enable() {
    for (Row* row : rows) row->view->enable();
    FieldView::enable();
}

void MultiView::disable() {
    for (Row* row : rows) row->view->disable();
    FieldView::disable();
}

void MultiView::enabledChanged(bool enabled) {
    placeholder->setEnabled(enabled);
    // A fixed list has neither firstButtons nor buttons in its rows, so going on would use null
    // references.
    if (isFixed()) return;
    firstButtons->setEnabled(enabled);
    for (Row* row : rows) row->buttons->setEnabled(enabled);
}

void MultiView::visibleChanged(bool visible) {
    if (labelWindow) labelWindow->setVisible(visible);
    // The list's own line stays hidden while rows stand in the surrounding pane, but it must show
    // when it contains them in innerPane.
    widget->setVisible(visible && (rows.empty() || innerPane));
    for (Row* row : rows) row->line->setVisible(visible);
}

// The user

void MultiView::onInsert(unsigned index) {
    // Editor keys arrive here without passing the add button, so its disabled state alone would
    // not keep the maximum.
    if (!canAdd() || !getPane()) return;
    const Reference<Row> row = insertRow(index, false);
    replacePressed(row->line);
    // Has to come before showState, which reads it.
    resized = countEdit();
    showRows();
    showState();
    row->focus();
}

void MultiView::onRemove(unsigned index) {
    removeRow(index);
    if (index < rows.size()) replacePressed(rows[index]->line);
    resized = countEdit();
    showRows();
    showState();
    // After the removal, index names the row that followed. Of three rows, removing 0 focuses the
    // former row 1; removing 2 gives min(2, 1), the new last row.
    if (rows.empty())
        placeholder->requestFocus();
    else
        rows[std::min(index, rows.size() - 1)]->focus();
}

} // namespace

IView* multiView(const string& name, void* value, IAccessor* accessor, IViewFactory* factory,
                 unsigned minCount, unsigned maxCount, bool shared) {
    return new MultiView(name, value, accessor, factory, minCount, maxCount, shared);
}
