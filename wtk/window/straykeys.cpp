#include "wtk/window/straykeys.h"

static std::optional<DWORD> lastStray; // when the keyboard went by itself, or a letter was lost after that
static bool isHeldStray = false;       // a held key keeps the fate of its press

void keyboardGoesByItself() {
    lastStray = GetTickCount();
    isHeldStray = true;
}

void ignoreWaitingKeys() {
    const DWORD rested = GetTickCount() - keyboardRest;
    if (!lastStray || int(rested - *lastStray) > 0) lastStray = rested;
}

void expectKeys() { lastStray.reset(); }

ExpectedMove::ExpectedMove() : before(lastStray) {}
ExpectedMove::~ExpectedMove() { lastStray = before; }

static bool isText(int key, bool isAtBox) {
    return key == VK_SPACE || key >= '0' || (key == VK_RETURN && !isAtBox);
}

// A key may have waited for a while since it was pressed.
bool isStray(const MSG& keyPress, bool isAtBox) {
    const DWORD age = GetTickCount() - keyPress.time, passed = GetTickCount() - lastStray.value_or(0);
    if (!(keyPress.lParam & KEY_REPEATS)) isHeldStray = lastStray && passed < age + keyboardRest;
    if (!isHeldStray)
        lastStray.reset();
    else if (lastStray && isText(int(keyPress.wParam), isAtBox) && passed > age)
        lastStray = keyPress.time;
    return isHeldStray;
}
