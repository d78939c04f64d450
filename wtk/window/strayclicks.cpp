#include "wtk/window/strayclicks.h"

#include "platform/pressjudge.h"
#include "wtk/window/iwindow.h"
#include "wtk/window/navigation.h"
#include "wtk/window/straykeys.h"

// Each of these windows is forgotten when it is destroyed.
static IWindow* pressed = nullptr;     // what the last press that counted has found under the mouse
static IWindow* replacement = nullptr; // what has taken its place since
static IWindow* newBox = nullptr;
static DWORD boxAppearedAt = 0;

// Null for an open menu.
static void* findPart(HWND handle, POINT screen) {
    IWindow* const window = IWindow::findWindow(handle);
    return window ? window->findChild(Point(screen) - window->toScreen({0, 0})) : nullptr;
}

// Whether the user can't have read the box when he pressed. The press may have waited for its turn since, and
// be older than the box.
static bool isBeforeReading(const Press& press) {
    constexpr DWORD longestWait = 60000;
    return press.time + longestWait - boxAppearedAt < longestWait + GetDoubleClickTime();
}

static PressKind judge(const Press& press) {
    IWindow* const there = static_cast<IWindow*>(press.part);
    const bool isSame = there == pressed || (replacement && isWithin(there, replacement));
    if (press.missesItsAim) keyboardGoesByItself(); // what is typed next was meant for that
    if (press.missesItsAim || (press.followsAnother && !isSame)) return PressKind::stray;
    if (newBox && isWithin(there, newBox) && isBeforeReading(press)) return PressKind::stray;
    pressed = there;
    replacement = nullptr;
    return there && there->findUnready() ? PressKind::early : PressKind::plain;
}

void judgeClicks() { judgePresses(judge, findPart); }

void replacePressed(IWindow* window) { replacement = window; }

void forgetPressed(IWindow* window) {
    for (IWindow** known : {&pressed, &replacement, &newBox})
        if (*known == window) *known = nullptr;
}

void appearsByItself(IWindow* box) {
    newBox = box;
    boxAppearedAt = GetTickCount();
}
