// Columns whose text is made of the texts of others.

#include "base/reference.h"
#include "ui/columns/columns.h"
#include "ui/columns/textcolumn.h"
#include "values/convertors/enums.h"

namespace {

class JoinedColumn : public TextColumn {
public:
    JoinedColumn(IColumn* first, IColumn* second, const string& separator)
        : TextColumn(true), first(first), second(second), separator(separator) {}

    bool alwaysHasValue() override { return first->alwaysHasValue() || second->alwaysHasValue(); }
    bool hasValue(void* row) override { return first->hasValue(row) || second->hasValue(row); }
    string getText(void* row) override {
        const string left = first->getText(row), right = second->getText(row);
        // The separator stands only between two texts: with "/", "a" and "b" give "a/b", but "a"
        // and an empty text give "a".
        return left.empty() || right.empty() ? left + right : left + separator + right;
    }
    // Orders by the first column; the second decides only where neither row is less in the first.
    // Rows (1, 5) and (1, 3) tie at 1, so the second row comes first. Without the reverse check,
    // (2, 3) would also count as less than (1, 5).
    bool less(void* a, void* b) override {
        return first->less(a, b) || (!first->less(b, a) && second->less(a, b));
    }

    IEventSource* getEventSource(void* row) override {
        // The text depends on both columns, so a change in either must be noticed.
        return joinEventSources(first->getEventSource(row), second->getEventSource(row));
    }
    // One secret part makes the whole text secret, as the joined text contains it.
    bool isSecret() override { return first->isSecret() || second->isSecret(); }

private:
    const Reference<IColumn> first, second;
    const string separator;
};

class SuffixColumn : public TextColumn {
public:
    SuffixColumn(IColumn* inner, const string& suffix) : TextColumn(true), inner(inner), suffix(suffix) {}

    bool alwaysHasValue() override { return inner->alwaysHasValue(); }
    bool hasValue(void* row) override { return inner->hasValue(row); }
    string getText(void* row) override { return withSuffix(inner->getText(row)); }
    bool less(void* a, void* b) override { return inner->less(a, b); }

    IEventSource* getEventSource(void* row) override { return inner->getEventSource(row); }
    int getCategory(void* row) override { return inner->getCategory(row); }
    // Gets the suffix like the text, so that the two agree; the category number itself is passed
    // on as it is.
    string getCategoryName(void* row) override { return withSuffix(inner->getCategoryName(row)); }
    IFont* getFont(void* row) override { return inner->getFont(row); }
    bool isSecret() override { return inner->isSecret(); }

private:
    // An empty text stays empty, so that a row without a value doesn't show a lone suffix.
    string withSuffix(const string& text) const { return text.empty() ? text : text + suffix; }

    const Reference<IColumn> inner;
    const string suffix;
};

} // namespace

IColumn* createJoinedColumn(IColumn* first, IColumn* second, const string& separator) {
    return new JoinedColumn(first, second, separator);
}

IColumn* createSuffixColumn(IColumn* inner, const string& suffix) { return new SuffixColumn(inner, suffix); }
