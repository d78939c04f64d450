/*
 * Checks the wrappers around GDI objects: who frees a handle, which fonts and icons are shared,
 * and what comes back when a resource is missing. The fonts are judged by what GDI itself reports
 * about their handles, the icon by the pixels it leaves in a window, and the flags by the width
 * that draw() returns.
 */
#include "wtk/drawing/drawingobjects.h"

#include "base/reference.h"
#include "tests/wtk/windowtest.h"
#include "wtk/widget/iflag.h"

namespace {

class DrawingObjects : public WindowTest {};

TEST_F(DrawingObjects, GiveTheirHandleBackUnlessSomebodyTookIt) {
    const Reference<IDC> screen = createScreenDC();
    for (bool taken : {false, true}) {
        const HBITMAP handle = CreateCompatibleBitmap(screen->getHandle(), 1, 1);
        Reference<IBitmap> bitmap = createBitmap(handle);
        if (taken) bitmap->detach();
        bitmap = nullptr;
        // DeleteObject succeeds only on a handle that still exists. So it shows whether the
        // wrapper has freed the bitmap, and also frees the one that was detached.
        EXPECT_EQ(bool(DeleteObject(handle)), taken);
    }
}

TEST_F(DrawingObjects, FontsAreMadeAsAskedAndTheDefaultOnesShared) {
    const auto describe = [](IFont* font) {
        LOGFONTA description{};
        // Holds the font while its handle is read, and lets go of it afterwards; the description
        // is a copy and stays valid.
        const Reference<IFont> kept = font;
        GetObjectA(font->getHandle(), sizeof description, &description);
        return description;
    };
    const LOGFONTA fixed = describe(createFont(12, true, false, true, 0));
    // A negative height is GDI's way to ask for the height of the characters without their inner
    // leading.
    EXPECT_EQ(fixed.lfHeight, -12);
    EXPECT_EQ(fixed.lfWeight, 700);
    EXPECT_EQ(fixed.lfPitchAndFamily, FIXED_PITCH | FF_MODERN);
    EXPECT_EQ(getDefaultGUIFont(), getDefaultGUIFont());
    // The count shows that the calls before left no reference behind.
    EXPECT_EQ(getDefaultGUIFont()->getCount(), 1);
    EXPECT_EQ(describe(getDefaultBoldFont()).lfWeight, 700);
    EXPECT_EQ(describe(getDefaultBoldFont()).lfHeight, describe(getDefaultGUIFont()).lfHeight);
    EXPECT_TRUE(describe(getDefaultItalicFont()).lfItalic);
}

TEST_F(DrawingObjects, MissingPicturesAreNull) {
    EXPECT_FALSE(loadIcon(getModule(), 9999));
    EXPECT_FALSE(loadBitmap(getModule(), 9999));
    EXPECT_FALSE(loadCursor(getModule(), 9999));
    EXPECT_FALSE(loadIconFromBitmap(getModule(), 9999));
    EXPECT_FALSE(createPatternBrush(getModule(), 9999));
}

// The check box: its inside is white, around it lies the transparent colour.
TEST_F(DrawingObjects, IconsFromBitmapsTakeTheColorsOfTheScheme) {
    constexpr int checkBox = 306;
    EXPECT_EQ(getBitmapIcon(checkBox), getBitmapIcon(checkBox));
    // Set after the icon was asked for once, so an icon kept from before the change would show up
    // here. A COLORREF has blue in its high byte, hence 0x112233 is read from the picture as
    // 0x332211.
    testdesk::setSysColor(COLOR_WINDOW, 0x112233);
    const Reference<IIcon> icon = getBitmapIcon(checkBox);
    ASSERT_TRUE(icon);
    const Reference<HostWindow> host = new HostWindow({0, 0, 50, 50});
    testdesk::settle();
    const Reference<IDC> dc = createWindowDC(host);
    // Red lies under the icon so that its transparent part can be told from a painted one.
    dc->fillRect({0, 0, 50, 50}, createSolidBrush(Color(255, 0, 0)));
    EXPECT_TRUE(dc->drawIcon({10, 10}, icon));
    EXPECT_FALSE(dc->drawIcon({10, 10}, nullptr));
    testdesk::settle();
    const auto picture = testdesk::window(host->getHandle());
    EXPECT_EQ(picture.at(16, 16), 0x332211u);
    EXPECT_EQ(picture.at(25, 25), 0xFF0000u);
    host->destroy();
    // Tests that run later in the same process expect a white window.
    testdesk::setSysColor(COLOR_WINDOW, 0xFFFFFF);
}

TEST_F(DrawingObjects, FlagsTakeTheirWidthOrNothing) {
    const Reference<IDC> dc = createScreenDC();
    const int width = dc->getCharWidth('D');
    const Reference<IFlag> letter = createFlag('D', "dynamic", Color(0, 0, 255), 3);
    EXPECT_EQ(letter->draw(dc, {0, 0, width, 15}), width);
    // One pixel too few, and the flag is left out rather than cut.
    EXPECT_EQ(letter->draw(dc, {0, 0, width - 1, 15}), 0);
    EXPECT_EQ(letter->getTooltipText(), "D - dynamic");
    const Reference<IFlag> bare = createFlag('X', "", Color(), 0);
    EXPECT_EQ(bare->getTooltipText(), "X");
    // The letter 0 makes an empty flag: no width and no tooltip, although it was given a name.
    const Reference<IFlag> none = createFlag(0, "nothing", Color(), 0);
    EXPECT_EQ(none->draw(dc, {0, 0, 99, 15}), 0);
    EXPECT_EQ(none->getTooltipText(), "");
}

} // namespace
