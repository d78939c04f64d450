/*
 * Makes the renderers for the number, flags and comment columns of a table. Each method gets an
 * untyped row, casts it back to its object and asks the source that is primary at that moment. No
 * answer is stored, so painting, sorting and tooltips use what the source says now.
 */
#include "ui/table/builtincolumns.h"

#include "ui/columns/textcolumn.h"
#include "ui/table/rowsources.h"
#include "values/convertors/numbers.h"
#include "wtk/widget/iflag.h"
#include "wtk/widget/widgets.h"

namespace {

// The cast is unchecked: the pointer must have been made from an IObject*, as that of a derived
// class may differ.
IObject* asItem(void* row) { return static_cast<IObject*>(row); }

class RowNumberColumn : public TextColumn {
public:
    explicit RowNumberColumn(const RowSources& sources) : TextColumn(false), sources(sources) {}

    bool alwaysHasValue() override { return true; }
    bool hasValue(void* row) override { return getNumber(row) != noID; }
    string getText(void* row) override {
        const unsigned number = getNumber(row);
        return number == noID ? string() : number2string(number, 10);
    }
    // Compares the numbers and not their texts, so that row 9 comes before row 10.
    bool less(void* a, void* b) override { return getNumber(a) < getNumber(b); }

private:
    // The row's place in an ordered list; noID in other lists.
    unsigned getNumber(void* row) { return sources.getPrimary()->getLevel(asItem(row)); }

    const RowSources& sources;
};

class FlagsColumn : public IColumn {
public:
    explicit FlagsColumn(const RowSources& sources) : sources(sources) {}

    int paint(IDC& dc, void* row, const Rect& cell, Color, const string&, bool) override {
        const RowLook look = describe(row);
        dc.setTextColor(look.color);
        Rect rest = cell;
        // Each flag gets what the earlier ones have left. In a cell 40 wide, with flags that take
        // 16, the third is still drawn, in the last 8.
        for (IFlag* flag : look.flags)
            if (rest.width() > 0) rest.left += flag->draw(&dc, rest);
        return rest.left - cell.left;
    }
    IWindow* createCellTooltip(IBase*, IDC&, void* row, const Point&, const Rect&) override {
        const RowLook look = describe(row);
        string all;
        for (IFlag* flag : look.flags) {
            const string text = flag->getTooltipText();
            // A flag without a text adds no comma: "A", "" and "B" give "A, B".
            if (!all.empty() && !text.empty()) all += ", ";
            all += text;
        }
        return widgets::createTooltipFor(all);
    }

    bool alwaysHasValue() override { return true; }
    bool hasValue(void*) override { return true; }
    string getText(void*) override { return {}; }
    bool less(void*, void*) override { return false; }

private:
    RowLook describe(void* row) {
        RowLook look;
        sources.getPrimary()->describeRow(asItem(row), look);
        return look;
    }

    const RowSources& sources;
};

class CommentColumn : public TextColumn {
public:
    CommentColumn(const RowSources& sources, const bool& inlineComments)
        : TextColumn(true), sources(sources), inlineComments(inlineComments) {}

    bool alwaysHasValue() override { return false; }
    // While comments aren't inline no row has a value, though getText still returns the comment.
    bool hasValue(void* row) override { return inlineComments && !getText(row).empty(); }
    string getText(void* row) override { return sources.getPrimary()->getComment(asItem(row)); }
    bool less(void* a, void* b) override { return getText(a) < getText(b); }

private:
    const RowSources& sources;
    // A reference and not a copy: ColumnLayout passes its own field, so setInlineComments takes
    // effect here at once.
    const bool& inlineComments;
};

} // namespace

IColumn* createRowNumberColumn(const RowSources& sources) { return new RowNumberColumn(sources); }
IColumn* createFlagsColumn(const RowSources& sources) { return new FlagsColumn(sources); }
IColumn* createCommentColumn(const RowSources& sources, const bool& inlineComments) {
    return new CommentColumn(sources, inlineComments);
}
