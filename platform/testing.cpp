/*
 * Plays the user, the clock and the screen for tests. An input call puts an event into the memory
 * display and then settles, which handles messages until none waits, so the test finds the result
 * at once. desk() holds what the calls share: the display, the message step and the driver of the
 * next menu. When a menu or drag runs its own loop inside such a call, the idle handler runs the
 * driver, whose own input settles in that inner loop. start() must come before input and pictures,
 * since it sets the display they use.
 */
#include "platform/testing.h"

#include <png.h>

#include <algorithm>

#include "platform/canvas.h"
#include "platform/loop.h"
#include "platform/memory.h"
#include "platform/menu/menu.h"
#include "platform/windows/timers.h"
#include "platform/windows/window.h"

namespace {

struct Desk {
    MemoryDisplay* display = nullptr; // owned by the platform
    std::function<void()> step;
    std::function<void()> driver; // plays the user in the next menu or drag (whenMenuOpens)
    bool typesAhead = false;
    int settledLoops = -1; // InnerLoop::depth when settle() was called; -1: settle() isn't running
};

Desk& desk() {
    static auto& desk = *new Desk;
    return desk;
}

void handleOneMessage() {
    if (desk().step) return desk().step();
    MSG message;
    if (!GetMessageA(&message, 0, 0, 0)) return;
    TranslateMessage(&message);
    DispatchMessageA(&message);
}

// The idle handler. When a menu or drag that the test has opened waits for its user, this runs the test's
// driver, or else presses Escape. Returns true when GetMessageA must not wait.
bool driveInnerLoop() {
    // When settle() began at depth 0 and a menu raises the depth to 1, the test can't go on until
    // the menu has its user, so the driver runs. The driver's own settle() records 1, so 1 <= 1
    // holds and its input is handled without another driver or Escape. Outside settle() at depth 0
    // this returns false, and GetMessageA may wait.
    if (InnerLoop::depth <= std::max(0, desk().settledLoops)) return desk().settledLoops >= 0;
    // Emptied before the call, so a driver serves one menu and may set the next one while it runs.
    if (auto driver = std::exchange(desk().driver, nullptr))
        driver();
    else
        testdesk::stroke(VK_ESCAPE);
    return true;
}

void happen(MemoryDisplay::Event event) {
    desk().display->add(std::move(event));
    testdesk::settle();
}

// The characters of a key on an American keyboard.
std::string charactersOf(int key, bool shift) {
    if (key >= 'A' && key <= 'Z') return {static_cast<char>(shift ? key : key + 32)};
    if (key >= '0' && key <= '9') return {shift ? ")!@#$%^&*("[key - '0'] : static_cast<char>(key)};
    if (key >= VK_NUMPAD0 && key <= VK_NUMPAD0 + 9) return {static_cast<char>('0' + key - VK_NUMPAD0)};
    switch (key) {
    case VK_BACK:
    case VK_TAB:
    case VK_RETURN:
    case VK_ESCAPE:
    case VK_SPACE:
        return {static_cast<char>(key)};
    case VK_MULTIPLY:
        return "*";
    case VK_ADD:
        return "+";
    case VK_SUBTRACT:
        return "-";
    case VK_DIVIDE:
        return "/";
    case VK_DECIMAL:
        return ".";
    case VK_OEM_PLUS:
        return shift ? "+" : "=";
    case VK_OEM_MINUS:
        return shift ? "_" : "-";
    case VK_OEM_COMMA:
        return shift ? "<" : ",";
    case VK_OEM_PERIOD:
        return shift ? ">" : ".";
    default:
        return "";
    }
}

void changeKey(int key, bool down, const std::string& text) {
    UINT& keys = desk().display->keys;
    // Other keys get 0, which leaves `keys` as it was; Alt has no bit and is known only from its
    // key events.
    const UINT bit = key == VK_SHIFT ? MK_SHIFT : key == VK_CONTROL ? MK_CONTROL : 0;
    keys = down ? keys | bit : keys & ~bit;
    // Unless the test types ahead, the user counts as having seen the answers so far, so this key
    // doesn't wait for them.
    if (!desk().typesAhead) forgetMissingAnswers();
    happen([=](DisplayListener& listener) { listener.keyChanged(key, down, text, GetTickCount()); });
}

void changeButton(UINT button, bool down) {
    UINT& keys = desk().display->keys;
    keys = down ? keys | button : keys & ~button;
    const POINT at = desk().display->mouse;
    happen([=](DisplayListener& listener) {
        listener.buttonChanged(static_cast<int>(button), down, at, GetTickCount());
    });
}

// The part of a picture inside `area`; what lies outside the picture is left out.
testdesk::Picture cut(const testdesk::Picture& from, RECT area) {
    area.left = std::clamp<int>(area.left, 0, from.width);
    area.top = std::clamp<int>(area.top, 0, from.height);
    // Clamped against the new left edge, so the width can't be negative: 120 to 150 in a picture
    // 100 wide becomes 100 to 100, an empty picture.
    area.right = std::clamp<int>(area.right, area.left, from.width);
    area.bottom = std::clamp<int>(area.bottom, area.top, from.height);
    testdesk::Picture picture;
    picture.width = area.right - area.left;
    picture.height = area.bottom - area.top;
    for (int y = area.top; y < area.bottom; ++y)
        for (int x = area.left; x < area.right; ++x) picture.pixels.push_back(from.at(x, y));
    return picture;
}

} // namespace

void testdesk::start() {
    auto display = std::make_unique<MemoryDisplay>();
    desk().display = display.get();
    setDisplay(std::move(display));
    // A forgotten press has time 0, so the first press of a test comes 1,000,000 ms after it and
    // can't count as quick, which takes 500 ms at most.
    holdClock(1'000'000);
    forgetPresses();
    desk().typesAhead = false;
    setIdleHandler(driveInnerLoop);
}

void testdesk::settle() {
    // Kept and put back because settle() nests: a driver in a menu settles at depth 1 while the
    // outer call at depth 0 is still running.
    const int before = std::exchange(desk().settledLoops, InnerLoop::depth);
    while (!isIdle()) handleOneMessage();
    presentWindows();
    desk().settledLoops = before;
}

void testdesk::setStep(std::function<void()> step) { desk().step = std::move(step); }

bool testdesk::isIdle() { return !isMessageWaiting(); }

// Stops the clock at each timer on the way, so a handler reads the time its timer was due. With
// timers due in 30 and 70 ms, advance(100) settles at both and ends at 100.
void testdesk::advance(int milliseconds) {
    settle();
    const std::uint64_t end = monotonicMilliseconds() + static_cast<std::uint64_t>(milliseconds);
    // In a menu or drag that opens on the way, the test's driver may move the clock further.
    const auto moveTo = [](std::uint64_t moment) { holdClock(std::max(moment, monotonicMilliseconds())); };
    for (auto next = nextTimerTime(); next && *next <= end; next = nextTimerTime()) {
        moveTo(*next);
        settle();
    }
    moveTo(end);
}

void testdesk::sleep(int milliseconds) {
    settle();
    addSleep(static_cast<std::uint64_t>(milliseconds));
}

// Counts slices instead of measuring time, and tests the condition again after the last one. A
// limit of 12 ms gives three waits, then false at 15; a limit of 0 tests once without waiting.
bool testdesk::waitUntil(const std::function<bool()>& condition, int milliseconds) {
    constexpr int slice = 5;
    for (int waited = 0; !condition(); waited += slice) {
        if (waited >= milliseconds) return false;
        waitForCallbacks(slice);
        settle();
    }
    return true;
}

void testdesk::moveMouse(int x, int y) {
    desk().display->mouse = {x, y};
    happen([=](DisplayListener& listener) { listener.mouseMoved({x, y}, GetTickCount()); });
}

void testdesk::press(UINT button) { changeButton(button, true); }

void testdesk::release(UINT button) { changeButton(button, false); }

void testdesk::click(int x, int y, UINT button) {
    moveMouse(x, y);
    press(button);
    release(button);
}

// With the clock held, both clicks have the same place and time, so the second press counts as
// quick. A click just before on the same spot would pair with the first of them, unless advance()
// puts more than 500 ms between.
void testdesk::doubleClick(int x, int y) {
    click(x, y);
    click(x, y);
}

void testdesk::turnWheel(int delta) {
    const POINT at = desk().display->mouse;
    happen([=](DisplayListener& listener) { listener.wheelTurned(delta, at, GetTickCount()); });
}

void testdesk::typeAhead() { desk().typesAhead = true; }

void testdesk::keyDown(int key) { changeKey(key, true, charactersOf(key, desk().display->keys & MK_SHIFT)); }

void testdesk::keyUp(int key) { changeKey(key, false, ""); }

void testdesk::stroke(int key, bool shift, bool control, bool alt) {
    const std::pair<int, bool> held[] = {{VK_SHIFT, shift}, {VK_CONTROL, control}, {VK_MENU, alt}};
    // The modifiers must be down before the key, because keyDown() reads Shift from the display:
    // only then does 'A' give "A" and not "a".
    for (auto [modifier, wanted] : held)
        if (wanted) keyDown(modifier);
    keyDown(key);
    keyUp(key);
    for (auto [modifier, wanted] : held)
        if (wanted) keyUp(modifier);
}

void testdesk::type(const std::string& text) {
    for (char character : text) {
        int key = 0;
        bool shift = false;
        // Takes the lowest key code that makes the character, without Shift if both would do. '!'
        // becomes Shift and 1; '+' becomes VK_ADD, which comes before VK_OEM_PLUS.
        for (int candidate = 1; candidate < 256 && !key; ++candidate)
            for (bool held : {false, true})
                if (!key && charactersOf(candidate, held) == std::string{character}) {
                    key = candidate;
                    shift = held;
                }
        if (shift) keyDown(VK_SHIFT);
        changeKey(key, true, {character}); // key is 0 for a character that charactersOf doesn't know
        changeKey(key, false, "");
        if (shift) keyUp(VK_SHIFT);
    }
}

void testdesk::closeWindow(HWND top) {
    happen([=](DisplayListener& listener) { listener.closeRequested(top); });
}

void testdesk::resizeWindow(HWND top, RECT place) {
    if (const auto* shown = desk().display->find(top)) {
        place.right = std::max(place.right, place.left + shown->top.smallest.x);
        place.bottom = std::max(place.bottom, place.top + shown->top.smallest.y);
    }
    happen([=](DisplayListener& listener) { listener.placeChanged(top, place, false); });
}

void testdesk::switchTo(HWND topOrNone) {
    happen([=](DisplayListener& listener) { listener.focusChanged(topOrNone); });
}

void testdesk::whenMenuOpens(std::function<void()> drive) { desk().driver = std::move(drive); }

void testdesk::chooseMenuItem(int id) {
    chooseFromOpenMenu(static_cast<UINT>(id));
    settle();
}

std::vector<testdesk::MenuEntry> testdesk::readMenu() {
    std::vector<MenuEntry> entries;
    if (const Menu* menu = getOpenMenu())
        for (const MenuItem& item : menu->items)
            if (!item.separator && !item.submenu) entries.push_back({int(item.id), item.text, !item.greyed});
    return entries;
}

void testdesk::setSysColor(int index, COLORREF color) {
    changeSysColor(index, color);
    // The handles are collected first, since a window procedure may create or destroy windows and
    // so change `children` during the loop.
    std::vector<HWND> tops;
    for (const Window* top : desktopRoot().children) tops.push_back(top->handle);
    for (HWND top : tops) SendMessageA(top, WM_SYSCOLORCHANGE, 0, 0);
    settle();
}

testdesk::Picture testdesk::screen() {
    Picture picture;
    picture.width = MemoryDisplay::area.right;
    picture.height = MemoryDisplay::area.bottom;
    picture.pixels.assign(std::size_t(picture.width) * picture.height, 0x3A6EA5);
    for (HWND top : desk().display->lowestFirst()) {
        const auto& shown = *desk().display->find(top);
        if (shown.how == SW_HIDE || shown.how == SW_SHOWMINIMIZED) continue;
        RECT place;
        GetWindowRect(top, &place);
        // Clips the window to the screen: with its left edge at -10, its column 10 lands in the
        // screen's column 0.
        for (int y = std::max(0, -place.top); y < std::min(shown.height, picture.height - place.top); ++y)
            for (int x = std::max(0, -place.left); x < std::min(shown.width, picture.width - place.left); ++x)
                if (!shown.seen || shown.seen->contains(x, y))
                    picture.pixels[std::size_t(place.top + y) * picture.width + place.left + x] =
                        shown.pixels[std::size_t(y) * shown.width + x];
    }
    return picture;
}

testdesk::Picture testdesk::window(HWND window) {
    Window* record = findWindow(window);
    if (!record) return {};
    // The pixels belong to the top window, and a child is cut out of them. Another top window that
    // covers it therefore doesn't show, unlike in screen().
    const auto* shown = desk().display->find(topOf(*record).handle);
    if (!shown || shown->pixels.empty()) return {};
    return cut({shown->width, shown->height, shown->pixels}, clientOnSurface(*record));
}

void testdesk::Picture::save(const std::string& pngPath) const {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(width);
    image.height = static_cast<png_uint_32>(height);
    image.format = PNG_FORMAT_BGRA;
    auto opaque = pixels;
    // The stored top byte is 0, which as alpha would make the image transparent. It is set in a
    // copy: 0x003A6EA5 becomes 0xFF3A6EA5.
    for (auto& pixel : opaque) pixel |= 0xFF000000;
    png_image_write_to_file(&image, pngPath.c_str(), 0, opaque.data(), 0, nullptr);
}
