/*
 * Keeps icons and cursors in one table of handles and draws them, scaled, on a device context. A
 * picture comes from a pair of bitmaps or from a module's resources, and is stored as pixels with
 * the opacity in the highest byte. Both ways of drawing find the picture by its handle, work out
 * the area in pixels and let overEach pair each pixel of the surface with one of the picture; they
 * differ only in how they blend the two.
 */
#include <algorithm>

#include "platform/canvas.h"
#include "platform/desktop.h"
#include "platform/drawing/context.h"
#include "platform/drawing/resources.h"
#include "platform/handles.h"

static HandleTable<IconPicture>& icons() {
    static auto& table = *new HandleTable<IconPicture>; // never destroyed: icons are still freed at exit
    return table;
}

static HICON addIcon(IconPicture picture) {
    return icons().add(std::make_unique<IconPicture>(std::move(picture)));
}

// The system's cursors have their own numbers (IDC_ARROW...) as handles.
static bool isSystemCursor(HICON icon) { return icon >= IDC_ARROW && icon <= IDC_HAND; }

// Returns a copy, which stays valid after the icon is destroyed. An unknown handle gives an empty
// picture.
IconPicture pictureOf(HICON icon) {
    if (isSystemCursor(icon)) return {.systemCursor = int(icon)};
    const IconPicture* picture = icons().find(icon);
    return picture ? *picture : IconPicture();
}

HICON CreateIconIndirect(ICONINFO* info) {
    // The info is read for the colour bitmap only if the mask was found, so a null info ends at
    // the test below.
    auto mask = info ? findObject<Bitmap>(info->hbmMask) : nullptr;
    auto color = mask ? findObject<Bitmap>(info->hbmColor) : nullptr;
    if (!color) return 0;
    const Surface &masked = *mask->picture, &colors = *color->picture;
    if (masked.width != colors.width || masked.height != colors.height) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return 0;
    }
    IconPicture picture{.width = colors.width, .height = colors.height};
    // Only a cursor takes over the hotspot; an icon keeps the default.
    if (!info->fIcon) {
        picture.hotspotX = int(info->xHotspot);
        picture.hotspotY = int(info->yHotspot);
    }
    // A set mask bit makes the pixel fully transparent, a clear one fully opaque: colour 0x102030
    // becomes 0xFF102030. The pixels are copied, so the caller may change or delete both bitmaps
    // afterwards.
    for (int i = 0; i < colors.width * colors.height; ++i)
        picture.pixels.push_back(masked.pixels[i] ? 0 : 0xFF000000 | colors.pixels[i]);
    return addIcon(std::move(picture));
}

BOOL DestroyIcon(HICON icon) { return icons().take(icon) != nullptr; }

// System cursors are not in the table: destroying one succeeds and does nothing.
BOOL DestroyCursor(HCURSOR cursor) { return isSystemCursor(cursor) || DestroyIcon(cursor); }

// The size asked for is ignored. Of several pictures with the same number, the smallest is the icon and the
// others are its larger forms.
HANDLE LoadImageA(HMODULE module, UINT number, UINT kind, int, int, UINT) {
    std::vector<IconPicture> forms;
    for (const IconResource& icon :
         kind == IMAGE_ICON ? resourcesOf(module).icons : resourcesOf(module).cursors)
        if (icon.number == int(number))
            forms.push_back({.width = icon.width,
                             .height = icon.height,
                             .hotspotX = icon.hotspotX,
                             .hotspotY = icon.hotspotY,
                             .pixels = {icon.pixels, icon.pixels + icon.width * icon.height}});
    if (forms.empty()) {
        SetLastError(ERROR_RESOURCE_NAME_NOT_FOUND);
        return 0;
    }
    // The order puts the smallest form first and leaves the larger ones sorted by rising width.
    std::ranges::sort(forms, {}, &IconPicture::width);
    IconPicture smallest = std::move(forms.front());
    smallest.larger.assign(forms.begin() + 1, forms.end());
    return addIcon(std::move(smallest));
}

// Drawing

// Calls draw(pixel below, source position) for each pixel that the picture covers when it is drawn at this
// size.
template<class Draw>
static void overEach(Context& context, const RECT& area, const IconPicture& picture, Draw draw) {
    // A size of zero never reaches the divisions below, because paint makes no calls for an empty
    // area.
    const int width = area.right - area.left, height = area.bottom - area.top;
    context.paint(area, [&](std::uint32_t* first, int left, int y, int count) {
        // Measured from the top of the whole area, not of the clipped part, so a partly hidden
        // icon keeps its scale and place. With 16 rows drawn 32 high, row 5 shows source row 5 *
        // 16 / 32 = 2.
        const int sourceY = (y - area.top) * picture.height / height;
        for (int i = 0; i < count; ++i)
            draw(first[i], (left + i - area.left) * picture.width / width, sourceY);
    });
}

// A width or height of zero stands for the picture's own, each independently of the other.
static RECT place(Context& context, int x, int y, int width, int height, const IconPicture& picture) {
    const POINT at = context.toPixels(x, y);
    return {at.x, at.y, at.x + (width ? width : picture.width), at.y + (height ? height : picture.height)};
}

BOOL DrawIconEx(HDC handle, int x, int y, HICON icon, int width, int height, UINT, HBRUSH, UINT) {
    Context* context = findContext(handle);
    const IconPicture* picture = context ? icons().find(icon) : nullptr;
    // Negative sizes are refused, while zero is left for place to replace.
    if (!picture || width < 0 || height < 0) return false;
    overEach(*context, place(*context, x, y, width, height, *picture), *picture,
             [&](std::uint32_t& pixel, int column, int row) {
                 const std::uint32_t color = picture->pixels[std::size_t(row * picture->width + column)];
                 // The highest byte is the opacity: 0 leaves the pixel below as it is, 255
                 // replaces it.
                 pixel = blend(pixel, color & 0xFFFFFF, color >> 24);
             });
    return true;
}

// How strongly a pixel shows in the disabled icon (0 to 255): its darkness, weighted by its opacity.
static unsigned inkAt(const IconPicture& picture, int x, int y) {
    // DrawStateA also asks for the neighbour up and to the left, which does not exist for the
    // first row and column. The other two edges need no test, as it never asks beyond them.
    if (x < 0 || y < 0) return 0;
    const std::uint32_t color = picture.pixels[std::size_t(y * picture.width + x)];
    // Green counts most and blue least; the weights 3, 6 and 1 add up to 10, so white gives 255.
    const unsigned light = ((color >> 16 & 0xFF) * 3 + (color >> 8 & 0xFF) * 6 + (color & 0xFF)) / 10;
    // Dividing by 160 instead of 255 strengthens the ink, hence the limit. Opaque mid grey (128)
    // gives 255 * 127 / 160 = 202, and opaque black would give 406 but stops at 255.
    return std::min(255u, (color >> 24) * (255 - light) / 160);
}

// Draws an icon as disabled: its dark parts look engraved in the background, lit from the top left.
BOOL DrawStateA(HDC handle, HBRUSH, void*, LPARAM icon, WPARAM, int x, int y, int width, int height,
                UINT flags) {
    // No other kind of picture or state is drawn.
    if (flags != (DST_ICON | DSS_DISABLED)) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return false;
    }
    Context* context = findContext(handle);
    const IconPicture* picture = context ? icons().find(static_cast<HICON>(icon)) : nullptr;
    if (!picture || width < 0 || height < 0) return false;
    const std::uint32_t light = pixelOf(GetSysColor(COLOR_BTNHIGHLIGHT));
    const std::uint32_t dark = pixelOf(GetSysColor(COLOR_BTNSHADOW));
    overEach(*context, place(*context, x, y, width, height, *picture), *picture,
             [&](std::uint32_t& pixel, int column, int row) {
                 // The highlight is the same shape moved one source pixel down and to the right.
                 // It must come first: the shadow then covers it where they overlap, and light
                 // remains only along the lower right edges.
                 pixel = blend(pixel, light, inkAt(*picture, column - 1, row - 1));
                 pixel = blend(pixel, dark, inkAt(*picture, column, row));
             });
    return true;
}
