/*
 * Checks icons, cursors and bitmaps, both built by hand and loaded from the library's resources by
 * number. The drawing tests compare a small picture as text or pixel by pixel; the loading tests
 * look at the sizes and pixels kept behind a handle. One test reads a raw bitmap record byte by
 * byte, because its layout is itself something callers rely on.
 */
#include <cstring>

#include "platform/desktop.h"
#include "tests/platform/drawing/paper.h"

// A black pixel, a transparent one and a face-coloured one.
static HICON makeIcon() {
    // One bit per pixel, the highest first: 0x40 is 01000000, so the middle pixel is transparent.
    // The second byte pads the row to 16 bits.
    const BYTE mask[] = {0x40, 0};
    HDC memory = CreateCompatibleDC(0);
    HBITMAP colors = CreateCompatibleBitmap(memory, 3, 1), transparent = CreateBitmap(3, 1, 1, 1, mask);
    HGDIOBJ before = SelectObject(memory, colors);
    RECT third{2, 0, 3, 1};
    // The first pixel needs no fill, as a new bitmap starts black.
    FillRect(memory, &third, COLOR_BTNFACE + 1);
    SelectObject(memory, before);
    DeleteDC(memory);
    ICONINFO info{true, 0, 0, transparent, colors};
    HICON icon = CreateIconIndirect(&info);
    // The icon has its own copies, so both bitmaps can go before it is ever drawn.
    DeleteObject(colors);
    DeleteObject(transparent);
    return icon;
}

TEST(Icons, KeepCopiesOfTheirBitmapsAndShowWhatLiesBelow) {
    Paper paper(8, 3);
    HICON icon = makeIcon();
    ASSERT_TRUE(DrawIconEx(paper.context, 1, 0, icon, 0, 0, 0, 0, DI_NORMAL));
    EXPECT_EQ(paper.text(), ".#.f....\n........\n........\n");
    // A size of zero meant the icon's own 3 by 1. At 6 by 2 each pixel becomes a block of 2 by 2,
    // and the transparent one leaves a gap at columns 3 and 4.
    ASSERT_TRUE(DrawIconEx(paper.context, 1, 1, icon, 6, 2, 0, 0, DI_NORMAL));
    EXPECT_EQ(paper.text(), ".#.f....\n.##..ff.\n.##..ff.\n");
    EXPECT_TRUE(DestroyIcon(icon));
    EXPECT_FALSE(DestroyIcon(icon));
    EXPECT_FALSE(DrawIconEx(paper.context, 1, 0, icon, 0, 0, 0, 0, DI_NORMAL));
}

TEST(Icons, AreGreyWhenDisabled) {
    Paper paper(16, 16);
    HICON remove = LoadImageA(nullptr, 2101, IMAGE_ICON, 16, 16, 0); // red
    ASSERT_TRUE(DrawStateA(paper.context, 0, nullptr, remove, 0, 0, 0, 16, 16, DST_ICON | DSS_DISABLED));
    int drawn = 0;
    for (int i = 0; i < 16 * 16; ++i) {
        const std::uint32_t pixel = paper.surface.pixels[i];
        // Red and blue must match, which the icon's own red would fail. White paper passes too, so
        // the count below makes sure that something was drawn.
        EXPECT_EQ(pixel >> 16, pixel & 0xFF);
        drawn += pixel != 0xFFFFFF;
    }
    EXPECT_GT(drawn, 20);
    DestroyIcon(remove);
}

TEST(Icons, ComeFromTheLibraryByNumber) {
    HICON add = LoadImageA(nullptr, 2100, IMAGE_ICON, 16, 16, LR_CREATEDIBSECTION);
    EXPECT_EQ(pictureOf(add).width, 16);
    EXPECT_EQ(pictureOf(add).pixels[0], 0u) << "its corner is transparent";
    EXPECT_TRUE(DestroyIcon(add));

    HICON program = LoadImageA(nullptr, 2001, IMAGE_ICON, 16, 16, LR_CREATEDIBSECTION);
    EXPECT_EQ(pictureOf(program).width, 16);
    ASSERT_EQ(pictureOf(program).larger.size(), 1u);
    EXPECT_EQ(pictureOf(program).larger[0].width, 48);
    EXPECT_TRUE(DestroyIcon(program));

    HCURSOR drag = LoadImageA(nullptr, 100, IMAGE_CURSOR, 32, 32, LR_VGACOLOR);
    EXPECT_EQ(pictureOf(drag).height, 32);
    EXPECT_TRUE(DestroyCursor(drag));

    // Number 100 was just found as a cursor: the type is part of the search, not only the number.
    EXPECT_EQ(LoadImageA(nullptr, 100, IMAGE_ICON, 16, 16, 0), 0u) << "a cursor is no icon";
    EXPECT_EQ(GetLastError(), ERROR_RESOURCE_NAME_NOT_FOUND);
}

TEST(Icons, OfTheSystemsCursorsOutliveTheirUsers) {
    // Destroying a shared cursor reports success but leaves it in place.
    EXPECT_TRUE(DestroyCursor(IDC_ARROW));
    EXPECT_EQ(pictureOf(IDC_ARROW).systemCursor, IDC_ARROW);
}

// Callers read these records themselves.
TEST(Resources, AreBitmapsWithPalettesFromTheBottomUp) {
    auto data =
        static_cast<const BYTE*>(LockResource(LoadResource(nullptr, FindResourceA(nullptr, 334, RT_BITMAP))));
    ASSERT_NE(data, nullptr);
    BITMAPINFOHEADER header;
    std::memcpy(&header, data, sizeof header);
    EXPECT_EQ(header.biSize, 40u);
    EXPECT_EQ(header.biWidth, 13);
    EXPECT_EQ(header.biHeight, 13);
    EXPECT_EQ(header.biPlanes, 1);
    EXPECT_EQ(header.biBitCount, 4);
    EXPECT_EQ(header.biCompression, BI_RGB);
    // Four bits could index 16 colours, but the record stores two. The pixels therefore start at
    // 40 + 2 * 4 = 48, and the offsets below depend on it.
    ASSERT_EQ(header.biClrUsed, 2u);
    // Palette entries are stored as blue, green, red and a zero byte, so the first is a light red.
    const BYTE keyColor[] = {0xC0, 0xC0, 0xFF, 0}, black[] = {0, 0, 0, 0};
    EXPECT_EQ(std::memcmp(data + 40, keyColor, 4), 0);
    EXPECT_EQ(std::memcmp(data + 44, black, 4), 0);
    // The arrow's point: row 4 from the top, column 6. Rows have 8 bytes.
    const BYTE* rows = data + 48;
    // 13 pixels of 4 bits take 7 bytes, padded to 8. The last row comes first, so row 4 starts at
    // 8 * 8 = 64. Byte 3 holds columns 6 and 7, the left one in the high half: 0x10 is black
    // beside the key colour, and 0x11 is black in both.
    EXPECT_EQ(rows[(12 - 4) * 8 + 3], 0x10);
    EXPECT_EQ(rows[(12 - 7) * 8 + 3], 0x11) << "the base is wider";

    EXPECT_EQ(FindResourceA(nullptr, 9999, RT_BITMAP), 0u);
    EXPECT_EQ(LoadBitmapA(nullptr, 9999), 0u);
    EXPECT_EQ(GetLastError(), ERROR_RESOURCE_NAME_NOT_FOUND);
}

TEST(Resources, LoadAsBitmapsOfEveryDepth) {
    Paper paper(8, 8);
    HBITMAP checkered = LoadBitmapA(nullptr, 305);
    HDC memory = CreateCompatibleDC(0);
    HGDIOBJ smallest = SelectObject(memory, checkered);
    BitBlt(paper.context, 0, 0, 8, 8, memory, 0, 0, SRCCOPY);
    // Two rows of eight characters, each with its line break, make 18.
    EXPECT_EQ(paper.text().substr(0, 18), "sfsfsfsf\nfsfsfsfs\n");
    EXPECT_EQ(SelectObject(memory, smallest), checkered);

    HBITMAP banner = LoadBitmapA(nullptr, 2006);
    SelectObject(memory, banner);
    RECT box;
    // A memory context's clip box is its bitmap's area, which gives the banner's size.
    GetClipBox(memory, &box);
    EXPECT_EQ(box.right, 20);
    EXPECT_EQ(box.bottom, 427);
    const COLORREF top = GetPixel(memory, 0, 0), bottom = GetPixel(memory, 0, 426);
    // The low byte of a COLORREF is red.
    EXPECT_GT(top & 0xFF, bottom & 0xFF) << "lighter at the top";
    // The banner is still selected, so the context goes before it; the checkered bitmap was taken
    // out earlier.
    DeleteDC(memory);
    DeleteObject(banner);
    DeleteObject(checkered);
}
