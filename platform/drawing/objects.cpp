/*
 * Keeps pens, brushes, fonts and bitmaps behind handles and makes the simple ones. A creation
 * function wraps a shared object in the DrawingObject variant and puts it into one table through
 * addObject; findObject looks it up there and DeleteObject takes it out. Stock objects live in the
 * same table, while a second map remembers their handles so that DeleteObject can leave them
 * alone. Colours change from COLORREF to pixel order on creation, so drawing code can write them
 * as they are.
 */
#include "platform/drawing/objects.h"

#include <algorithm>
#include <map>

#include "platform/handles.h"

// Never destroyed: exit handlers and static destructors still delete drawing objects.
static HandleTable<DrawingObject>& objects() {
    static auto& table = *new HandleTable<DrawingObject>;
    return table;
}

// The stock objects, which belong to the platform and are never deleted, by their number for GetStockObject.
static std::map<int, HGDIOBJ>& stock() {
    static auto& table = *new std::map<int, HGDIOBJ>;
    return table;
}

static bool isStock(HGDIOBJ handle) {
    for (auto [which, object] : stock())
        if (object == handle) return true;
    return false;
}

DrawingObject* findObject(HGDIOBJ handle) { return objects().find(handle); }

HGDIOBJ addObject(DrawingObject object) {
    return objects().add(std::make_unique<DrawingObject>(std::move(object)));
}

// A stock handle reports success and stays in the table. For other handles the result tells
// whether the table held one.
BOOL DeleteObject(HGDIOBJ handle) { return isStock(handle) || objects().take(handle) != nullptr; }

static HFONT createDefaultFont(int pitch) {
    LOGFONTA font{};
    font.lfHeight = -11;
    font.lfWeight = 400;
    font.lfPitchAndFamily = static_cast<BYTE>(pitch);
    return CreateFontIndirectA(&font);
}

static HGDIOBJ createStockObject(int which) {
    switch (which) {
    case WHITE_BRUSH:
        return CreateSolidBrush(0xFFFFFF);
    case BLACK_PEN:
        return CreatePen(PS_SOLID, 1, 0);
    case DEFAULT_GUI_FONT:
        return createDefaultFont(VARIABLE_PITCH);
    case ANSI_FIXED_FONT:
        return createDefaultFont(FIXED_PITCH);
    case SMALLEST_BITMAP:
        return addObject(std::make_shared<Bitmap>(std::make_shared<Surface>(1, 1)));
    }
    SetLastError(ERROR_INVALID_PARAMETER);
    return 0;
}

HGDIOBJ GetStockObject(int which) {
    HGDIOBJ& handle = stock()[which];
    // Made on first request, then kept, so later calls get the same handle. An unknown number
    // leaves 0 in the map, so asking again fails again and sets the error anew.
    if (!handle) handle = createStockObject(which);
    return handle;
}

HPEN CreatePen(int, int, COLORREF color) { return addObject(std::make_shared<Pen>(Pen{pixelOf(color)})); }

HBRUSH CreateSolidBrush(COLORREF color) {
    return addObject(std::make_shared<Brush>(Brush{pixelOf(color), nullptr}));
}

HBRUSH CreateHatchBrush(int hatch, COLORREF color) {
    // Eight rows of eight pixels each: lines across, down, falling, rising, crossed, crossed slantwise.
    static constexpr BYTE hatches[][8] = {{0, 0, 0, 0xFF, 0, 0, 0, 0},
                                          {0x10, 0x10, 0x10, 0x10, 0x10, 0x10, 0x10, 0x10},
                                          {0x80, 0x40, 0x20, 0x10, 0x08, 0x04, 0x02, 0x01},
                                          {0x01, 0x02, 0x04, 0x08, 0x10, 0x20, 0x40, 0x80},
                                          {0x10, 0x10, 0x10, 0xFF, 0x10, 0x10, 0x10, 0x10},
                                          {0x81, 0x42, 0x24, 0x18, 0x18, 0x24, 0x42, 0x81}};
    if (hatch < 0 || hatch >= int(std::size(hatches))) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return 0;
    }
    auto pattern = std::make_shared<Surface>(8, 8);
    // The shift binds before the &, so the top bit is the leftmost pixel: 0x40 in row 1 of hatch 2
    // colours only x = 1. No colour can be mistaken for patternGap, because pixelOf leaves the top
    // byte 0.
    for (int y = 0; y < 8; ++y)
        for (int x = 0; x < 8; ++x)
            pattern->row(y)[x] = hatches[hatch][y] & 0x80 >> x ? pixelOf(color) : patternGap;
    return addObject(std::make_shared<Brush>(Brush{0, pattern}));
}

HBRUSH CreatePatternBrush(HBITMAP bitmap) {
    auto source = findObject<Bitmap>(bitmap);
    if (!source) return 0;
    const Surface& picture = *source->picture;
    // The brush owns a copy, so drawing into the bitmap later does not change it. Copying
    // everything at once relies on rows that follow each other without gaps.
    auto copy = std::make_shared<Surface>(picture.width, picture.height);
    std::copy_n(picture.pixels, std::size_t(picture.width) * picture.height, copy->pixels);
    return addObject(std::make_shared<Brush>(Brush{0, copy}));
}
