/*
 * Lets tests paint one cell of a column in a real window and judge it by the pixels found there. A
 * test builds a column from a member such as `text`, passes a record to paint(), and then asks
 * areaOf() or drawnArea() where something was drawn. The helpers share the host window, and
 * clean() whitens it for paint(), tooltip() and widthOf() alike, so a picture must be examined
 * before the next such call.
 */
#pragma once

#include <cstddef>

#include "tests/print.h"
#include "tests/wtk/windowtest.h"
#include "ui/columns/columns.h"

// Columns on a plain record, whose cells are drawn on a white window at the corner of the screen.
class ColumnTest : public WindowTest {
protected:
    // Tests fill this by position, as in {"bold", 3, true}, so the order of the fields matters.
    struct Record {
        string text = {};
        unsigned number = 0;
        bool flag = false;
        vector<unsigned> samples = {};
    };
    const member text{offsetof(Record, text), mbr_type<string>()};
    const member number{offsetof(Record, number), mbr_type<unsigned>()};
    const member flag{offsetof(Record, flag), mbr_type<bool>()};
    const member samples{offsetof(Record, samples), mbr_type<vector<unsigned>>()};

    static constexpr std::uint32_t white = 0xFFFFFF;
    const Color paper{255, 255, 255};

    ~ColumnTest() override { host->destroy(); }

    Reference<IDC> clean() {
        testdesk::settle();
        const Reference<IDC> dc = createWindowDC(host);
        dc->fillRect(host->getClientAreaBounds(), createSolidBrush(paper));
        dc->selectFont(getDefaultGUIFont());
        dc->setBkMode(TRANSPARENT);
        return dc;
    }
    // Measures in the default font, so a text drawn in bold can come out wider than this.
    int widthOf(const string& shown) { return clean()->getTextExtent(shown).x; }
    // The second pair is a size: cell(40) spans 10 to 50 across and 10 to 24 down.
    static Rect cell(int width) { return {{10, 10}, {width, 14}}; }

    int paint(IColumn* column, Record row, int width, const string& find = {}, bool leftAligned = false) {
        return column->paint(*clean(), &row, cell(width), paper, find, leftAligned);
    }
    string tooltip(IColumn* column, Record row, int width) {
        const Reference<IWindow> tip = column->createCellTooltip(nullptr, *clean(), &row, {}, cell(width));
        return tip ? tip->getText() : "(none)";
    }
    static string textOf(IColumn* column, Record row) { return column->getText(&row); }
    static bool less(IColumn* column, Record a, Record b) { return column->less(&a, &b); }

    // Around all pixels of a colour, or around all that was drawn.
    Rect areaOf(std::uint32_t color) {
        return findArea([=](std::uint32_t pixel) { return pixel == color; });
    }
    Rect drawnArea() {
        return findArea([](std::uint32_t pixel) { return pixel != white; });
    }

    const Reference<IWindow> host = new HostWindow({0, 0, 300, 40});

private:
    // Right and bottom lie one past the last pixel that counts; with no such pixel the result
    // equals Rect().
    Rect findArea(const std::function<bool(std::uint32_t)>& counts) {
        testdesk::settle();
        const testdesk::Picture picture = testdesk::window(host->getHandle());
        Rect area;
        for (int y = 0; y < picture.height; ++y)
            for (int x = 0; x < picture.width; ++x)
                if (counts(picture.at(x, y))) area = area.join({x, y, x + 1, y + 1});
        return area;
    }
};
