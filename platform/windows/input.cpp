#include <algorithm>
#include <array>
#include <cstdlib>
#include <deque>
#include <optional>
#include <variant>

#include "platform/codepage.h"
#include "platform/loop.h"
#include "platform/pressjudge.h"
#include "platform/waitingkeys.h"
#include "platform/windows/timers.h"
#include "platform/windows/window.h"

// What the user does, one event after the other. Which window an event belongs to is decided when its turn
// comes: the events before it may have moved the focus, the capture or the windows.

namespace {

struct Move {
    POINT at;
    DWORD time;
};
struct Departure {};

// What lies somewhere on the screen. Only the handle tells it from a later one at the same place in memory.
struct Part {
    HWND window = 0;      // the innermost one, also a disabled one; 0: none
    void* part = nullptr; // within it, as PartFinder tells

    bool operator==(const Part&) const = default;
};

struct Button {
    UINT button;
    bool down;
    POINT at;
    DWORD time;
    std::optional<Part> aim; // of a press behind a waiting key: what the user saw there
};
struct Wheel {
    int delta;
    POINT at;
    DWORD time;
};
struct Key {
    int key;
    bool down;
    std::string text;
    DWORD time;
};
struct HeldKey {
    int key;
};
struct Attention {
    HWND top;
    UINT keys; // MK_ bits
};
struct Place {
    HWND top;
    RECT place;
    bool maximized;
};
struct Close {
    HWND top;
};
using Event = std::variant<Move, Departure, Button, Wheel, Key, HeldKey, Attention, Place, Close>;

bool isStroke(const Key& key) { return key.down && !isModifier(key.key); } // it does something by itself

bool isMove(const Event& event) {
    return std::holds_alternative<Move>(event) || std::holds_alternative<Departure>(event);
}

Part lookAt(POINT screen);

struct Input : DisplayListener {
    std::deque<Event> events;
    MissingAnswers* missingAnswers = nullptr; // outlives the windows
    std::uint64_t lastDeed = 0;               // when a key or a button was taken last
    // Keys have waited. Till the last has gone, each lets the timers that are due go first: an answer may
    // have left them some of its work.
    bool isCatchingUp = false;
    InputTaker taker;
    PressJudge judge = nullptr;
    PartFinder findPart = nullptr;

    // As of the event handled last
    POINT mouse{};
    HWND hovered = 0; // the window that the mouse was last on; 0 since it was told that the mouse has left
    UINT buttons = 0; // MK_ bits
    std::array<bool, 256> down{};
    bool isPressTaken = false; // the last press of a key went to a menu or drag, and not to a window
    int typedKey = 0;
    std::string typedText; // waits for TranslateMessage

    struct {
        HWND window = 0; // that got it; 0 when an open menu did
        bool isSecond = false;
        UINT button = 0;
        POINT at{};
        DWORD time = 0;
    } lastPress;
    UINT unheard = 0; // the buttons whose press was stray

    void mouseMoved(POINT at, DWORD time) override {
        while (!events.empty() && isMove(events.back())) events.pop_back();
        events.push_back(Move{at, time});
    }
    void mouseLeft() override { events.push_back(Departure{}); }
    void buttonChanged(int button, bool isDown, POINT at, DWORD time) override {
        Button event{static_cast<UINT>(button), isDown, at, time, {}};
        if (isDown && isKeyWaiting()) event.aim = lookAt(at);
        events.push_back(event);
    }
    void wheelTurned(int delta, POINT at, DWORD time) override { events.push_back(Wheel{delta, at, time}); }
    void keyChanged(int key, bool isDown, const std::string& text, DWORD time) override {
        if (isDown && isRepeated(key) && isKeyWaiting()) return; // or it would go on after its release
        events.push_back(Key{key, isDown, text, time});
    }
    void keyFoundHeld(int key) override { events.push_back(HeldKey{key}); }
    void focusChanged(HWND top) override { events.push_back(Attention{top, display().keyState()}); }
    void placeChanged(HWND top, RECT place, bool maximized) override {
        const auto* last = events.empty() ? nullptr : std::get_if<Place>(&events.back());
        if (last && last->top == top) events.pop_back();
        events.push_back(Place{top, place, maximized});
    }
    void closeRequested(HWND top) override { events.push_back(Close{top}); }
    void exposed(HWND top, RECT area) override {
        if (Window* window = findWindow(top); window && window->surface) window->surface->damage.add(area);
    }

    bool isRepeated(int key) const {
        const auto* last = events.empty() ? nullptr : std::get_if<Key>(&events.back());
        return last && last->down && last->key == key;
    }
    bool isKeyWaiting();
    std::deque<Event>::iterator findNext();
};

Input& input() {
    static auto& input = *new Input;
    return input;
}

// The rule for waiting keys (waitingkeys.h)

constexpr std::uint64_t longestKeyWait = 1000; // milliseconds

void endKeyWait() { stopCallbackTimer(endKeyWait); } // has woken the message loop

bool Input::isKeyWaiting() {
    const auto* first = events.empty() ? nullptr : std::get_if<Key>(&events.front());
    isCatchingUp &= !events.empty();
    if (!first || !isStroke(*first)) return false;
    const std::uint64_t now = monotonicMilliseconds(), waited = now - lastDeed;
    const bool isMissing = missingAnswers && missingAnswers->isAnyMissing();
    if (!isMissing && !(isCatchingUp && nextTimerTime().value_or(now + 1) <= now)) return false;
    isCatchingUp = waited < longestKeyWait;
    if (isCatchingUp)
        startCallbackTimer(endKeyWait, static_cast<UINT>(longestKeyWait - waited));
    else
        forgetMissingAnswers();
    return isCatchingUp;
}

std::deque<Event>::iterator Input::findNext() {
    if (!isKeyWaiting()) return events.begin();
    const auto isKey = [](const Event& event) {
        return std::holds_alternative<Key>(event) || std::holds_alternative<HeldKey>(event);
    };
    const auto next = std::ranges::find_if_not(events, isKey);
    const bool isFree = next != events.end() && isMove(*next) && !taker && !GetCapture();
    return isFree ? next : events.end();
}

LPARAM packed(POINT point) {
    return static_cast<LPARAM>(static_cast<WORD>(point.x) | static_cast<UINT>(static_cast<WORD>(point.y))
                                                                << 16);
}

UINT keyBits() {
    return input().buttons | (input().down[VK_SHIFT] ? MK_SHIFT : 0) |
           (input().down[VK_CONTROL] ? MK_CONTROL : 0);
}

bool contains(const RECT& area, POINT point) {
    return point.x >= area.left && point.x < area.right && point.y >= area.top && point.y < area.bottom;
}

Window* topAt(POINT screen) {
    for (Window* top : desktopRoot().children)
        if (top->isVisible() && !top->overlay && contains(top->place, screen)) return top;
    return nullptr;
}

// The deepest window there, or null.
Window* findDeepest(POINT screen, bool enabledOnly) {
    Window* window = topAt(screen);
    if (!window || (enabledOnly && !window->isEnabled())) return nullptr;
    for (Window* inner = window; inner;) {
        window = inner;
        inner = nullptr;
        const POINT origin = clientOnScreen(*window);
        for (Window* child : window->children)
            if (child->isVisible() && (child->isEnabled() || !enabledOnly) &&
                contains(child->place, {screen.x - origin.x, screen.y - origin.y})) {
                inner = child;
                break;
            }
    }
    return window;
}

// Without the disabled ones. A disabled top window hides what lies below it.
Window* windowAt(POINT screen) { return findDeepest(screen, true); }

Part lookAt(POINT screen) {
    const Window* window = findDeepest(screen, false);
    if (!window) return {};
    return {window->handle, input().findPart ? input().findPart(window->handle, screen) : nullptr};
}

// After a click on a disabled window, brings the message box that disabled it to the front.
void showWhoWaits(HWND disabled) {
    for (Window* top : desktopRoot().children)
        if (top->owner && isWithin(top->owner, disabled) && top->isVisible() && top->isEnabled() &&
            isDecorated(top->style)) {
            SetActiveWindow(top->handle);
            return;
        }
}

bool giveToTaker(const MSG& message) {
    const InputTaker taker = input().taker; // a copy: the taker may remove itself during the call
    if (taker) taker(message);
    return taker != nullptr;
}

// Makes the mouse message for the window that it belongs to; false when no window is to get it.
bool deliver(MSG& message, UINT number, UINT high, POINT at, DWORD time) {
    input().mouse = at;
    message = {0, number, keyBits() | high << 16, packed(at), time, at};
    if (giveToTaker(message)) return false;
    if (const HWND holder = GetCapture()) {
        message.hwnd = holder;
    } else {
        const Window* window = windowAt(at);
        if (!window) return false;
        message.hwnd = window->handle;
        const auto hit = SendMessageA(message.hwnd, WM_NCHITTEST, 0, packed(at));
        SendMessageA(message.hwnd, WM_SETCURSOR, message.hwnd, hit | static_cast<LPARAM>(number) << 16);
        if (hit != HTCLIENT) return false;
    }
    const Window* window = findWindow(message.hwnd);
    if (!window) return false;
    const POINT origin = clientOnScreen(*window);
    if (number != WM_MOUSEWHEEL) message.lParam = packed({at.x - origin.x, at.y - origin.y});
    input().hovered = message.hwnd;
    return true;
}

// The mouse is on no window of ours any more, or on one that is disabled, or the user has gone to another
// program.
bool tellDeparture(MSG& message) {
    message = {std::exchange(input().hovered, 0), WM_MOUSELEAVE, 0, 0, GetTickCount(), input().mouse};
    return message.hwnd;
}

bool take(const Move& move, MSG& message) {
    return deliver(message, WM_MOUSEMOVE, 0, move.at, move.time) || tellDeparture(message);
}

bool take(const Departure&, MSG& message) { return tellDeparture(message); }

bool take(const Wheel& wheel, MSG& message) {
    return deliver(message, WM_MOUSEWHEEL, static_cast<WORD>(wheel.delta), wheel.at, wheel.time);
}

bool isQuickPress(const Button& press) {
    const auto& last = input().lastPress;
    const bool near = std::abs(press.at.x - last.at.x) <= 2 && std::abs(press.at.y - last.at.y) <= 2;
    return near && press.time - last.time <= GetDoubleClickTime();
}

PressKind judge(const Button& press, bool quick) {
    const Part there = lookAt(press.at);
    const bool misses = press.aim && press.aim != there;
    if (!input().judge) return misses ? PressKind::stray : PressKind::plain;
    return input().judge({there.part, press.time, quick, misses});
}

bool take(const Button& event, MSG& message) {
    input().buttons = event.down ? input().buttons | event.button : input().buttons & ~event.button;
    const UINT press = event.button == MK_LBUTTON   ? WM_LBUTTONDOWN
                       : event.button == MK_RBUTTON ? WM_RBUTTONDOWN
                                                    : WM_MBUTTONDOWN;
    const bool wasUnheard = input().unheard & event.button;
    input().unheard &= ~event.button;
    if (!event.down) return !wasUnheard && deliver(message, press + 1, 0, event.at, event.time);
    input().lastDeed = monotonicMilliseconds();
    const bool quick = isQuickPress(event);
    const PressKind kind = judge(event, quick);
    if (kind != PressKind::early) forgetMissingAnswers();
    if (kind == PressKind::stray) {
        input().unheard |= event.button;
        return false;
    }

    Window* top = input().taker || GetCapture() ? nullptr : topAt(event.at);
    if (top && !top->isEnabled())
        showWhoWaits(top->handle);
    else if (top && isDecorated(top->style) && top->handle != GetActiveWindow())
        SetActiveWindow(top->handle);

    const auto last = input().lastPress;
    input().lastPress = {0, false, event.button, event.at, event.time};
    if (!deliver(message, press, 0, event.at, event.time)) return false;
    const bool second = quick && !last.isSecond && last.window == message.hwnd && last.button == event.button;
    input().lastPress.window = message.hwnd;
    input().lastPress.isSecond = second;
    const Window* window = findWindow(message.hwnd);
    if (second && window && window->kind->style & CS_DBLCLKS) message.message = press + 2;
    return true;
}

// The characters that a key press types. With Ctrl held, a key types a control character or nothing.
std::string charactersOf(const Key& press) {
    if (!input().down[VK_CONTROL]) return press.text;
    if (press.key >= 'A' && press.key <= 'Z') return {static_cast<char>(press.key - 'A' + 1)};
    if (press.key == VK_BACK) return "\x7F";
    if (press.key == VK_RETURN) return "\n";
    return press.text.size() == 1 && static_cast<BYTE>(press.text[0]) <= ' ' ? press.text : "";
}

bool take(const Key& event, MSG& message) {
    const auto key = static_cast<BYTE>(event.key);
    const bool wasDown = std::exchange(input().down[key], event.down);
    const bool alt = input().down[VK_MENU] || event.key == VK_MENU;
    const bool isSystem = (alt && !input().down[VK_CONTROL]) || event.key == VK_F10;
    const UINT number = event.down ? (isSystem ? WM_SYSKEYDOWN : WM_KEYDOWN)
                        : isSystem ? WM_SYSKEYUP
                                   : WM_KEYUP;
    const UINT data = 1 | (alt ? 1u << 29 : 0) | (wasDown ? KEY_REPEATS : 0) | (event.down ? 0 : 1u << 31);
    message = {0, number, key, static_cast<LPARAM>(data), event.time, input().mouse};
    if (isStroke(event)) input().lastDeed = monotonicMilliseconds();
    if (event.down) {
        input().typedKey = key;
        input().typedText = charactersOf(event);
    }
    const bool isTaken = giveToTaker(message);
    if (isStroke(event) && !wasDown) input().isPressTaken = isTaken;
    if (isTaken || (isStroke(event) && input().isPressTaken)) return false; // a held key ends with the menu
    message.hwnd = GetFocus() ? GetFocus() : GetActiveWindow();
    const Window* window = message.hwnd ? findWindow(message.hwnd) : nullptr;
    return window && acceptsInput(*window);
}

bool take(const HeldKey& event, MSG&) {
    input().down[static_cast<BYTE>(event.key)] = true;
    return false;
}

// Held keys are forgotten only when the focus leaves the program, not when it moves between our windows.
bool take(const Attention& event, MSG& message) {
    if (!event.top) input().down = {}; // key releases in other programs are never reported to us
    input().down[VK_SHIFT] = event.keys & MK_SHIFT;
    input().down[VK_CONTROL] = event.keys & MK_CONTROL;
    giveToTaker({0, WM_ACTIVATE, event.top, 0, GetTickCount(), input().mouse});
    const HWND top = IsWindow(event.top) ? event.top : 0;
    userWentTo(top);
    if (!top) return tellDeparture(message);
    if (IsWindow(top) && !IsWindowEnabled(top)) showWhoWaits(top);
    return false;
}

bool take(const Place& event, MSG&) {
    placeChangedByUser(event.top, event.place, event.maximized);
    return false;
}

bool take(const Close& event, MSG& message) {
    const Window* window = findWindow(event.top);
    if (!window || !window->isEnabled() || !(window->style & WS_SYSMENU)) return false;
    message = {event.top, WM_CLOSE, 0, 0, GetTickCount(), input().mouse};
    return true;
}

} // namespace

DisplayListener& inputQueue() { return input(); }

void setMissingAnswers(MissingAnswers* answers) { input().missingAnswers = answers; }
void judgePresses(PressJudge judge, PartFinder findPart) {
    input().judge = judge;
    input().findPart = findPart;
}

void forgetPresses() {
    input().lastDeed = 0;
    input().lastPress = {};
    input().unheard = 0;
}

void forgetMissingAnswers() {
    if (input().missingAnswers) input().missingAnswers->forget();
}

bool isInputWaiting() { return input().findNext() != input().events.end(); }

bool takeInput(MSG& message) {
    for (auto next = input().findNext(); next != input().events.end(); next = input().findNext()) {
        const Event event = std::move(*next);
        input().events.erase(next);
        const bool hasTaker = input().taker != nullptr;
        if (std::visit([&](const auto& kind) { return take(kind, message); }, event)) return true;
        if (!hasTaker) continue;
        message = {0, WM_NULL, 0, 0, GetTickCount(), input().mouse}; // this may have ended the menu or drag
        return true;
    }
    return false;
}

void takeAllInput(InputTaker taker) { input().taker = std::move(taker); }

void cancelMouse() {
    giveToTaker({0, WM_CANCELMODE, 0, 0, GetTickCount(), input().mouse});
    SendMessageA(GetCapture(), WM_CANCELMODE, 0, 0);
}

POINT lastMousePosition() { return input().mouse; }

BOOL TranslateMessage(const MSG* message) {
    const bool isPress = message->message == WM_KEYDOWN || message->message == WM_SYSKEYDOWN;
    if (!isPress || static_cast<int>(message->wParam) != input().typedKey) return false;
    const UINT number = message->message == WM_KEYDOWN ? WM_CHAR : WM_SYSCHAR;
    const std::string text = std::exchange(input().typedText, "");
    if (text == std::string{missingLetterKey} &&
        !(SendMessageA(message->hwnd, WM_GETDLGCODE, 0, 0) & DLGC_WANTMISSINGLETTERS))
        return false;
    for (char character : text)
        PostMessageA(message->hwnd, number, static_cast<BYTE>(character), message->lParam);
    return !text.empty();
}

HWND WindowFromPoint(POINT screen) {
    const Window* window = windowAt(screen);
    return window ? window->handle : 0;
}

short GetKeyState(int key) { return input().down[static_cast<BYTE>(key)] ? static_cast<short>(0x8000) : 0; }

BOOL GetCursorPos(POINT* screen) {
    *screen = display().mousePosition();
    return true;
}

UINT GetDoubleClickTime() { return 500; }
