/*
 * Looks up the window and answers by the kind of message. Some answers change the window or its
 * focus at once, while others send a message to the parent or post one to the top window. A handle
 * that names no window gets 0, and so does a message without a case of its own.
 */
#include "platform/drawing.h"
#include "platform/windows/window.h"

// What happens to a message that a window leaves to the system.

static LRESULT hitTest(const Window& window, LPARAM screen) {
    const POINT origin = clientOnScreen(window);
    const RECT client = clientOnSurface(window);
    // The casts to short bring back the sign of coordinates left of or above the origin: 0xFFF6
    // becomes -10.
    const int x = static_cast<short>(LOWORD(screen)) - origin.x,
              y = static_cast<short>(HIWORD(screen)) - origin.y;
    const bool inside = x >= 0 && y >= 0 && x < client.right - client.left && y < client.bottom - client.top;
    return inside ? HTCLIENT : HTBORDER;
}

static LRESULT eraseBackground(const Window& window, HDC context) {
    RECT area;
    if (!window.kind->background || !GetClientRect(window.handle, &area)) return 0;
    FillRect(context, &area, window.kind->background);
    return 1;
}

// The default answer to a native control, which asks its parent for colours before it paints: sets the text
// colours and returns the background brush.
static LRESULT giveColors(HDC context, int background) {
    SetBkColor(context, GetSysColor(background));
    SetTextColor(context, GetSysColor(COLOR_WINDOWTEXT));
    // A system colour's index plus 1 stands for its brush, so index 0 doesn't turn into 0, which
    // means no brush.
    return background + 1;
}

static void paintNothing(HWND window) {
    PAINTSTRUCT paint;
    // BeginPaint marks the window's area as painted; without it WM_PAINT would come again and
    // again.
    if (BeginPaint(window, &paint)) EndPaint(window, &paint);
}

LRESULT DefWindowProcA(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
    Window* window = findWindow(handle);
    if (!window) return 0;
    switch (message) {
    case WM_NCCREATE:
        window->text = reinterpret_cast<const CREATESTRUCTA*>(lParam)->lpszName;
        return 1;
    case WM_SETTEXT:
        window->text = lParam ? reinterpret_cast<const char*>(lParam) : "";
        updateDisplay(handle);
        return 1;
    case WM_ACTIVATE:
        if (LOWORD(wParam) != WA_INACTIVE) SetFocus(handle);
        return 0;
    case WM_NCACTIVATE:
        return 1;
    case WM_PAINT:
        paintNothing(handle);
        return 0;
    case WM_ERASEBKGND:
        return eraseBackground(*window, wParam);
    case WM_NCHITTEST:
        return hitTest(*window, lParam);
    case WM_SETCURSOR:
        // In the client area of a window whose class has no cursor, the current one stays, so the
        // window can choose its own. Outside the client area it is the arrow.
        if (LOWORD(lParam) != HTCLIENT || window->kind->cursor)
            SetCursor(LOWORD(lParam) == HTCLIENT ? window->kind->cursor : LoadCursorA(nullptr, IDC_ARROW));
        return 0;
    case WM_MOUSEWHEEL:
        // Climbs from parent to parent until a window procedure handles the wheel itself or the
        // top window ends it with 0.
        return window->isTop() ? 0 : SendMessageA(window->parent->handle, message, wParam, lParam);
    case WM_SYSKEYDOWN: {
        const Window& top = topOf(*window);
        // Bit 29 says that Alt is held, so F4 alone doesn't close. The message is posted, not
        // sent, so the window is closed only after this key has been dealt with.
        if (wParam == VK_F4 && lParam & 1 << 29 && top.style & WS_SYSMENU)
            PostMessageA(top.handle, WM_CLOSE, 0, 0);
        return 0;
    }
    case WM_CANCELMODE:
        if (GetCapture() == handle) ReleaseCapture();
        return 0;
    case WM_CLOSE:
        DestroyWindow(handle);
        return 0;
    case WM_CTLCOLOREDIT:
        return giveColors(wParam, COLOR_WINDOW);
    case WM_CTLCOLORSTATIC:
        return giveColors(wParam, COLOR_BTNFACE);
    default:
        return 0;
    }
}

// Only passes the focus on to the desktop inside the frame: the client's own window does everything else
// there.
LRESULT DefFrameProcA(HWND frame, HWND desktop, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message != WM_SETFOCUS || !desktop) return DefWindowProcA(frame, message, wParam, lParam);
    SetFocus(desktop);
    return 0;
}
