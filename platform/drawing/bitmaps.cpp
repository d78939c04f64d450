#include <sanitizer/asan_interface.h>

#include "platform/drawing/context.h"
#include "platform/testing.h"

constexpr int largestSide = 32767; // keeps every size within 32 bits

namespace {

// Every paint of a table or a frame makes a large bitmap and drops it, and memory that the system has to hand
// out afresh costs more than the painting. So each large bitmap reuses the memory of a bitmap that was
// dropped before. The spare memory is poisoned, so that the address sanitizer still catches any use of it.
class LargePicture : public Surface {
public:
    static constexpr int fewestPixels = 128 * 128;

    LargePicture(int width, int height) : Surface(width, height, nullptr) {
        const std::size_t count = std::size_t(width) * height;
        if (spare().count >= count)
            memory = std::exchange(spare(), {});
        else
            memory = {std::make_unique_for_overwrite<std::uint32_t[]>(count), count};
        pixels = memory.pixels.get();
        ASAN_UNPOISON_MEMORY_REGION(pixels, count * sizeof *pixels);
        std::memset(pixels, 0, count * sizeof *pixels);
    }
    ~LargePicture() override {
        ASAN_POISON_MEMORY_REGION(pixels, sizeof *pixels * width * height);
        if (memory.count > spare().count) spare() = std::move(memory);
    }

private:
    struct Memory {
        std::unique_ptr<std::uint32_t[]> pixels;
        std::size_t count = 0;
    };
    static Memory& spare() {
        static Memory& kept = *new Memory; // never destroyed: bitmaps are still freed at exit
        return kept;
    }

    Memory memory;
};

} // namespace

static HBITMAP addBitmap(int width, int height) {
    if (width < 0 || height < 0 || width > largestSide || height > largestSide) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return 0;
    }
    if (!width || !height) width = height = 1;
    const bool large = width * height >= LargePicture::fewestPixels;
    return addObject(std::make_shared<Bitmap>(large ? std::make_shared<LargePicture>(width, height)
                                                    : std::make_shared<Surface>(width, height)));
}

HBITMAP CreateCompatibleBitmap(HDC context, int width, int height) {
    if (testdesk::takeFailure("CreateCompatibleBitmap") || !findContext(context)) return 0;
    return addBitmap(width, height);
}

// Makes only masks: one bit for each pixel, rows padded to two bytes, the leftmost pixel in the highest bit.
HBITMAP CreateBitmap(int width, int height, UINT planes, UINT bitsPerPixel, const void* bits) {
    if (planes != 1 || bitsPerPixel != 1 || width <= 0 || height <= 0) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return 0;
    }
    HBITMAP bitmap = addBitmap(width, height);
    if (!bitmap || !bits) return bitmap;
    Surface& picture = *findObject<Bitmap>(bitmap)->picture;
    const int rowBytes = (width + 15) / 16 * 2;
    for (int y = 0; y < height; ++y) {
        auto row = static_cast<const BYTE*>(bits) + std::size_t(y) * rowBytes;
        for (int x = 0; x < width; ++x) picture.row(y)[x] = row[x / 8] & 0x80 >> x % 8 ? 0xFFFFFF : 0;
    }
    return bitmap;
}

static std::uint32_t pixelOf(RGBQUAD color) {
    return std::uint32_t(color.rgbRed) << 16 | color.rgbGreen << 8 | color.rgbBlue;
}

// Rows lie from the bottom up, padded to four bytes: colour indices of 4 or 8 bits, or blue, green, red.
HBITMAP CreateDIBitmap(HDC context, const BITMAPINFOHEADER* header, DWORD init, const void* bits,
                       const BITMAPINFO* format, UINT use) {
    if (!findContext(context)) return 0;
    const int depth = format ? format->bmiHeader.biBitCount : 0;
    if (!header || use != DIB_RGB_COLORS || header->biWidth <= 0 || header->biHeight <= 0 ||
        ((init & CBM_INIT) && (!bits || (depth != 4 && depth != 8 && depth != 24)))) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return 0;
    }
    const int width = header->biWidth, height = header->biHeight;
    HBITMAP bitmap = addBitmap(width, height);
    if (!bitmap || !(init & CBM_INIT)) return bitmap;

    const RGBQUAD* colors = format->bmiColors;
    const int colorCount = depth == 24                   ? 0
                           : format->bmiHeader.biClrUsed ? int(format->bmiHeader.biClrUsed)
                                                         : 1 << depth;
    auto color = [&](int index) { return index < colorCount ? pixelOf(colors[index]) : 0; };
    Surface& picture = *findObject<Bitmap>(bitmap)->picture;
    const std::size_t rowBytes = (std::size_t(width) * depth + 31) / 32 * 4;
    for (int y = 0; y < height; ++y) {
        auto source = static_cast<const BYTE*>(bits) + (height - 1 - y) * rowBytes;
        std::uint32_t* row = picture.row(y);
        for (int x = 0; x < width; ++x)
            if (depth == 24)
                row[x] = pixelOf(RGBQUAD{source[3 * x], source[3 * x + 1], source[3 * x + 2], 0});
            else if (depth == 8)
                row[x] = color(source[x]);
            else
                row[x] = color(x % 2 ? source[x / 2] & 15 : source[x / 2] >> 4);
    }
    return bitmap;
}

// Fills in only the header and never copies pixels: callers ask for nothing but the bitmap's size.
int GetDIBits(HDC, HBITMAP bitmap, UINT, UINT, void* bits, BITMAPINFO* format, UINT) {
    auto found = findObject<Bitmap>(bitmap);
    if (!found) return 0;
    if (bits || !format || format->bmiHeader.biSize != sizeof(BITMAPINFOHEADER)) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return 0;
    }
    const Surface& picture = *found->picture;
    format->bmiHeader = {.biSize = sizeof(BITMAPINFOHEADER),
                         .biWidth = picture.width,
                         .biHeight = picture.height,
                         .biPlanes = 1,
                         .biBitCount = 32,
                         .biCompression = BI_RGB,
                         .biSizeImage = DWORD(picture.width) * DWORD(picture.height) * 4,
                         .biXPelsPerMeter = 0,
                         .biYPelsPerMeter = 0,
                         .biClrUsed = 0,
                         .biClrImportant = 0};
    return 1;
}
