// Turns the pictures of this folder into C++ arrays, which the library then holds as its `thisModule`:
//     compiler OUTPUT.cpp FILE...
// README.md beside this file tells what the files look like. An SVG drawing arrives here as the PNG file
// that the build has rendered from it.

#include <png.h>

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <sstream>
#include <string>
#include <vector>

using Pixel = std::uint32_t; // 0xAARRGGBB

constexpr Pixel transparent = 0, keyColor = 0xFFFFC0C0;

// Rows lie one after another from the top, so pixels holds width * height values. A PNG leaves the
// hotspot at 0, 0, and read() fills in the number last.
struct Picture {
    int number = 0, width = 0, height = 0, hotspotX = 0, hotspotY = 0;
    std::vector<Pixel> pixels{};
    Pixel at(int x, int y) const { return pixels[std::size_t(y) * std::size_t(width) + std::size_t(x)]; }
};

[[noreturn]] static void fail(const std::string& path, const std::string& why) {
    std::cerr << path << ": " << why << '\n';
    std::exit(1);
}

// libpng's simplified reader works in two steps: the first learns the size, the second converts
// the pixels. The format and the buffer have to be settled in between.
static Picture readPng(const std::string& path) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_file(&image, path.c_str())) fail(path, image.message);
    // Bytes in the order blue, green, red, alpha read as 0xAARRGGBB on a little-endian machine,
    // which is what Pixel expects.
    image.format = PNG_FORMAT_BGRA;
    Picture picture{.width = int(image.width), .height = int(image.height)};
    picture.pixels.resize(std::size_t(image.width) * image.height);
    if (!png_image_finish_read(&image, nullptr, picture.pixels.data(), 0, nullptr)) fail(path, image.message);
    return picture;
}

static Pixel color(int red, int green, int blue) {
    return 0xFF000000 | Pixel(red) << 16 | Pixel(green) << 8 | Pixel(blue);
}

// Declared early because the readers call each other in a circle: readText() asks findIcon() for
// the icon behind a disabled form, and that goes through read() back to readText(). Such a chain
// must end at a file with pixels of its own.
static Picture findIcon(int number, const std::vector<std::string>& files);
static Picture disabledForm(const Picture& icon);

// Goes line by line, so a letter's colour must be set above the first row that uses it; a later
// change leaves earlier rows as they are.
static Picture readText(const std::string& path, const std::vector<std::string>& files) {
    std::map<char, Pixel> colors{{'.', transparent},          {'#', color(0, 0, 0)},
                                 {'d', color(64, 64, 64)},    {'s', color(128, 128, 128)},
                                 {'f', color(192, 192, 192)}, {'w', color(255, 255, 255)}};
    Picture picture;
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        std::istringstream words(line);
        std::string first, second;
        words >> first >> second;
        if (first.empty() || first == "//") continue;
        // Ends the reading at once: rows and a hotspot given above are dropped, and the hotspot
        // comes from the icon named.
        if (first == "disabled") return disabledForm(findIcon(std::atoi(second.c_str()), files));
        if (first == "hotspot") {
            picture.hotspotX = std::atoi(second.c_str());
            words >> picture.hotspotY;
        } else if (second == "=") {
            int red = 0, green = 0, blue = 0;
            words >> red >> green >> blue;
            colors[first[0]] = color(red, green, blue);
        } else {
            // The first row meets height 0 and sets the width unchecked; each later row must match
            // it. A space at the end of a line counts as part of the row.
            if (picture.height++ && int(line.size()) != picture.width)
                fail(path, "rows of different lengths");
            picture.width = int(line.size());
            for (char letter : line) {
                if (!colors.contains(letter)) fail(path, std::string("no colour for \"") + letter + '"');
                picture.pixels.push_back(colors[letter]);
            }
        }
    }
    if (picture.pixels.empty()) fail(path, "no picture");
    return picture;
}

// An icon's disabled look: its dark parts in the shadow's grey, with white along their lower right edges.
static Picture disabledForm(const Picture& icon) {
    auto isInk = [&](int x, int y) {
        if (x < 0 || y < 0) return false;
        const Pixel pixel = icon.at(x, y);
        // Weighted brightness from 0 to 255: pure red gives 255 * 3 / 10 = 76 and is ink, pure
        // green gives 153 and is not.
        const int light = int((pixel >> 16 & 0xFF) * 3 + (pixel >> 8 & 0xFF) * 6 + (pixel & 0xFF)) / 10;
        return pixel >> 31 && light < 128;
    };
    // The copy brings size and hotspot; every pixel is then replaced. Ink is looked up in icon, so
    // finished pixels do not affect later ones. A lone dark pixel at 3, 3 turns grey and puts
    // white at 4, 4.
    Picture picture = icon;
    for (int y = 0; y < icon.height; ++y)
        for (int x = 0; x < icon.width; ++x)
            picture.pixels[std::size_t(y * icon.width + x)] = isInk(x, y)           ? color(128, 128, 128)
                                                              : isInk(x - 1, y - 1) ? color(255, 255, 255)
                                                                                    : transparent;
    return picture;
}

static Picture read(const std::filesystem::path& path, const std::vector<std::string>& files);

static Picture findIcon(int number, const std::vector<std::string>& files) {
    for (const std::filesystem::path path : files)
        if (path.parent_path().filename() == "icons" && std::atoi(path.filename().c_str()) == number)
            return read(path, files);
    fail("icons", "no icon " + std::to_string(number));
}

static Picture read(const std::filesystem::path& path, const std::vector<std::string>& files) {
    Picture picture = path.extension() == ".png" ? readPng(path) : readText(path, files);
    // Set after reading, because a disabled form is a copy that still carries the number of its
    // source icon.
    picture.number = std::atoi(path.filename().c_str());
    if (picture.number <= 0) fail(path, "the name must start with the picture's number");
    return picture;
}

// The bytes of a bitmap: header, colours, rows from the bottom up.
class BitmapData {
public:
    // The steps build on each other: shown gives the palette, the palette gives the depth, and
    // header, colours and rows need both.
    explicit BitmapData(const Picture& picture) : picture(picture) {
        // A pixel that is more than half opaque keeps its colour. The others get the key colour, which the
        // program treats as transparent.
        for (Pixel pixel : picture.pixels) shown.push_back(pixel >> 31 ? pixel | 0xFF000000 : keyColor);
        for (Pixel pixel : shown)
            if (std::find(palette.begin(), palette.end(), pixel) == palette.end()) palette.push_back(pixel);
        // 16 colours still fit 4 bits, 17 need 8, and 257 need 24. The key colour counts as one of
        // them where it occurs.
        depth = palette.size() <= 16 ? 4 : palette.size() <= 256 ? 8 : 24;
        // With 24 bits the pixels hold their colours themselves; the empty palette also makes the
        // header say 0 colours.
        if (depth == 24) palette.clear();
        writeHeader();
        for (Pixel pixel : palette) put(pixel & 0xFFFFFF, 4);
        for (int y = picture.height - 1; y >= 0; --y) writeRow(y);
    }
    std::vector<std::uint8_t> bytes;

private:
    // Lowest byte first, and what lies above size is dropped: put(pixel, 3) writes blue, green and
    // red and leaves out alpha.
    void put(std::uint32_t value, int size) {
        for (; size--; value >>= 8) bytes.push_back(std::uint8_t(value));
    }
    void writeHeader() {
        put(40, 4);
        put(std::uint32_t(picture.width), 4);
        put(std::uint32_t(picture.height), 4);
        put(1, 2);
        put(std::uint32_t(depth), 2);
        for (std::uint32_t rest : {0, 0, 0, 0, int(palette.size()), 0}) put(rest, 4);
    }
    void writeRow(int y) {
        int held = 0; // the left half of a byte that two pixels share
        for (int x = 0; x < picture.width; ++x) {
            const Pixel pixel = shown[std::size_t(y * picture.width + x)];
            const int index = int(std::find(palette.begin(), palette.end(), pixel) - palette.begin());
            if (depth == 24)
                put(pixel, 3);
            else if (depth == 8)
                put(std::uint32_t(index), 1);
            else if (x % 2 == 0)
                held = index << 4;
            // Two pixels share a byte, the left one in the upper half: indexes 3 and 10 make 0x3A.
            // In a row of odd width the last pixel is written with 0 beside it.
            if (depth == 4 && (x % 2 || x + 1 == picture.width))
                put(std::uint32_t(held | (x % 2 ? index : 0)), 1);
        }
        while (bytes.size() % 4) put(0, 1);
    }

    const Picture& picture;
    std::vector<Pixel> shown, palette;
    int depth = 0;
};

static void writeArray(std::ostream& out, const std::string& name, const std::vector<Pixel>& values) {
    out << "static const std::uint32_t " << name << "[] = {";
    for (std::size_t i = 0; i < values.size(); ++i)
        out << (i % 12 ? "" : "\n    ") << "0x" << std::hex << values[i] << ',';
    out << std::dec << "};\n";
}

// Four bytes make one value, lowest first: 28 00 00 00 becomes 0x28. The size must divide by 4,
// which the padding of each bitmap row ensures.
static std::vector<Pixel> words(const std::vector<std::uint8_t>& bytes) {
    std::vector<Pixel> result(bytes.size() / 4);
    for (std::size_t i = 0; i < bytes.size(); ++i) result[i / 4] |= Pixel(bytes[i]) << i % 4 * 8;
    return result;
}

// Writes all pictures of one kind (icon, cursor or bitmap): the files in the folder named for that kind.
static void writeKind(std::ostream& out, const std::vector<std::string>& files, const std::string& kind) {
    // Gathered apart, as the list names arrays that must stand before it in the output.
    std::ostringstream list;
    int count = 0;
    for (const std::filesystem::path path : files) {
        if (path.parent_path().filename() != kind + "s") continue;
        const Picture picture = read(path, files);
        const std::string name = kind + std::to_string(count++);
        writeArray(out, name, kind == "bitmap" ? words(BitmapData(picture).bytes) : picture.pixels);
        list << "    {" << picture.number << ", ";
        if (kind != "bitmap")
            for (int value : {picture.width, picture.height, picture.hotspotX, picture.hotspotY})
                list << value << ", ";
        list << name << "},\n";
    }
    const std::string type = kind == "bitmap" ? "BitmapResource" : "IconResource";
    // C++ has no empty arrays, so without pictures the list is left out and the span is empty.
    if (count) out << "static const " << type << ' ' << kind << "List[] = {\n" << list.str() << "};\n";
    out << "static constexpr std::span<const " << type << "> " << kind << "Resources"
        << (count ? "(" + kind + "List)" : "") << ";\n\n";
}

int main(int argc, char** argv) {
    std::vector<std::string> files(argv + 2, argv + argc);
    // Makes the output independent of the order of the arguments, and decides which file
    // findIcon() meets first.
    std::sort(files.begin(), files.end());
    std::ofstream out(argv[1]);
    out << "#include \"platform/drawing/resources.h\"\n\n";
    for (const char* kind : {"icon", "cursor", "bitmap"}) writeKind(out, files, kind);
    out << "static constexpr ModuleResources resources{iconResources, cursorResources, bitmapResources};\n"
        << "const HMODULE thisModule = &resources;\n";
    // False as well when the file could not be opened or an earlier write failed, since the stream
    // keeps its error.
    return out.flush() ? 0 : 1;
}
