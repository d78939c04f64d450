#include "platform/windows/window.h"

// Top windows as the display and its window manager know them.

static POINT smallestSize(HWND window) {
    MINMAXINFO info{};
    info.ptMinTrackSize = {112, 27}; // what any window manager allows
    SendMessageA(window, WM_GETMINMAXINFO, 0, reinterpret_cast<LPARAM>(&info));
    return info.ptMinTrackSize;
}

// The icon of the window's class, or else the icon of the window's owner.
static HICON iconOf(const Window& window) {
    const Window* owner = window.kind->icon || !window.owner ? nullptr : findWindow(window.owner);
    return owner ? iconOf(topOf(*owner)) : window.kind->icon;
}

void updateDisplay(HWND handle) {
    const Window* top = findWindow(handle);
    if (!top || !top->isTop() || (!top->isVisible() && !top->onDisplay)) return;

    TopWindow description;
    description.style = top->style;
    if (description.decorated()) description.smallest = smallestSize(handle);
    Window* window = findWindow(handle); // smallestSize sent a message, which may have destroyed the window
    if (!window) return;
    description.window = handle;
    const Window* owner = window->owner ? findWindow(window->owner) : nullptr; // the owner may be gone
    description.owner = owner ? topOf(*owner).handle : 0;
    description.place = window->state == SW_SHOWMAXIMIZED ? window->normalPlace : window->place;
    description.exStyle = window->exStyle;
    description.title = window->text;

    if (window->onDisplay) {
        display().change(description);
    } else {
        display().create(description);
        if (const HICON icon = iconOf(*window)) display().setIcon(handle, icon);
        if (window->overlay) display().makeOverlay(handle, *window->overlay);
    }
    window->onDisplay = true;

    const int wanted = window->isVisible() ? window->state : SW_HIDE;
    if (window->shownAs != wanted) display().show(handle, wanted);
    window->shownAs = wanted;
}

BOOL ShowWindow(HWND handle, int how) {
    Window* window = findWindow(handle);
    if (!window) return false;
    const bool wasVisible = window->isVisible();
    constexpr UINT inPlace = SWP_NOSIZE | SWP_NOMOVE | SWP_NOZORDER;
    if (how == SW_HIDE) {
        SetWindowPos(handle, 0, 0, 0, 0, 0, inPlace | SWP_HIDEWINDOW);
        activateAfter(handle);
        return wasVisible;
    }
    if (!window->isTop() || how == SW_SHOWNA) {
        SetWindowPos(handle, 0, 0, 0, 0, 0, inPlace | SWP_SHOWWINDOW);
        return wasVisible;
    }

    window->state = how == SW_SHOWMAXIMIZED || how == SW_SHOWMINIMIZED ? how : SW_SHOWNORMAL;
    // The display decides where a maximized window goes; until it reports that, assume the work area.
    const RECT place = how == SW_SHOWMAXIMIZED ? workAreaAt(window->normalPlace) : window->normalPlace;
    SetWindowPos(handle, HWND_TOP, place.left, place.top, place.right - place.left, place.bottom - place.top,
                 SWP_SHOWWINDOW);
    if (how != SW_SHOWMINIMIZED) SetActiveWindow(handle);
    return wasVisible;
}

BOOL SetWindowPlacement(HWND handle, const WINDOWPLACEMENT* placement) {
    Window* window = findWindow(handle);
    if (!window) return false;
    const RECT& place = placement->rcNormalPosition;
    window->state = SW_SHOWNORMAL;
    SetWindowPos(handle, 0, place.left, place.top, place.right - place.left, place.bottom - place.top,
                 SWP_NOZORDER);
    ShowWindow(handle, static_cast<int>(placement->showCmd));
    return true;
}
