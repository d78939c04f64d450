#pragma once

class IWindow;

// Whoever clicks once too often must not press what he doesn't mean: a button of the form that his double
// click has opened, or "Enable" in place of "Disable". So a press of a mouse button is stray, and reaches
// nobody,
// - if another one came within half a second before it, at the same place, and something else lies there now;
// - if it had to wait behind a key (platform/waitingkeys.h), and something else lies there now;
// - if a box has appeared there by itself less than half a second before.
// Every other press counts.
void judgeClicks(); // from now on

// Call when a press makes `window` take the place of what was pressed, as the next entry of a list does when
// one is removed. Whoever clicks on means that, so it is not something else.
void replacePressed(IWindow* window);

// Call when a double click in `window` has opened something, and a third click must not bring it back to the
// front. It counts as something else from then on, as a window that is destroyed does.
void forgetPressed(IWindow* window);

void appearsByItself(IWindow* box);
