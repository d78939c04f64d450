#include <algorithm>
#include <cstdint>

#include "base/check.h"
#include "platform/testing.h"
#include "tests/fuzz/quiet.h"
#include "ui/terminal/screen.h"

// A terminal of any size shows any bytes, in whatever pieces they arrive. The input is the columns, the rows
// and the size of the pieces (1 byte each), then what the router sends.

static void checkPlace(const TerminalScreen& screen) {
    check(screen.getCursorX() >= 0 && screen.getCursorX() < screen.getColumns());
    check(screen.getCursorY() >= 0 && screen.getCursorY() < screen.getRows());
    check(screen.getHistory() <= screen.getLineCount() && screen.getLineCount() <= 1000);
}

static Reference<TerminalScreen> show(const uint8_t* data, size_t size, size_t piece) {
    const Reference<TerminalScreen> screen = new TerminalScreen;
    screen->setColumns(data[0]);
    screen->setRows(data[1]);
    for (size_t at = 3; at < size; at += piece) {
        const Rect changed =
            screen->feed({reinterpret_cast<const char*>(data + at), unsigned(std::min(piece, size - at))});
        check(changed.left >= 0 && changed.top >= 0 && changed.bottom <= screen->getRows());
        checkPlace(*screen);
    }
    return screen;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    [[maybe_unused]] static const bool hasDisplay = (testdesk::start(), true); // it beeps
    silenceLog();
    if (size < 3) return 0;
    const auto whole = show(data, size, size), inPieces = show(data, size, 1 + data[2]);
    check(whole->getLineCount() == inPieces->getLineCount());
    for (unsigned line = 0; line < whole->getLineCount(); ++line)
        check(whole->getLine(line) == inPieces->getLine(line));

    whole->setRows(data[2]);
    whole->setColumns(data[2]);
    checkPlace(*whole);
    whole->feed({reinterpret_cast<const char*>(data), unsigned(size)});
    checkPlace(*whole);
    return 0;
}
