// One member of the row, as its convertor writes and orders it.

#include "base/client.h"
#include "base/iconvertor.h"
#include "ui/columns/columns.h"
#include "ui/columns/textcolumn.h"
#include "wtk/widget/tooltip.h"
#include "wtk/window/idc.h"

namespace {

class ValueColumn : public TextColumn {
public:
    ValueColumn(const member& value, IConvertor* convertor, bool leftAligned)
        : TextColumn(leftAligned), convertor(convertor), offset(value.offset) {}

    // The whole text if the cell cuts it off, and below that the convertor's hint about the text.
    IWindow* createCellTooltip(IBase*, IDC& dc, void* row, const Point&, const Rect& cell) override {
        dc.selectFont(getFont(row));
        const string text = getText(row), hint = convertor->getTooltip(text);
        if (hint.empty()) return createTooltipIfCut(dc, text, cell);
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

protected:
    const void* valueOf(void* row) const { return static_cast<const char*>(row) + offset; }

    const Reference<IConvertor> convertor;

private:
    const unsigned offset;
};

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

// While passwords are hidden neither text, order, category nor font tells anything of the value.
class SecretColumn : public ValueColumn {
public:
    SecretColumn(const member& value, IConvertor* convertor) : ValueColumn(value, convertor, true) {}

    string getText(void* row) override { return isHidingPasswords() ? mask : ValueColumn::getText(row); }
    bool less(void* a, void* b) override { return !isHidingPasswords() && ValueColumn::less(a, b); }
    SortPrefix getSortPrefix(void*) override { return {}; }

    IEventSource* getEventSource(void*) override { return getHidePasswordsNotifier(); }
    int getCategory(void* row) override {
        return isHidingPasswords() ? noCategory : ValueColumn::getCategory(row);
    }
    string getCategoryName(void* row) override {
        return isHidingPasswords() ? mask : ValueColumn::getCategoryName(row);
    }
    IFont* getFont(void* row) override {
        return isHidingPasswords() ? getDefaultGUIFont() : ValueColumn::getFont(row);
    }
    bool isSecret() override { return true; }

private:
    static constexpr const char* mask = "*****";
};

} // namespace

IColumn* createValueColumn(const member& value, IConvertor* convertor, bool leftAligned) {
    return new ValueColumn(value, convertor, leftAligned);
}

IColumn* createOptionalValueColumn(const member& value, IConvertor* convertor, bool leftAligned) {
    return new OptionalValueColumn(value, convertor, leftAligned);
}

IColumn* createSecretColumn(const member& value, IConvertor* convertor) {
    return new SecretColumn(value, convertor);
}
