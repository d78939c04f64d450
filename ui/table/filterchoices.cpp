/*
 * Answers which columns and operators the filter bar's combo boxes offer, and under what names.
 * Both the list of columns and their names rely on ColumnList::find, so the two can't disagree. A
 * change of the choices is announced, so that listeners can read them again.
 */
#include "ui/table/filterchoices.h"

#include "api/message/protocol.h"
#include "base/client.h"

// In the order of IFilter::Operator
static constexpr const char* filterOperators[] = {"contains", "contains not", "is", "is not", "in", "not in",
                                                  "<",        "<=",           ">",  ">="};

void ChangingChoices::announceChange() {
    // Keeps the object alive until the last listener has been told, even if one of them drops its
    // reference.
    const Reference<IBase> kept = this;
    listeners.tell(createEnumEvent(IEnumEvent::Settled, noID));
}

bool isSecret(const ColumnRecord& column) { return column.renderer && column.renderer->isSecret(); }

const ColumnRecord* ColumnList::find(unsigned index) const {
    const vector<ColumnRecord>& columns = table.getColumns();
    if (index < firstDeclaredColumn || index >= columns.size()) return nullptr;
    const ColumnRecord& column = columns[index];
    if (!column.filter || (sourceFiltersOnly && !column.filter->routerSide())) return nullptr;
    // The answer also depends on whether passwords are hidden, so whoever hears of that change
    // must call announceChange, as FilterBarBox does.
    return isSecret(column) && isHidingPasswords() ? nullptr : &column;
}

void ColumnList::values(vector<unsigned>& out) {
    for (unsigned index = 0; index < table.getColumns().size(); ++index)
        if (find(index)) out.push_back(index);
}

bool ColumnList::name(unsigned index, string* out) {
    const ColumnRecord* column = find(index);
    if (out) *out = column ? column->name : string();
    return column;
}

void ColumnList::setSourceFiltersOnly(bool only) {
    if (std::exchange(sourceFiltersOnly, only) != only) announceChange();
}

bool OperatorList::name(unsigned op, string* out) {
    // The range check matters because `op` is an index into the array below.
    const bool isOffered = op < std::size(filterOperators) && std::ranges::count(operators, op);
    if (out) *out = isOffered ? filterOperators[op] : "";
    return isOffered;
}

void OperatorList::setFilter(IFilter* filter) {
    operators.clear();
    if (filter) filter->operators(operators);
    announceChange();
}
