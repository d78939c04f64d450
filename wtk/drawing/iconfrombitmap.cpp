#include <algorithm>
#include <array>
#include <cstring>

#include "base/log.h"
#include "base/map.h"
#include "base/reference.h"
#include "base/vector.h"
#include "platform/desktop.h"
#include "platform/drawing.h"
#include "wtk/drawing/drawingobjects.h"

// Turns a bitmap that is painted in the standard greys into an icon in the colours of the desktop's scheme.

namespace {

constexpr RGBQUAD transparentKey{0xC0, 0xC0, 0xFF, 0};
constexpr int maximumColors = 256;

// A BITMAPINFO with room for the whole colour table.
struct Palette {
    BITMAPINFOHEADER header;
    RGBQUAD colors[maximumColors];

    const BITMAPINFO* info() const { return reinterpret_cast<const BITMAPINFO*>(this); }
};

// A bitmap resource: header, colour table, and rows from the bottom up, padded to four bytes.
struct Picture {
    Palette palette{};
    int colorCount = 0;
    const BYTE* pixels = nullptr;

    int width() const { return palette.header.biWidth; }
    int height() const { return palette.header.biHeight; }
    bool isWide() const { return palette.header.biBitCount == 8; }

    int colorAt(int x, int y) const {
        const int rowBytes = ((isWide() ? width() : (width() + 1) / 2) + 3) & ~3;
        const BYTE* row = pixels + std::size_t(height() - 1 - y) * rowBytes;
        if (isWide()) return row[x];
        return x % 2 ? row[x / 2] & 0xF : row[x / 2] >> 4;
    }
};

bool operator==(const RGBQUAD& a, const RGBQUAD& b) { return std::memcmp(&a, &b, sizeof a) == 0; }

const void* lockBitmap(HMODULE module, int id) {
    const HRSRC found = FindResourceA(module, WORD(id), RT_BITMAP);
    if (!found) {
        cout << "ERROR: Bitmap not found id=" << id << ", error=" << GetLastError() << endl;
        return nullptr;
    }
    const HGLOBAL_RESOURCE loaded = LoadResource(module, found);
    if (!loaded) {
        cout << "ERROR: LoadResource failed error=" << GetLastError() << endl;
        return nullptr;
    }
    const void* data = LockResource(loaded);
    if (!data) cout << "ERROR: could not lock bitmap error=" << GetLastError() << endl;
    return data;
}

bool readPicture(HMODULE module, int id, Picture& picture) {
    const auto* data = static_cast<const BYTE*>(lockBitmap(module, id));
    if (!data) return false;
    BITMAPINFOHEADER& header = picture.palette.header;
    std::memcpy(&header, data, sizeof header);
    const int mostColors = header.biBitCount == 8 ? 256 : 16;
    picture.colorCount = header.biClrUsed ? header.biClrUsed : mostColors;
    const bool known = header.biPlanes == 1 && (header.biBitCount == 4 || header.biBitCount == 8) &&
                       header.biCompression == BI_RGB && header.biHeight > 0 &&
                       header.biClrUsed <= unsigned(mostColors);
    if (!known) {
        cout << "ERROR: bad bmp format id=" << id << endl;
        cout << "biPlanes=" << unsigned(header.biPlanes) << ", biBitCount=" << unsigned(header.biBitCount)
             << ", biCompression=" << header.biCompression << endl;
        return false;
    }
    const BYTE* table = data + header.biSize;
    header.biSize = sizeof header;
    std::memcpy(picture.palette.colors, table, picture.colorCount * sizeof(RGBQUAD));
    picture.pixels = table + picture.colorCount * sizeof(RGBQUAD);
    return true;
}

RGBQUAD systemColor(int index) {
    const COLORREF color = GetSysColor(index);
    return {BYTE(color >> 16), BYTE(color >> 8), BYTE(color), 0};
}

RGBQUAD toScheme(const RGBQUAD& color) {
    static constexpr struct {
        RGBQUAD painted;
        int index;
    } schemeColors[] = {{{0, 0, 0, 0}, COLOR_WINDOWTEXT},
                        {{64, 64, 64, 0}, COLOR_3DDKSHADOW},
                        {{128, 128, 128, 0}, COLOR_BTNSHADOW},
                        {{255, 255, 255, 0}, COLOR_WINDOW}};
    if (color == transparentKey) return {}; // pixels that the mask makes transparent are black
    for (const auto& known : schemeColors)
        if (color == known.painted) return systemColor(known.index);

    const RGBQUAD light = systemColor(COLOR_3DLIGHT);
    const auto scale = [](int channel, int lightChannel) {
        return BYTE(std::min(255, channel * lightChannel / 192));
    };
    return {scale(color.rgbBlue, light.rgbBlue), scale(color.rgbGreen, light.rgbGreen),
            scale(color.rgbRed, light.rgbRed), 0};
}

int findTransparentColor(const Picture& picture) {
    for (int i = 0; i < picture.colorCount; ++i)
        if (picture.palette.colors[i] == transparentKey) return i;
    return 0;
}

IBitmap* createColorBitmap(const Picture& picture) {
    Palette recolored = picture.palette;
    for (int i = 0; i < picture.colorCount; ++i) recolored.colors[i] = toScheme(picture.palette.colors[i]);
    const HDC screen = GetDC(0);
    if (!screen) {
        cout << "ERROR: loadIconFromBitmap could not get ScreenDC" << endl;
        return nullptr;
    }
    const HBITMAP bitmap =
        CreateDIBitmap(screen, &recolored.header, CBM_INIT, picture.pixels, recolored.info(), DIB_RGB_COLORS);
    ReleaseDC(0, screen);
    if (bitmap) return createBitmap(bitmap);
    cout << "ERROR: CreateDIBitmap failed" << endl;
    return nullptr;
}

// One bit a pixel, 1 for a transparent pixel, in rows of whole 16-bit words.
IBitmap* createMaskBitmap(const Picture& picture) {
    const int transparent = findTransparentColor(picture);
    const int rowBytes = (picture.width() + 15) / 16 * 2;
    vector<unsigned char> mask(rowBytes * picture.height());
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            if (picture.colorAt(x, y) == transparent) mask[y * rowBytes + x / 8] |= 0x80 >> x % 8;
    const HBITMAP bitmap = CreateBitmap(picture.width(), picture.height(), 1, 1, mask.begin());
    if (bitmap) return createBitmap(bitmap);
    cout << "ERROR: CreateMaskBitmap failed" << endl;
    return nullptr;
}

} // namespace

IIcon* loadIconFromBitmap(HMODULE module, int id) {
    Picture picture;
    if (!readPicture(module, id, picture)) return nullptr;
    const Reference<IBitmap> colors = createColorBitmap(picture);
    if (!colors) return nullptr;
    const Reference<IBitmap> mask = createMaskBitmap(picture);
    if (!mask) return nullptr;
    ICONINFO description{true, 0, 0, mask->getHandle(), colors->getHandle()};
    if (const HICON icon = CreateIconIndirect(&description)) return new IIcon(icon);
    cout << "ERROR: CreateIconIndirect failed error=" << GetLastError() << endl;
    return nullptr;
}

// These icons don't depend on the desktop's scheme, and last to the end of the process.
IIcon* getLibraryIcon(int id) {
    static auto& icons = *new map<int, Reference<IIcon>>;
    Reference<IIcon>& icon = icons[id];
    if (!icon) icon = loadIcon(getModule(), id);
    return icon;
}

// These icons are made again when the desktop's scheme has changed.
IIcon* getBitmapIcon(int id) {
    static auto& icons = *new map<int, Reference<IIcon>>;
    static std::array<COLORREF, 5> madeFor;
    const std::array scheme{GetSysColor(COLOR_WINDOWTEXT), GetSysColor(COLOR_3DDKSHADOW),
                            GetSysColor(COLOR_BTNSHADOW), GetSysColor(COLOR_WINDOW),
                            GetSysColor(COLOR_3DLIGHT)};
    if (madeFor != scheme) icons.clear();
    madeFor = scheme;
    Reference<IIcon>& icon = icons[id];
    if (!icon) icon = loadIconFromBitmap(getModule(), id);
    return icon;
}
