// One member of the row, as its convertor writes and orders it.

#include "ui/columns/columns.h"
#include "ui/columns/textcolumn.h"
#include "values/convertors/wrappers.h"
#include "wtk/widget/tooltip.h"
#include "wtk/window/idc.h"

namespace {

// Hands the convertor the address of the member inside the row, and leaves text, order, category,
// font and hint to it. The convertor must therefore suit the member's type, as nothing here checks
// it.
class ValueColumn : public TextColumn {
public:
    // The column counts as secret exactly when maskedConvertor answers another convertor than the
    // one it was given. `convertor` is declared before `secret`, so it is already set when the two
    // are compared.
    ValueColumn(const member& value, IConvertor* convertor, bool leftAligned, Secrecy atLeast = Secrecy::None)
        : TextColumn(leftAligned), convertor(maskedConvertor(convertor, atLeast)), offset(value.offset),
          secret(this->convertor != convertor) {}

    // The whole text if the cell cuts it off, and below that the convertor's hint about the text.
    IWindow* createCellTooltip(IBase*, IDC& dc, void* row, const Point&, const Rect& cell) override {
        // The width below is measured in the context's font, so the cell's font must be selected
        // first.
        dc.selectFont(getFont(row));
        const string text = getText(row), hint = convertor->getTooltip(text);
        if (hint.empty()) return createTooltipIfCut(dc, text, cell);
        // With a hint there is always a tooltip. The cell's text is put above it only when the
        // cell is too narrow, as it can be read in the cell otherwise.
        return createTooltip(dc.getTextExtent(text).x > cell.width() ? text + '\n' + hint : hint);
    }

    bool alwaysHasValue() override { return true; }
    bool hasValue(void*) override { return true; }
    string getText(void* row) override { return convertor->toString(valueOf(row)); }
    bool less(void* a, void* b) override { return convertor->less(valueOf(a), valueOf(b)); }
    SortPrefix getSortPrefix(void* row) override { return convertor->getSortPrefix(valueOf(row)); }

    IEventSource* getEventSource(void*) override { return convertor->getEventSource(); }
    int getCategory(void* row) override { return convertor->getCategory(valueOf(row)); }
    string getCategoryName(void* row) override { return convertor->getCategoryName(valueOf(row)); }
    IFont* getFont(void* row) override { return getFontWith(convertor->getAttrs(valueOf(row))); }
    bool isSecret() override { return secret; }

protected:
    // Points into the row itself, so the result is good only as long as the row is.
    const void* valueOf(void* row) const { return static_cast<const char*>(row) + offset; }

    const Reference<IConvertor> convertor;

private:
    const unsigned offset;
    const bool secret;
};

// The convertor decides whether the member is set. Only text and font are replaced for an unset
// member; order, sort prefix and category still come from the convertor, which gets the unset
// value as it is.
class OptionalValueColumn : public ValueColumn {
public:
    using ValueColumn::ValueColumn;

    bool alwaysHasValue() override { return false; }
    bool hasValue(void* row) override { return convertor->isSet(valueOf(row)); }
    string getText(void* row) override { return hasValue(row) ? ValueColumn::getText(row) : string(); }
    IFont* getFont(void* row) override {
        return hasValue(row) ? ValueColumn::getFont(row) : getDefaultGUIFont();
    }
};

} // namespace

IColumn* createValueColumn(const member& value, IConvertor* convertor, bool leftAligned) {
    return new ValueColumn(value, convertor, leftAligned);
}

IColumn* createOptionalValueColumn(const member& value, IConvertor* convertor, bool leftAligned) {
    return new OptionalValueColumn(value, convertor, leftAligned);
}

// The same column with at least the Hideable level of secrecy, and always left-aligned.
IColumn* createSecretColumn(const member& value, IConvertor* convertor) {
    return new ValueColumn(value, convertor, true, Secrecy::Hideable);
}
