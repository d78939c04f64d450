// Columns that draw numbers: a single number as a bar, a series as a row of small bars.

#include <algorithm>
#include <climits>

#include "ui/columns/columns.h"
#include "values/convertors/numbers.h"
#include "values/kit/valueconvertor.h"
#include "values/kit/wrapper.h"
#include "wtk/widget/tooltip.h"
#include "wtk/window/idc.h"

namespace {

const Color barColor(63, 187, 239);

// value / maximum of `whole`, kept between 0 and `whole`.
int getShare(long long value, long long maximum, int whole) {
    // The clamp comes first, so a negative value gives 0 and one above the maximum gives the
    // whole. The product is a long long and the division drops the fraction: 30 of 200 with a
    // whole of 100 gives 15, and 1 of 1000 gives 0. A maximum of 0 or less must not reach the
    // clamp or the division.
    return maximum > 0 ? int(std::clamp(value, 0LL, maximum) * whole / maximum) : 0;
}

// The bar's length comes from the member plus the bias, measured against the maximum. The text and
// the order of the rows use the member without the bias.
class BarColumn : public IColumn {
public:
    BarColumn(const member& field, int scale, int bias, unsigned maximum)
        : field(field), convertor(scale == 1 ? integerConvertor(INT_MIN, INT_MAX, 0, 0)
                                             : fixedPointConvertor(scale, INT_MIN, INT_MAX)),
          bias(bias), maximum(maximum) {}

    // The number stands left of the bar, in a space as wide as the text of the maximum.
    int paint(IDC& dc, void* row, const Rect& cell, Color background, const string& find,
              bool leftAligned) override {
        if (cell.width() <= textGap) return 0;
        // Measured from the maximum and not from the row's own text, so that the bars of all rows
        // begin at the same distance from the cell's edge.
        const int textWidth = dc.getTextExtent(convertor->toString(&maximum)).x;
        drawCellText(dc, getText(row), {cell.corner(), {textWidth, cell.height()}}, background, find, false);
        const Rect area = Rect(cell).narrow({textWidth + textGap, 1, 0, 1});
        const int room = leftAligned ? std::min(area.width(), longestInDetail) : area.width();
        const long long level = getLevel(row);
        // A level of 0 or less draws no bar, while a small positive one stays visible: 1 of 1000
        // in a room of 100 comes out as 0 and is widened to 2.
        if (room > 0 && level > 0 && maximum)
            dc.fillRect({area.corner(), {std::max(shortest, getShare(level, maximum, room)), area.height()}},
                        brush);
        return cell.width();
    }
    IWindow* createCellTooltip(IBase*, IDC&, void* row, const Point&, const Rect&) override {
        return createTooltip(getText(row));
    }

    bool alwaysHasValue() override { return true; }
    bool hasValue(void*) override { return true; }
    string getText(void* row) override { return convertor->toString(partOf(row, field)); }
    bool less(void* a, void* b) override { return getValue(a) < getValue(b); }

    int getCategory(void* row) override {
        // The percentage is rounded down and goes to the first limit that isn't below it: 109 of
        // 1000 gives 10 and lands in 10, 110 gives 11 and lands in 30. A negative level counts as
        // 0 and lands in 5.
        const int percent = getShare(getLevel(row), maximum, 100);
        for (int limit : {5, 10, 30, 50})
            if (percent <= limit) return limit;
        return 100;
    }
    string getCategoryName(void* row) override { return integer2string(getCategory(row)) + '%'; }

private:
    static constexpr int textGap = 5, shortest = 2, longestInDetail = 100;

    int getValue(void* row) const { return valueAt<int>(partOf(row, field)); }
    // Widened before the bias is added, so that a value near INT_MAX can't overflow.
    long long getLevel(void* row) const { return static_cast<long long>(getValue(row)) + bias; }

    const member field;
    const Reference<IBrush> brush = createSolidBrush(barColor);
    const Reference<IConvertor> convertor;
    const int bias;
    const unsigned maximum;
};

// Samples are taken as signed for display, but as unsigned for sorting rows.
class GraphColumn : public IColumn {
public:
    GraphColumn(const member& history, int bias, int maximum, const int* thresholds, const Color* colors,
                unsigned count)
        : history(history), bias(bias), maximum(maximum) {
        // Entry i of both arrays makes one band. The thresholds are expected in ascending order,
        // because getBrush takes the first band that fits.
        for (unsigned i = 0; i < count; ++i) bands.push_back({thresholds[i], createSolidBrush(colors[i])});
        if (!count) bands.push_back({0, createSolidBrush(barColor)});
    }

    // Draws every second sample, from the newest back to the cell's left edge.
    int paint(IDC& dc, void* row, const Rect& cell, Color, const string&, bool) override {
        const vector<unsigned>& samples = getSamples(row);
        int x = cell.right - barWidth;
        // Each step moves 4 pixels, a bar of 3 and a gap of 1. In a cell from 0 to 20 the bars
        // start at 17, 13, 9, 5 and 1; the next would start at -3 and ends the loop.
        for (int i = int(samples.size()) - 1; i >= 0 && x >= cell.left; i -= 2, x -= barWidth + 1) {
            const long long level = static_cast<long long>(int(samples[i])) + bias;
            // One pixel stays free above and below: a cell 18 high leaves 16, of which a level of
            // 50 out of 100 takes 8. A level of 0 still gets one pixel, so its sample leaves a
            // mark.
            const int height = std::max(1, getShare(level, maximum, cell.height() - 2));
            dc.fillRect({{x, cell.bottom - 1 - height}, {barWidth, height}}, getBrush(level));
        }
        return cell.width();
    }
    IWindow* createCellTooltip(IBase*, IDC&, void*, const Point&, const Rect&) override { return nullptr; }

    bool alwaysHasValue() override { return false; }
    bool hasValue(void* row) override { return !getSamples(row).empty(); }
    string getText(void* row) override {
        return hasValue(row) ? integer2string(int(getSamples(row).back())) : string();
    }
    bool less(void* a, void* b) override {
        // The first sample that differs decides, counted from the oldest. An empty series comes
        // before all others.
        return std::ranges::lexicographical_compare(getSamples(a), getSamples(b));
    }

private:
    static constexpr int barWidth = 3;

    struct Band {
        int threshold;
        Reference<IBrush> brush;
    };

    const vector<unsigned>& getSamples(void* row) const {
        // Stands in when the row has no such member, so that callers get a valid reference and
        // need no null check.
        static const vector<unsigned> none;
        const auto* samples = memberPtr<vector<unsigned>>(row, history);
        return samples ? *samples : none;
    }
    IBrush* getBrush(long long level) const {
        // A threshold is the first level above its band. With 50 and 80, a level of 49 takes the
        // first brush and 50 the second; 90 fits no band and falls back to the last.
        for (const Band& band : bands)
            if (level < band.threshold) return band.brush;
        return bands.back().brush;
    }

    const member history;
    vector<Band> bands; // never empty
    const int bias, maximum;
};

} // namespace

IColumn* createBarColumn(const member& field, int scale, int bias, unsigned maximum) {
    return new BarColumn(field, scale, bias, maximum);
}

IColumn* createGraphColumn(const member& history, int bias, int maximum, const int* thresholds,
                           const Color* colors, unsigned count) {
    return new GraphColumn(history, bias, maximum, thresholds, colors, count);
}
