/*
 * Lets the user put together one filter condition from a column, an operator and a value, and
 * turns it into a predicate when buildCondition is called. A change colours its field blue and may
 * tell the bar that there is something to apply; buildCondition resets the colours and marks in
 * red what it could not use. The column's filter decides which operators are offered and which of
 * the two value fields is visible. The other methods reach the value through getValueField, so
 * they need not know which one that is.
 */
#include "ui/table/filterrow.h"

#include "wtk/bars/toolbar.h"
#include "wtk/drawing/drawingobjects.h"
#include "wtk/edit/icombobox.h"
#include "wtk/edit/itextedit.h"
#include "wtk/window/panes.h"

using namespace panes;

// Pixels between neighbouring controls. Four places stand side by side, so a row has three gaps.
static constexpr int gap = 6;
static constexpr int addButton = 1, removeButton = 2;
static constexpr int addIcon = 329, removeIcon = 330;
static const Color appliedColor(0, 0, 0), changedColor(0, 0, 255), wrongColor(255, 0, 0);

// Members are initialised in the order of their declaration, so columns and operators exist before
// the combo boxes that are built on them.
FilterRow::FilterRow(FilterRowOwner& bar, ColumnList* columns)
    : bar(bar), columns(columns), columnChoice(createComboBox(columns, false)),
      operatorChoice(createComboBox(operators, false)), valueText(createTextEdit(false, false)),
      valueChoice(createComboBox(nullptr, true)), buttons(createToolbar(false, 12)) {
    columnChoice->setSorted(true);
    columnChoice->addChangeListener(bindMember(this, &FilterRow::onColumnChanged));
    add(columnChoice);

    operatorChoice->addChangeListener(bindMember(this, &FilterRow::onOperatorChanged));
    add(operatorChoice);

    // One listener serves both value fields, and the text edit inside the combo box too, so that
    // typing there counts as a change just as choosing an entry does.
    const Reference<EventListener> valueListener = bindMember(this, &FilterRow::onValueChanged);
    valueText->addChangeListener(valueListener);
    add(valueText);

    // Exactly one value field may be visible, as getValueField decides by that. A row starts with
    // the plain text field.
    valueChoice->setVisible(false);
    valueChoice->setSorted(true);
    valueChoice->setFallbackToFirst(false);
    valueChoice->addChangeListener(valueListener);
    valueChoice->getTextEdit()->addChangeListener(valueListener);
    add(valueChoice);

    buttons->setMargins({});
    buttons->addIconButton(addButton, "Add", getLibraryIcon(addIcon), nullptr);
    buttons->addIconButton(removeButton, "Remove", getLibraryIcon(removeIcon), nullptr);
    buttons->setButtonListener(addButton, bindMember(this, &FilterRow::onAdd));
    buttons->setButtonListener(removeButton, bindMember(this, &FilterRow::onRemove));
    for (int button : {addButton, removeButton}) buttons->setButtonTabStop(button, false);
    add(buttons);
}

FilterRow::~FilterRow() = default;

// The condition

const ColumnRecord* FilterRow::getColumn() const {
    unsigned index;
    return columnChoice->getValue(&index) ? columns->find(index) : nullptr;
}

IWindow* FilterRow::getValueField() const {
    return valueText->isVisible() ? static_cast<IWindow*>(valueText) : valueChoice;
}

bool FilterRow::hasValueText() const { return !getValueField()->getText().empty(); }

// A row without a column or a value is left out, which is no error. The operator is checked before
// the value, so a row without an operator is wrong even while its value is empty.
FilterRow::Outcome FilterRow::buildCondition(FilterCondition& condition) {
    for (IWindow* field = getChild(nullptr); field; field = getChild(field))
        field->setForeground(appliedColor);
    const ColumnRecord* column = getColumn();
    if (!column) return Outcome::leftOut;
    unsigned op;
    if (!operatorChoice->getValue(&op)) {
        operatorChoice->setForeground(wrongColor);
        return Outcome::wrong;
    }
    // Trimming makes a value of nothing but spaces count as empty here, although hasValueText
    // counts it as text.
    const string text = getValueField()->getTrimmedText();
    if (text.empty()) return Outcome::leftOut;
    // A negative operator sets passesAbsent: a row whose cell is empty then passes, since it
    // doesn't have the value that the condition excludes.
    condition = {column->filter->createPredicate(op, text), column->sourceIndex, column->renderer,
                 IFilter::isNegative(op)};
    // A null predicate means that the filter could make nothing of this operator and text, so the
    // value field is marked.
    if (condition.predicate) return Outcome::made;
    getValueField()->setForeground(wrongColor);
    return Outcome::wrong;
}

// Editing

void FilterRow::focusValue() {
    getValueField()->requestFocus();
    const string typed = valueText->getText();
    // An empty selection at the end puts the caret behind the text, so that typing continues it.
    if (valueText->isVisible()) valueText->setSelection(typed.size(), typed.size());
}

// Choosing another column clears the value. That may drop a condition that is in force, so there is something
// to apply.
void FilterRow::onColumnChanged(IEvent*) {
    // This must come before showValueField, which empties both value fields.
    if (hasValueText()) bar.enableFilterButton();
    const ColumnRecord* column = getColumn();
    const Reference<IFilter> filter = column ? column->filter : nullptr;
    operators->setFilter(filter);
    if (filter) showValueField(filter->valueEnum());
    columnChoice->setForeground(changedColor);
    // Other operators can change the width of this row's operator box, and with it the width that
    // all rows share.
    bar.placeRows();
}

// Null choices bring up the text field, others the combo box. Both are emptied, so no value of the
// former column stays behind in the hidden one.
void FilterRow::showValueField(IEnum* choices) {
    // Asked before the visibility changes, because hiding a field can take the focus from it.
    const bool hadFocus = valueText->hasFocus() || valueChoice->getTextEdit()->hasFocus();
    valueText->setText({});
    valueChoice->setText({});
    valueChoice->setEnum(choices);
    valueText->setVisible(!choices);
    valueChoice->setVisible(choices);
    if (hadFocus) focusValue();
}

void FilterRow::onOperatorChanged(IEvent*) {
    operatorChoice->setForeground(changedColor);
    // Without a value the operator makes no condition, so there is nothing new to apply.
    if (hasValueText()) bar.enableFilterButton();
}

void FilterRow::onValueChanged(IEvent*) {
    getValueField()->setForeground(changedColor);
    // This holds for an emptied value too: applying it drops the row's condition.
    bar.enableFilterButton();
}

// Places

Point FilterRow::getOperatorSize() const { return natural(operatorChoice); }

// The width of all but the value field. With a column box of 120, a shared operator width of 80
// and buttons of 40, it is 240 + 18 = 258; in a row of 300 the value field gets the other 42.
int FilterRow::getFixedWidth() {
    return natural(columnChoice).x + bar.getOperatorSize().x + natural(buttons).x + 3 * gap;
}

// A width of 0 or less asks for the natural width. A positive one is raised to the fixed width if
// it is smaller.
Point FilterRow::computeSize(int width, int) {
    const int fixed = getFixedWidth();
    return {width > 0 ? std::max(width, fixed) : fixed + natural(getValueField()).x,
            std::max({natural(columnChoice).y, bar.getOperatorSize().y, natural(buttons).y})};
}

void FilterRow::layout() {
    const Rect area = getClientAreaBounds();
    int x = area.left;
    const auto place = [&](IWindow* control, const Point& size) {
        control->setBounds(nullptr, {{x, area.top + (area.height() - size.y) / 2}, size}, 0);
        return size.x + gap;
    };
    x += place(columnChoice, natural(columnChoice));
    x += place(operatorChoice, bar.getOperatorSize());
    const int valueWidth = std::max(0, area.width() - getFixedWidth());
    // Both value fields get the same place, as only one is visible; x moves on once, after the
    // second.
    place(valueText, {valueWidth, natural(valueText).y});
    x += place(valueChoice, {valueWidth, natural(valueChoice).y});
    place(buttons, natural(buttons));
}
