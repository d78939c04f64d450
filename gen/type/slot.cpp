#include "gen/type/slot.h"

#include "api/packer/field.h"
#include "gen/holders/cenum.h"
#include "gen/type/condition.h"
#include "gen/type/views.h"
#include "ui/columns/columns.h"
#include "ui/columns/guardcolumn.h"
#include "ui/objwin/iobjectpane.h"
#include "ui/tablepane/itablepane.h"
#include "ui/view/views.h"
#include "values/convertors/wrappers.h"
#include "values/filters/ifilter.h"

static constexpr int widthOfHiddenColumn = 100;

// Where a convertor finds the value. A slot without a member of its own may use another slot's member.
static void* valueAt(void* record, const member& value) { return static_cast<char*>(record) + value.offset; }

Slot::Slot() = default;
Slot::~Slot() = default;

member Slot::getMbr() { return {offset, nullptr}; }

void Slot::field(IField* newBinder) { binder = newBinder; }

IConvertor* Slot::getConvertor() {
    if (!convertor) convertor = createConvertor();
    return convertor;
}

IFilter* Slot::getFilter() {
    if (!filter) filter = createFilter(nullptr);
    return filter;
}

void* Slot::shownIn(void* record) { return valueAt(record, getMbr()); }

string Slot::toString(void* record) {
    return getConvertor() ? convertor->toString(shownIn(record)) : string();
}

bool Slot::isOmitted(const void* record) const {
    return formPart == FormPart::leftOut || (cond && cond->omits(record));
}

bool Slot::liesIn(const Slot& whole) const { return this == &whole || (parent && parent->liesIn(whole)); }

IView* Slot::createView(IObjectPane*, void* record, bool readOnly, Views& views) {
    IView* view = createView(record, readOnly);
    if (view) views.add(this, view);
    return view;
}

void Slot::addView(IObjectPane* pane, void* record, bool readOnly, Views& views) {
    if (IView* view = createView(pane, record, readOnly, views)) pane->addView(name, view, unit ? unit : "");
}

bool Slot::hasColumn() const { return !hidden && width != noColumn && name && !isOmitted(nullptr); }

void Slot::addColumn(ITablePane* pane) {
    const Reference<IColumn> column = hasColumn() ? createColumn() : nullptr;
    if (column) addColumnAs(pane, column, name);
}

void Slot::addColumnAs(ITablePane* pane, IColumn* column, const string& title) {
    const bool hasWidth = width > 0;
    pane->addColumn(column, title, hasWidth ? width : widthOfHiddenColumn, unit && !unitInCells ? unit : "",
                    hasWidth && !columnHidden, getFilter());
}

// Slots shown as text

IEnum* ATextSlot::namedValues() { return values ? values->getLasting() : nullptr; }

bool ATextSlot::canBeTyped() { return getConvertor() && getConvertor()->takesText(); }

IFilter* ATextSlot::createFilter(IEnum* names) {
    const Reference<IEnum> offered = names ? names : namedValues();
    return createFilterFor(offered);
}

IView* ATextSlot::withDefault(IView* editor, void* record, IConvertor* text) {
    if (!optional) return editor;
    const member value = getMbr();
    return defaultView(label(), valueAt(record, value), text ? text : getConvertor(), editor, value.type);
}

IView* ATextSlot::createView(void* record, bool readOnlyWindow) {
    return hidden ? nullptr : createTextView(getConvertor(), record, readOnlyWindow);
}

IView* ATextSlot::createTextView(IConvertor* text, void* record, bool readOnlyWindow) {
    if (!text) return nullptr;
    void* value = shownIn(record);
    unsigned characters = getFieldWidth();
    const Secrecy secrecy = text->getSecrecy();
    if (isEditable(readOnlyWindow) && text->takesText())
        return withDefault(values ? comboView(label(), value, text, namedValues(), sorted, characters)
                           : secrecy == Secrecy::None ? textView(label(), value, text, characters, 1)
                                                      : secretView(label(), value, text),
                           record, text);
    if (secrecy == Secrecy::Full) return nullptr;
    if (unit) {
        text = postfixConvertor(text, string(" ") + unit);
        characters += std::strlen(unit);
    }
    return optional ? slotTextAreaView(label(), value, text, characters)
                    : textAreaView(label(), value, text, characters, 0);
}

void ATextSlot::addView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) {
    IView* view = createView(pane, record, readOnlyWindow, views);
    // A read-only view already has the unit in its text.
    if (view) pane->addView(name, view, unit && isEditable(readOnlyWindow) ? unit : "");
}

namespace {

class ConditionalColumn : public GuardColumn {
public:
    ConditionalColumn(IColumn* inner, const SlotCondition* condition, const member& value, IConvertor* ifSet)
        : GuardColumn(inner), condition(condition), value(value), ifSet(ifSet) {}

private:
    bool holds(void* row) override {
        return condition->holdsAny(row) && (!ifSet || ifSet->isSet(valueAt(row, value)));
    }

    const SlotCondition* const condition;
    const member value;
    const Reference<IConvertor> ifSet; // null: the value is never absent
};

} // namespace

// A condition that hides or greys a view also empties its cells; a condition that only locks the view leaves
// them.
static bool emptiesCells(const SlotCondition* condition) {
    return condition && (condition->isLive() || condition->hasOmit());
}

IColumn* ATextSlot::underCondition(IColumn* column) {
    if (!emptiesCells(cond)) return column;
    return new ConditionalColumn(column, cond, getMbr(), optional ? getConvertor() : nullptr);
}

IColumn* ATextSlot::createColumn() {
    IConvertor* text = getConvertor();
    if (!text || text->getSecrecy() == Secrecy::Full) return nullptr;
    if (unitInCells && unit) text = postfixConvertor(text, unit);
    const bool left = getColumnAlignment() == alignLeft;
    if (optional && !emptiesCells(cond)) return createOptionalValueColumn(getMbr(), text, left);
    return underCondition(createValueColumn(getMbr(), text, left));
}
