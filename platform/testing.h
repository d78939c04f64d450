#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/types.h"

// A desktop in memory that tests drive: they move the mouse, press keys, let time pass, and look at the
// pixels. Nothing here waits: time stands still until advance() moves it.
namespace testdesk {

// Begins with an empty 1024 x 768 screen, the mouse at (0, 0), and no keys down. Every test that uses windows
// calls this first.
void start();

// Runs everything that is due: posted messages, input, paints, timers. `step` handles one message; the
// default translates and dispatches it (the toolkit's tests give their own main-loop step).
void settle();
void setStep(std::function<void()> step); // takes one message with GetMessageA and handles it
bool isIdle();                            // GetMessageA would wait

// Moves the clock forward; the timers that fall due on the way fire in order.
void advance(int milliseconds);
void sleep(int milliseconds); // the machine sleeps: no timer counts this time

// Lets sockets and threads work in real time until the condition holds; false when it took too long.
bool waitUntil(const std::function<bool()>& condition, int milliseconds = 5000);

// Input, as the user makes it. Each call ends with settle().
void moveMouse(int x, int y);
void press(UINT button = 1); // MK_LBUTTON
void release(UINT button = 1);
void click(int x, int y, UINT button = 1);
void doubleClick(int x, int y);
void turnWheel(int delta);
void keyDown(int key); // a second keyDown without keyUp is a repeat
void keyUp(int key);
void stroke(int key, bool shift = false, bool control = false, bool alt = false);
void type(const std::string& text); // each character as the key press that makes it
// From now on the user doesn't look before he types, so his keys may have to wait (waitingkeys.h).
void typeAhead();

// The window manager's part
void closeWindow(HWND top);
void resizeWindow(HWND top, RECT place);
void switchTo(HWND topOrNone); // the user activates the window; 0: another program

// `drive` runs inside the next menu or drag, as soon as that waits for its user, and plays the user with the
// mouse and keys. A menu or drag that is still open afterwards, or that has no `drive`, gets Escape.
void whenMenuOpens(std::function<void()> drive);
void chooseMenuItem(int id); // call from within `drive`
struct MenuEntry {
    int id;
    std::string text;
    bool enabled;
};
std::vector<MenuEntry> readMenu(); // the items of the open menu, without separators and submenus

// The next call of the named function fails once with this error.
void failNext(const std::string& function, DWORD error = ERROR_NOT_ENOUGH_MEMORY);
bool takeFailure(const char* function); // the platform's functions call this to learn whether to fail

void setSysColor(int index, COLORREF color); // also sends WM_SYSCOLORCHANGE to the top windows

// Pixels as 0x00RRGGBB
struct Picture {
    int width = 0, height = 0;
    std::vector<std::uint32_t> pixels;
    std::uint32_t at(int x, int y) const { return pixels[std::size_t(y) * width + x]; }
    void save(const std::string& pngPath) const;
};
Picture screen();            // all windows as they lie on each other
Picture window(HWND window); // one window's client area, with its children

} // namespace testdesk
