/*
 * Connects the control to its window. A static handler creates the object on WM_CREATE, finds it
 * again for later messages and hands them to one large switch, which passes the work on to the
 * editing, input and painting methods. What the switch does not answer goes to DefWindowProcA. The
 * cases share the text, the selection, the first visible line and the layout, so a change of text,
 * font or size must be followed by a new layout before places are computed from it.
 */
#include "platform/edit/edit.h"

#include "platform/drawing.h"

WNDCLASSA Edit::windowClass() {
    WNDCLASSA kind{};
    kind.style = CS_DBLCLKS;
    kind.lpfnWndProc = handle;
    kind.lpszClassName = "EDIT";
    return kind;
}

Edit* Edit::of(HWND window) {
    // Gives null for an unknown window, for one whose control is not stored yet and for one with a
    // control of another type, so callers can pass windows of other classes.
    const Window* found = findWindow(window);
    return found ? dynamic_cast<Edit*>(found->control.get()) : nullptr;
}

Edit::Edit(HWND window) : window(window), font(GetStockObject(DEFAULT_GUI_FONT)) {
    // Read from the style once. EM_SETREADONLY later changes this member and leaves the style as
    // it was, so ask the member, not the style.
    readOnly = style() & ES_READONLY;
    if (style() & ES_PASSWORD) measures.mask = '*';
}

LRESULT Edit::handle(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_CREATE) {
        auto edit = std::make_unique<Edit>(window);
        // Can run before the object is stored, because it reaches text and style through the
        // window's record and not through its control.
        edit->arrange();
        findWindow(window)->control = std::move(edit);
        return 0;
    }
    Edit* edit = of(window);
    return edit ? edit->answer(message, wParam, lParam) : DefWindowProcA(window, message, wParam, lParam);
}

LRESULT Edit::dialogCode() const {
    return DLGC_HASSETSEL | DLGC_WANTCHARS | DLGC_WANTARROWS | (isMultiLine() ? DLGC_WANTALLKEYS : 0);
}

static POINT pointOf(LPARAM packed) {
    // The halves are signed: while the mouse is captured, a point can lie left of or above the
    // control. 0xFFFF must become -1, not 65535.
    return {static_cast<short>(LOWORD(packed)), static_cast<short>(HIWORD(packed))};
}

LRESULT Edit::answer(UINT message, WPARAM wParam, LPARAM lParam) {
    const int length = static_cast<int>(text().size());
    switch (message) {
    case WM_GETDLGCODE:
        return dialogCode();
    case WM_SETTEXT:
        setText(reinterpret_cast<const char*>(lParam));
        return 1;
    case WM_SETFONT:
        font = wParam ? wParam : GetStockObject(DEFAULT_GUI_FONT);
        arrange();
        return 0;
    case WM_ENABLE:
        InvalidateRect(window, nullptr, false);
        return 0;
    case WM_WINDOWPOSCHANGED:
        arrange();
        return 0;
    case WM_ERASEBKGND:
        // Claims that the background is erased, since paint fills the update area itself.
        return 1;
    case WM_PAINT:
        paint();
        return 0;

    case WM_SETFOCUS:
        CreateCaret(window, 0, 1, lineHeight);
        placeCaret();
        ShowCaret(window);
        // The selection is painted only with the focus, so its lines change their look here and in
        // WM_KILLFOCUS.
        invalidateLines(layout.lineOf(selectionStart()), layout.lineOf(selectionEnd()));
        return 0;
    case WM_KILLFOCUS:
        DestroyCaret();
        typing = false;
        invalidateLines(layout.lineOf(selectionStart()), layout.lineOf(selectionEnd()));
        return 0;
    case WM_KEYDOWN:
        return pressKey(static_cast<int>(wParam)) ? 0 : DefWindowProcA(window, message, wParam, lParam);
    case WM_CHAR:
        type(static_cast<char>(wParam));
        return 0;

    case WM_SETCURSOR:
        if (LOWORD(lParam) == HTCLIENT) return 1; // moveMouse sets the cursor
        break;
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
        pressMouse(pointOf(lParam), message == WM_LBUTTONDBLCLK);
        return 0;
    case WM_MOUSEMOVE:
        moveMouse(pointOf(lParam));
        return 0;
    case WM_LBUTTONUP:
    case WM_CANCELMODE:
        releaseMouse();
        return 0;
    case WM_RBUTTONUP:
        openMenu(pointOf(lParam));
        return 0;
    case WM_MOUSEWHEEL:
        turnWheel(wParam, lParam);
        return 0;
    case WM_TIMER:
        repeat();
        return 0;

    case EM_GETSEL: {
        auto* ends = reinterpret_cast<LONG*>(lParam);
        ends[0] = selectionStart();
        ends[1] = selectionEnd();
        return 0;
    }
    case EM_SETSEL: {
        const int start = static_cast<int>(wParam), end = static_cast<int>(lParam);
        // A negative start drops the selection at the caret, and a negative end stands for the end
        // of the text. With 5 bytes, 0 and -1 select 0 to 5, and 2 and 99 select 2 to 5.
        if (start < 0)
            select(caret, caret);
        else
            select(std::min(start, length), end < 0 ? length : std::min(end, length));
        return 0;
    }
    case EM_LINESCROLL:
        scrollTo(first + static_cast<int>(lParam));
        return 1;
    case EM_SCROLLCARET:
        showCaret();
        return 1;
    case EM_SETREADONLY:
        readOnly = wParam;
        InvalidateRect(window, nullptr, false);
        return 1;
    case EM_SETPASSWORDCHAR:
        measures.mask = static_cast<char>(wParam);
        arrange();
        return 0;

    case WM_COPY:
        copy();
        return 0;
    case WM_CUT:
        copy();
        [[fallthrough]];
    case WM_CLEAR:
        replaceSelection("");
        return 0;
    case WM_PASTE:
        paste();
        return 0;
    case WM_UNDO:
        undo();
        return 1;
    }
    return DefWindowProcA(window, message, wParam, lParam);
}

int GetScrollPos(HWND window, int bar) {
    const Edit* edit = bar == SB_VERT ? Edit::of(window) : nullptr;
    return edit ? edit->firstLine() : 0;
}
