/*
 * Checks drawing through device contexts: the selection of objects, buffered painting, the
 * measuring and shortening of text, and bitmaps. The fixture's host is 100 by 100, and its pixels
 * are read from the window itself, with coordinates that start at its corner. Several tests use
 * inner blocks because the end of a context is what triggers or permits the next step.
 */
#include "wtk/window/idc.h"

#include "tests/wtk/windowtest.h"

namespace {

class Drawing : public WindowTest {
protected:
    const Reference<IWindow> host = new HostWindow({0, 0, 100, 100});

    // Lets the host paint first, or its background could cover what a test draws.
    Drawing() { testdesk::settle(); }
    ~Drawing() override { host->destroy(); }
    std::uint32_t pixel(int x, int y) {
        testdesk::settle();
        return testdesk::window(host->getHandle()).at(x, y);
    }
};

TEST_F(Drawing, PutsTheObjectsBackThatWereThereBefore) {
    const Reference<IDC> dc = createWindowDC(host);
    // SelectObject returns the object it replaces, so a short exchange reveals the original font.
    const HGDIOBJ before = SelectObject(dc->getHandle(), GetStockObject(DEFAULT_GUI_FONT));
    SelectObject(dc->getHandle(), before);
    const Reference<IFont> first = createFont(12, true, false, false, 0);
    dc->selectFont(first);
    dc->selectFont(createFont(20, false, false, true, 0));
    // Just the test's own count is left, so the context let go of the first font when it took the
    // second.
    EXPECT_EQ(first->getCount(), 1);
    // A handle that is no font is refused, and the font selected before stays in use.
    EXPECT_FALSE(dc->selectFont(createFont(HFONT(0xDEAD))));
    EXPECT_GT(dc->getTextExtent("X").y, 15); // still the second
    dc->restoreObjects();
    // Selecting the original again returns the original, which proves that it was already back.
    EXPECT_EQ(SelectObject(dc->getHandle(), before), before);
}

TEST_F(Drawing, ABufferShowsInOnePieceAndOnlyOverItsArea) {
    const Reference<IBrush> red = createSolidBrush(Color(255, 0, 0));
    {
        const Reference<IDC> target = createWindowDC(host);
        const Reference<IDC> buffer = createBitmapDC(target, {10, 10, 20, 20});
        buffer->fillRect({0, 0, 100, 100}, red);
        // The buffer is still alive, so the window has its old colour; the red arrives when the
        // block ends.
        EXPECT_EQ(pixel(10, 10), 0xD4D0C8u);
    }
    EXPECT_EQ(pixel(10, 10), 0xFF0000u);
    // The area runs from 10 up to but not including 20, although the fill was larger.
    EXPECT_EQ(pixel(19, 19), 0xFF0000u);
    EXPECT_EQ(pixel(9, 10), 0xD4D0C8u);
    EXPECT_EQ(pixel(20, 19), 0xD4D0C8u);
    {
        const Reference<IDC> buffer = createBitmapDC(createWindowDC(host), {200, 200, 300, 300}); // out of it
        buffer->fillRect({0, 0, 300, 300}, createSolidBrush(Color(0, 0, 255)));
    }
    EXPECT_EQ(pixel(0, 0), 0xD4D0C8u);
}

TEST_F(Drawing, WithoutMemoryABufferDrawsOnItsTarget) {
    for (const char* missing : {"CreateCompatibleDC", "CreateCompatibleBitmap"}) {
        const Reference<IDC> target = createWindowDC(host);
        // Makes one of the two calls fail that a buffer in memory needs. The pixel below then
        // appears while the buffer still exists.
        testdesk::failNext(missing);
        const Reference<IDC> buffer = createBitmapDC(target, {0, 0, 100, 100});
        buffer->fillRect({5, 5, 6, 6}, createSolidBrush(Color(0, 0, 255)));
        EXPECT_EQ(pixel(5, 5), 0x0000FFu) << missing;
    }
}

TEST_F(Drawing, CutsTextsToTheirRoom) {
    const Reference<IDC> dc = createWindowDC(nullptr);
    dc->selectFont(getDefaultGUIFont());
    const string text = "interface";
    const int full = dc->getTextExtent(text).x;
    // No valid width, so a call that leaves it unset would be noticed.
    int used = -1;
    EXPECT_EQ(dc->fitText(text, full, &used), text);
    EXPECT_EQ(used, full);
    const string cut = dc->fitText(text, full - 1, &used);
    EXPECT_EQ(cut.substr(cut.size() - 3), "...");
    EXPECT_LT(used, full);
    EXPECT_EQ(used, dc->getTextExtent(cut).x);
    // Not even the dots fit into 0 pixels, so the text becomes empty.
    EXPECT_EQ(dc->fitText(text, 0, &used), "");
    EXPECT_EQ(used, 0);
}

TEST_F(Drawing, WidthsOfCharactersAddUp) {
    const Reference<IDC> dc = createScreenDC();
    dc->selectFont(getDefaultGUIFont());
    vector<int> widths;
    // The second character is above 0x7F and thus negative where char is signed, which a lookup of
    // its width has to allow for.
    const string text = "W\xE9i.";
    EXPECT_EQ(dc->getCharExtents(text, widths), dc->getTextExtent(text));
    int sum = 0;
    // The widths are running totals: entry i is where character i ends.
    for (unsigned i = 0; i < text.size(); ++i) EXPECT_EQ(sum += dc->getCharWidth(text[i]), widths[i]);
    EXPECT_EQ(dc->getFittingChars(text, widths[1]), 2);
    // One pixel short of the end of the second character, only the first fits.
    EXPECT_EQ(dc->getFittingChars(text, widths[1] - 1), 1);
}

TEST_F(Drawing, ReadsTheSizeAndPixelsOfBitmaps) {
    const Reference<IDC> dc = createWindowDC(host);
    const Reference<IBitmap> bitmap = createBitmap(CreateCompatibleBitmap(dc->getHandle(), 3, 2));
    EXPECT_EQ(dc->getBitmapSize(bitmap), Point(3, 2));
    {
        // A bitmap can be selected into only one context at a time, so this one has to end before
        // the bitmap is read and drawn.
        const Reference<IDC> inside = createCompatibleDC(dc);
        inside->selectBitmap(bitmap);
        inside->fillRect({1, 1, 2, 2}, createSolidBrush(Color(1, 2, 3)));
    }
    vector<Color> colors;
    EXPECT_TRUE(dc->getBitmapPixels(bitmap, {{0, 0}, {1, 1}}, colors));
    EXPECT_EQ(colors, (vector<Color>{Color(), Color(1, 2, 3)}));
    dc->drawBitmap({40, 40, 43, 42}, bitmap);
    // Drawn from (40, 40), the pixel (1, 1) of the bitmap comes to lie here.
    EXPECT_EQ(pixel(41, 41), 0x010203u);
}

} // namespace
