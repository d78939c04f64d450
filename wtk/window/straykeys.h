#pragma once

#include <optional>

#include "platform/desktop.h"

// Windows open and close by themselves, also while somebody types. What he types on was meant for another
// window, or for another program, and must neither answer a box nor act on a list. So a key is stray if it
// was pressed before the keyboard came to a window by itself, or less than half a second after that or after
// the last stray letter. Enter counts as a letter, but not at a box, which it may be meant to close. No other
// stray key counts.
bool isStray(const MSG& keyPress, bool isAtBox); // ask once for each press

constexpr unsigned keyboardRest = 500; // milliseconds

// The keyboard goes to another window, and the user has neither pressed a key nor clicked for that. While
// news is handled (nullwindow.h), boxes that appear and top windows that are destroyed call this by
// themselves.
void keyboardGoesByItself();

// A box has appeared that the user has asked for. A key that he pressed before, and that has waited for the
// router's answers since, doesn't answer it: nobody had read it then.
void ignoreWaitingKeys();

// The user knows where the keyboard is: he has clicked there.
void expectKeys();

// While this lives, the keyboard goes where the user expects it, as from a window that he has closed. What
// was stray before stays so.
class ExpectedMove {
public:
    ExpectedMove();
    ~ExpectedMove();
    ExpectedMove(const ExpectedMove&) = delete;
    ExpectedMove& operator=(const ExpectedMove&) = delete;

private:
    const std::optional<DWORD> before;
};
