/*
 * Lets a test press toolbar buttons without running what they stand for, and tells which of them
 * were pressed. The constructor swaps each button's listener and menu for one that writes down the
 * button's name, and the destructor puts them back. Between the two, a test compares the names it
 * takes out with those it expected, for Enter with the buttons that a picture of the window shows
 * framed.
 */
#pragma once

#include <map>

#include "platform/testing.h"
#include "tests/ui/screen.h"
#include "wtk/bars/toolbarbutton.h"

// While it lives, the buttons that these windows show only note that they were pressed.
class Rehearsal {
public:
    using Text = std::string;

    explicit Rehearsal(const std::vector<IWindow*>& windows) {
        for (IWindow* window : windows)
            for (ToolbarButton* button : shownBelow<ToolbarButton>(window)) {
                parts.push_back(
                    {button, std::exchange(button->listener, nullptr), std::exchange(button->menu, nullptr)});
                // The listener holds a bare pointer to this object, so the destructor has to
                // replace it on each button.
                button->listener = bindFunction([this, button](IEvent*) { pressed += nameOf(button); });
            }
    }
    ~Rehearsal() {
        for (const Part& part : parts) { // a window that has closed would live on in its buttons' listeners
            const bool isOpen = part.button->isRealized();
            part.button->listener = isOpen ? part.listener : nullptr;
            part.button->menu = isOpen ? part.menu : nullptr;
        }
    }

    static Text nameOf(ToolbarButton* button) {
        return "\"" + labelOf(button) + "\" of \"" + labelOf(button->getTopParent()) + "\" ";
    }
    // Empties the record too, so the next call tells only of later presses.
    Text takePressed() { return std::exchange(pressed, {}); }
    Text findFramed(IWindow* window) const { // those with a black frame
        testdesk::settle();
        std::map<HWND, testdesk::Picture> pictures;
        Text all;
        for (ToolbarButton* button : shownBelow<ToolbarButton>(window)) {
            const HWND handle = button->getHandle();
            // Buttons that share a window handle share one picture, which is taken only once.
            if (!pictures.count(handle)) pictures[handle] = testdesk::window(handle);
            if (hasBlackFrame(button, pictures[handle])) all += nameOf(button);
        }
        return all;
    }

private:
    struct Part {
        Reference<ToolbarButton> button;
        Reference<EventListener> listener;
        Reference<IMenu> menu;
    };

    static bool hasBlackFrame(ToolbarButton* button, const testdesk::Picture& window) {
        const Rect area = button->getBounds();
        const auto isBlack = [&](int x, int y) {
            return x >= 0 && y >= 0 && x < window.width && y < window.height && !window.at(x, y);
        };
        // Two points have to be black, the middle of the top edge and one on the left edge. For a
        // button at 10, 20 that is 80 wide these are (50, 20) and (10, 24). A point outside the
        // picture counts as not black.
        return isBlack(area.left + area.width() / 2, area.top) && isBlack(area.left, area.top + 4);
    }

    std::vector<Part> parts;
    Text pressed;
};
