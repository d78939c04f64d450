/*
 * Builds a column filter that looks for a given string in the text of a row's cell. The lambda
 * holds a Reference to the column and makes a new predicate for each operator and text.
 */
#include "ui/table/textfilter.h"

#include "ui/columns/icolumn.h"
#include "values/filters/filter.h"

namespace {

class TextFilter : public IFilterPredicate {
public:
    TextFilter(IColumn* column, const string& needle, bool inverted)
        : column(column), needle(needle), inverted(inverted) {}

    bool test(const void* row) override {
        // `inverted` flips the result: for "contains not", a hit gives true != true, so the row is
        // rejected.
        return (column->getText(const_cast<void*>(row)).find(needle) != string::npos) != inverted;
    }

private:
    const Reference<IColumn> column;
    const string needle;
    const bool inverted;
};

} // namespace

IFilter* createTextFilter(IColumn* column) {
    return new FilterOf({IFilter::Contains, IFilter::ContainsNot}, nullptr,
                        [column = Reference(column)](unsigned op, const string& text) -> IFilterPredicate* {
                            if (op > IFilter::ContainsNot) return nullptr;
                            return new TextFilter(column, text, op == IFilter::ContainsNot);
                        });
}
