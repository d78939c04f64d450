// What windows draw most, beside cairo's image surface on the same work.

#include <benchmark/benchmark.h>
#include <cairo.h>

#include <string>
#include <vector>

#include "platform/canvas.h"

namespace {

// Times the platform's drawing calls and cairo's on three jobs: filling the cells of a table,
// writing a page of text and copying a square. Each job is a pair of benchmarks with the same
// geometry, one on a Buffer and one on a CairoBuffer. Pens, fonts and surfaces are prepared before
// the timed loop, so mostly the drawing itself is measured.
constexpr int width = 1024, height = 768, rowHeight = 15;

// Windows draw into a buffer in memory, which then goes to the screen in one copy.
class Buffer {
public:
    // The bitmap is made from the context, so context has to stay declared before bitmap: members
    // are initialised in the order of their declaration.
    Buffer() : context(CreateCompatibleDC(0)), bitmap(CreateCompatibleBitmap(context, width, height)) {
        SelectObject(context, bitmap);
        // Text leaves the background alone, as cairo's glyphs do.
        SetBkMode(context, TRANSPARENT);
    }
    ~Buffer() {
        // The context goes first, because the bitmap is still selected into it.
        DeleteDC(context);
        DeleteObject(bitmap);
    }
    const HDC context;

private:
    const HBITMAP bitmap;
};

class CairoBuffer {
public:
    // The context is created from the surface, so surface has to be declared first. The destructor
    // releases them in reverse.
    CairoBuffer()
        : surface(cairo_image_surface_create(CAIRO_FORMAT_RGB24, width, height)),
          context(cairo_create(surface)) {}
    ~CairoBuffer() {
        cairo_destroy(context);
        cairo_surface_destroy(surface);
    }
    cairo_surface_t* const surface;
    cairo_t* const context;
};

// The cells of a table
template<class Draw> void eachCell(Draw draw) {
    // Makes 52 rows of 16 cells, 832 in all. The last row starts at 765 and reaches below the
    // picture, so it is clipped.
    for (int y = 0; y < height; y += rowHeight)
        for (int x = 0; x < width; x += 64) draw(x, y, 63, rowHeight - 1);
}

void fillRectangles(benchmark::State& state) {
    Buffer buffer;
    // The colour has blue in the high byte: red 0xD4, green 0xD0, blue 0xC8. Divided by 255 they
    // give the 0.83, 0.82 and 0.78 of the cairo version.
    HBRUSH brush = CreateSolidBrush(0xC8D0D4);
    for (auto _ : state)
        eachCell([&](int x, int y, int w, int h) {
            RECT cell{x, y, x + w, y + h};
            FillRect(buffer.context, &cell, brush);
        });
    DeleteObject(brush);
}

void fillRectanglesWithCairo(benchmark::State& state) {
    CairoBuffer buffer;
    cairo_set_source_rgb(buffer.context, 0.83, 0.82, 0.78);
    for (auto _ : state)
        eachCell([&](int x, int y, int w, int h) {
            cairo_rectangle(buffer.context, x, y, w, h);
            // Filling also clears the path, so each cell is filled by itself, as with FillRect.
            cairo_fill(buffer.context);
        });
}

// A page of text in the interface font
const std::string line =
    "192.0.2.1/24  ether1-uplink  running, slave  00:00:5E:1F:65:E9  Default route to the provider";

void drawText(benchmark::State& state) {
    Buffer buffer;
    for (auto _ : state)
        for (int y = 0; y + rowHeight <= height; y += rowHeight)
            TextOutA(buffer.context, 4, y, line.data(), int(line.size()));
    // The loop draws whole rows only, 768 / 15 = 51 of them, so this counts the characters really
    // drawn.
    state.SetItemsProcessed(state.iterations() * long(line.size()) * (height / rowHeight));
}

void drawTextWithCairo(benchmark::State& state) {
    CairoBuffer buffer;
    cairo_select_font_face(buffer.context, "DejaVu Sans Condensed", CAIRO_FONT_SLANT_NORMAL,
                           CAIRO_FONT_WEIGHT_NORMAL);
    cairo_set_font_size(buffer.context, 11);
    // The quickest way with cairo: the glyphs are looked up and placed beforehand.
    cairo_glyph_t* glyphs = nullptr;
    int count = 0;
    // With glyphs null, cairo allocates the array itself, hence cairo_glyph_free below.
    cairo_scaled_font_text_to_glyphs(cairo_get_scaled_font(buffer.context), 4, 0, line.data(),
                                     int(line.size()), &glyphs, &count, nullptr, nullptr, nullptr);
    for (auto _ : state)
        for (int y = 0; y + rowHeight <= height; y += rowHeight) {
            // Only the height changes from row to row. Cairo places glyphs by their baseline,
            // while TextOutA takes the top of the text, hence the 11.
            for (int i = 0; i < count; ++i) glyphs[i].y = y + 11;
            cairo_show_glyphs(buffer.context, glyphs, count);
        }
    cairo_glyph_free(glyphs);
    state.SetItemsProcessed(state.iterations() * long(line.size()) * (height / rowHeight));
}

// Copying parts of one picture to another
void copyRectangles(benchmark::State& state) {
    Buffer from, to;
    const int size = int(state.range(0));
    for (auto _ : state) BitBlt(to.context, 10, 20, size, size, from.context, 40, 30, SRCCOPY);
    // Four bytes a pixel: a side of 600 makes 1,440,000 bytes per copy.
    state.SetBytesProcessed(state.iterations() * size * size * 4);
}

void copyRectanglesWithCairo(benchmark::State& state) {
    CairoBuffer from, to;
    const int size = int(state.range(0));
    // Replaces the pixels instead of blending them, like SRCCOPY.
    cairo_set_operator(to.context, CAIRO_OPERATOR_SOURCE);
    for (auto _ : state) {
        // The offset is where the source's origin falls: at (-30, -10), its pixel (40, 30) lands
        // on (10, 20), as in the BitBlt above.
        cairo_set_source_surface(to.context, from.surface, 10 - 40, 20 - 30);
        cairo_rectangle(to.context, 10, 20, size, size);
        cairo_fill(to.context);
    }
    state.SetBytesProcessed(state.iterations() * size * size * 4);
}

BENCHMARK(fillRectangles)->Unit(benchmark::kMicrosecond);
BENCHMARK(fillRectanglesWithCairo)->Unit(benchmark::kMicrosecond);
BENCHMARK(drawText)->Unit(benchmark::kMicrosecond);
BENCHMARK(drawTextWithCairo)->Unit(benchmark::kMicrosecond);
BENCHMARK(copyRectangles)->Arg(16)->Arg(600);
BENCHMARK(copyRectanglesWithCairo)->Arg(16)->Arg(600);

} // namespace
