#pragma once

#include "platform/types.h"

// Windows, messages, input, timers and menus. One thread owns them all: SendMessageA calls the window's
// procedure at once, PostMessageA queues. Windows form one tree; each top window owns a picture that its
// children draw on, and the display shows that picture (display.h).

struct MSG {
    HWND hwnd;
    UINT message;
    WPARAM wParam;
    LPARAM lParam;
    DWORD time;
    POINT pt; // where the mouse was on the screen when the message arose
};
using tagMSG = MSG;

using WNDPROC = LRESULT (*)(HWND, UINT, WPARAM, LPARAM);

// Windows

struct WNDCLASSA {
    UINT style;
    WNDPROC lpfnWndProc;
    int cbClsExtra, cbWndExtra;
    HMODULE hInstance;
    HICON hIcon;
    HCURSOR hCursor;
    HBRUSH hbrBackground; // 0: the window is not erased
    const char* lpszMenuName;
    const char* lpszClassName;
};

struct CREATESTRUCTA {
    void* lpCreateParams;
    HMODULE hInstance;
    HMENU hMenu;
    HWND hwndParent;
    int cy, cx, y, x;
    LONG style;
    const char* lpszName;
    const char* lpszClass;
    DWORD dwExStyle;
};

WORD RegisterClassA(const WNDCLASSA* windowClass);
HWND CreateWindowExA(DWORD exStyle, const char* className, const char* text, DWORD style, int x, int y,
                     int width, int height, HWND parentOrOwner, HMENU menuOrId, HMODULE module,
                     void* parameter);
BOOL DestroyWindow(HWND window);
BOOL IsWindow(HWND window);

BOOL ShowWindow(HWND window, int how);
BOOL IsWindowVisible(HWND window);
BOOL EnableWindow(HWND window, BOOL enabled);
BOOL IsWindowEnabled(HWND window);

long GetWindowLongA(HWND window, int index);
long SetWindowLongA(HWND window, int index, long value);
long GetClassLongA(HWND window, int index);
int GetClassNameA(HWND window, char* buffer, int size);
int GetWindowTextLengthA(HWND window);
int GetWindowTextA(HWND window, char* buffer, int size);
BOOL SetWindowTextA(HWND window, const char* text);

HWND GetParent(HWND window); // for a top window: its owner
HWND GetTopWindow(HWND window);
HWND GetWindow(HWND window, UINT relation);
HWND WindowFromPoint(POINT screen);

// Positions and sizes of windows

BOOL SetWindowPos(HWND window, HWND after, int x, int y, int width, int height, UINT flags);
HDWP BeginDeferWindowPos(int count);
HDWP DeferWindowPos(HDWP batch, HWND window, HWND after, int x, int y, int width, int height, UINT flags);
BOOL EndDeferWindowPos(HDWP batch);
BOOL GetWindowRect(HWND window, RECT* screen);
BOOL GetClientRect(HWND window, RECT* client);
BOOL AdjustWindowRectEx(RECT* client, DWORD style, BOOL menu, DWORD exStyle);
BOOL ClientToScreen(HWND window, POINT* point);
BOOL ScreenToClient(HWND window, POINT* point);

// Stored raw in settings: 44 bytes.
struct WINDOWPLACEMENT {
    UINT length, flags, showCmd;
    POINT ptMinPosition, ptMaxPosition;
    RECT rcNormalPosition;
};
static_assert(sizeof(WINDOWPLACEMENT) == 44);

BOOL GetWindowPlacement(HWND window, WINDOWPLACEMENT* placement);
BOOL SetWindowPlacement(HWND window, const WINDOWPLACEMENT* placement);

struct MINMAXINFO {
    POINT ptReserved, ptMaxSize, ptMaxPosition, ptMinTrackSize, ptMaxTrackSize;
};

struct MONITORINFO {
    DWORD cbSize;
    RECT rcMonitor, rcWork;
    DWORD dwFlags;
};
using HMONITOR = HANDLE;

HMONITOR MonitorFromRect(const RECT* screen, DWORD flags);
BOOL GetMonitorInfoA(HMONITOR monitor, MONITORINFO* info);
int GetSystemMetrics(int index);
BOOL SystemParametersInfoA(UINT action, UINT parameter, void* value, UINT flags);

// Painting (the drawing itself: drawing.h)

struct PAINTSTRUCT {
    HDC hdc;
    BOOL fErase;
    RECT rcPaint;
};

BOOL InvalidateRect(HWND window, const RECT* client, BOOL erase);
BOOL UpdateWindow(HWND window);
BOOL LockWindowUpdate(HWND window);
HDC BeginPaint(HWND window, PAINTSTRUCT* paint);
BOOL EndPaint(HWND window, const PAINTSTRUCT* paint);
HDC GetDC(HWND windowOrNone);
HDC GetDCEx(HWND window, HRGN clip, DWORD flags);
int ReleaseDC(HWND window, HDC context);
int ScrollWindowEx(HWND window, int dx, int dy, const RECT* scroll, const RECT* clip, HRGN update,
                   RECT* updated, UINT flags);

// Messages

BOOL GetMessageA(MSG* message, HWND window, UINT first, UINT last); // waits; 0 only for the quit message
BOOL TranslateMessage(const MSG* message);
LRESULT DispatchMessageA(const MSG* message);
LRESULT SendMessageA(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
BOOL PostMessageA(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
void PostQuitMessage(int exitCode);
LRESULT DefWindowProcA(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
LRESULT DefFrameProcA(HWND frame, HWND desktop, UINT message, WPARAM wParam, LPARAM lParam);
LRESULT CallWindowProcA(WNDPROC procedure, HWND window, UINT message, WPARAM wParam, LPARAM lParam);

struct NMHDR {
    HWND hwndFrom;
    UINT idFrom;
    UINT code;
};

// Timers: periodic until killed

UINT SetTimer(HWND window, UINT id, UINT milliseconds, void* none);
BOOL KillTimer(HWND window, UINT id);

// Focus, mouse, keys, caret

HWND SetFocus(HWND window); // the old and the new window have got their messages when it returns
HWND GetFocus();
HWND SetActiveWindow(HWND window);
HWND GetActiveWindow();
HWND SetCapture(HWND window);
BOOL ReleaseCapture();
HWND GetCapture();
// Ends all that the mouse is held for, without effect: an open menu, a drag, the capture. The next click then
// goes to the window under the mouse.
void cancelMouse();
BOOL GetCursorPos(POINT* screen);
short GetKeyState(int key); // the key's state at the time of the message being handled
inline bool isHeld(int key) { return GetKeyState(key) < 0; }
UINT GetDoubleClickTime();

HCURSOR LoadCursorA(HMODULE none, int name); // a system cursor; its handle is its IDC_ number
HCURSOR SetCursor(HCURSOR cursor);
HCURSOR GetCursor();
int ShowCursor(BOOL show);
BOOL DestroyCursor(HCURSOR cursor);

BOOL CreateCaret(HWND window, HBITMAP none, int width, int height);
BOOL SetCaretPos(int x, int y);
BOOL ShowCaret(HWND window);
BOOL DestroyCaret();

// Menus

struct MENUITEMINFOA {
    UINT cbSize, fMask, fType, fState, wID;
    HMENU hSubMenu;
    HBITMAP hbmpChecked, hbmpUnchecked;
    LPARAM dwItemData;
    const char* dwTypeData;
    UINT cch;
};

HMENU CreateMenu();
HMENU CreatePopupMenu();
BOOL DestroyMenu(HMENU menu); // and its submenus
BOOL InsertMenuItemA(HMENU menu, UINT item, BOOL byPosition, const MENUITEMINFOA* info);
BOOL SetMenuItemInfoA(HMENU menu, UINT item, BOOL byPosition, const MENUITEMINFOA* info);
BOOL EnableMenuItem(HMENU menu, UINT item, UINT flags);
int GetMenuItemCount(HMENU menu);
BOOL TrackPopupMenuEx(HMENU menu, UINT flags, int x, int y, HWND owner, void* none); // the chosen id, or 0

BOOL Beep(DWORD frequency, DWORD milliseconds); // rings the display's bell; both arguments are ignored

// Message numbers

constexpr UINT WM_NULL = 0, WM_CREATE = 1, WM_DESTROY = 2, WM_ACTIVATE = 6, WM_SETFOCUS = 7, WM_KILLFOCUS = 8,
               WM_ENABLE = 0xA, WM_SETTEXT = 0xC, WM_PAINT = 0xF, WM_CLOSE = 0x10, WM_QUIT = 0x12,
               WM_ERASEBKGND = 0x14, WM_SYSCOLORCHANGE = 0x15, WM_SETCURSOR = 0x20, WM_GETMINMAXINFO = 0x24,
               WM_SETFONT = 0x30, WM_WINDOWPOSCHANGED = 0x47, WM_NOTIFY = 0x4E, WM_NCCREATE = 0x81,
               WM_NCDESTROY = 0x82, WM_NCHITTEST = 0x84, WM_NCACTIVATE = 0x86, WM_GETDLGCODE = 0x87,
               WM_NCLBUTTONDOWN = 0xA1, WM_NCRBUTTONDOWN = 0xA4, WM_NCMBUTTONDOWN = 0xA7, WM_KEYDOWN = 0x100,
               WM_KEYUP = 0x101, WM_CHAR = 0x102, WM_SYSKEYDOWN = 0x104, WM_SYSKEYUP = 0x105,
               WM_SYSCHAR = 0x106, WM_KEYFIRST = 0x100, WM_KEYLAST = 0x109, WM_COMMAND = 0x111,
               WM_TIMER = 0x113, WM_VSCROLL = 0x115, WM_CTLCOLORMSGBOX = 0x132, WM_CTLCOLOREDIT = 0x133,
               WM_CTLCOLORSTATIC = 0x138, WM_MOUSEMOVE = 0x200, WM_LBUTTONDOWN = 0x201, WM_LBUTTONUP = 0x202,
               WM_LBUTTONDBLCLK = 0x203, WM_RBUTTONDOWN = 0x204, WM_RBUTTONUP = 0x205,
               WM_RBUTTONDBLCLK = 0x206, WM_MBUTTONDOWN = 0x207, WM_MBUTTONUP = 0x208,
               WM_MBUTTONDBLCLK = 0x209, WM_MOUSEWHEEL = 0x20A, WM_CUT = 0x300, WM_COPY = 0x301,
               WM_PASTE = 0x302, WM_CLEAR = 0x303, WM_UNDO = 0x304, WM_APP = 0x8000;
// To the window that has the capture, and loses it: what the mouse was held for ends without effect
constexpr UINT WM_CANCELMODE = 0x1F;
// To the window that last had the mouse, when no window of ours has it any more
constexpr UINT WM_MOUSELEAVE = 0x2A3;
constexpr int WA_INACTIVE = 0, WA_ACTIVE = 1, WA_CLICKACTIVE = 2, HTCLIENT = 1, HTBORDER = 18;

constexpr UINT EM_GETSEL = 0xB0, // lParam points to two LONG, which receive the start and the end
    EM_SETSEL = 0xB1, EM_LINESCROLL = 0xB6, EM_SCROLLCARET = 0xB7, EM_SETPASSWORDCHAR = 0xCC,
               EM_SETREADONLY = 0xCF;
constexpr int EN_CHANGE = 0x300, BN_CLICKED = 0, SB_VERT = 1;
int GetScrollPos(HWND window, int bar); // the first visible line of an "EDIT" control

constexpr int DLGC_WANTARROWS = 1, DLGC_WANTTAB = 2, DLGC_WANTALLKEYS = 4, DLGC_HASSETSEL = 8,
              DLGC_WANTCHARS = 0x80, DLGC_STATIC = 0x100;

// Styles and flags

constexpr DWORD WS_POPUP = 0x80000000, WS_CHILD = 0x40000000, WS_VISIBLE = 0x10000000,
                WS_DISABLED = 0x08000000, WS_CLIPSIBLINGS = 0x04000000, WS_CLIPCHILDREN = 0x02000000,
                WS_CAPTION = 0x00C00000, WS_BORDER = 0x00800000, WS_VSCROLL = 0x00200000,
                WS_HSCROLL = 0x00100000, WS_SYSMENU = 0x00080000, WS_THICKFRAME = 0x00040000,
                WS_MINIMIZEBOX = 0x00020000, WS_MAXIMIZEBOX = 0x00010000;
constexpr DWORD WS_EX_TOPMOST = 8, WS_EX_TOOLWINDOW = 0x80, WS_EX_CLIENTEDGE = 0x200,
                WS_EX_CONTROLPARENT = 0x10000;
constexpr DWORD ES_MULTILINE = 4, ES_PASSWORD = 0x20, ES_AUTOVSCROLL = 0x40, ES_AUTOHSCROLL = 0x80,
                ES_READONLY = 0x800, ES_WANTRETURN = 0x1000;
constexpr UINT CS_VREDRAW = 1, CS_HREDRAW = 2, CS_DBLCLKS = 8;
constexpr int GWL_WNDPROC = -4, GWL_STYLE = -16, GWL_EXSTYLE = -20, GWL_USERDATA = -21, GCL_MENUNAME = -8,
              GCL_HBRBACKGROUND = -10;
constexpr int SW_HIDE = 0, SW_SHOWNORMAL = 1, SW_SHOWMINIMIZED = 2, SW_SHOWMAXIMIZED = 3, SW_SHOWNA = 8;
constexpr UINT SWP_NOSIZE = 1, SWP_NOMOVE = 2, SWP_NOZORDER = 4, SWP_NOACTIVATE = 0x10, SWP_SHOWWINDOW = 0x40,
               SWP_HIDEWINDOW = 0x80, SWP_DEFERERASE = 0x2000;
constexpr HWND HWND_TOP = 0;
constexpr UINT SW_INVALIDATE = 2, SW_ERASE = 4, GW_HWNDNEXT = 2;
constexpr int SM_CXSCREEN = 0, SM_CYSCREEN = 1, SM_CXVSCROLL = 2, SM_CYHSCROLL = 3, SM_CYCAPTION = 4,
              SM_CXDRAG = 68, SM_CYDRAG = 69;
constexpr UINT SPI_GETWORKAREA = 0x30;
constexpr DWORD MONITOR_DEFAULTTONEAREST = 2;

constexpr int IDC_ARROW = 32512, IDC_IBEAM = 32513, IDC_SIZENWSE = 32642, IDC_SIZENESW = 32643,
              IDC_SIZEWE = 32644, IDC_SIZENS = 32645, IDC_SIZEALL = 32646, IDC_NO = 32648, IDC_HAND = 32649;

constexpr UINT MIIM_STATE = 1, MIIM_ID = 2, MIIM_SUBMENU = 4, MIIM_TYPE = 0x10, MFT_STRING = 0,
               MFT_SEPARATOR = 0x800, MFS_CHECKED = 8, MF_ENABLED = 0, MF_GRAYED = 1, MF_BYCOMMAND = 0,
               MF_BYPOSITION = 0x400, TPM_VERTICAL = 0x40, TPM_RETURNCMD = 0x100;

// Keys: letters and digits have the number of their capital character.
constexpr int VK_BACK = 8, VK_TAB = 9, VK_RETURN = 13, VK_SHIFT = 16, VK_CONTROL = 17, VK_MENU = 18,
              VK_ESCAPE = 27, VK_SPACE = 32, VK_PRIOR = 33, VK_NEXT = 34, VK_END = 35, VK_HOME = 36,
              VK_LEFT = 37, VK_UP = 38, VK_RIGHT = 39, VK_DOWN = 40, VK_INSERT = 45, VK_DELETE = 46,
              VK_LWIN = 91, VK_APPS = 93, VK_NUMPAD0 = 96, VK_MULTIPLY = 106, VK_ADD = 107, VK_SUBTRACT = 109,
              VK_DECIMAL = 110, VK_DIVIDE = 111, VK_F1 = 112, VK_F4 = 115, VK_F5 = 116, VK_F6 = 117,
              VK_F10 = 121, VK_RMENU = 165, VK_OEM_PLUS = 187, VK_OEM_COMMA = 188, VK_OEM_MINUS = 189,
              VK_OEM_PERIOD = 190;
// The keys that only change other keys. VK_MENU is Alt, VK_RMENU is AltGr, VK_LWIN is either Super key.
constexpr bool isModifier(int key) {
    return key == VK_SHIFT || key == VK_CONTROL || key == VK_MENU || key == VK_RMENU || key == VK_LWIN;
}
// A bit in the flags of a key press or of its character: the key was down already. Such a repeat may type and
// move, but must press no button: the user hasn't yet seen what the first press has brought up.
constexpr int KEY_REPEATS = 1 << 30;
constexpr UINT MK_LBUTTON = 1, MK_RBUTTON = 2, MK_SHIFT = 4, MK_CONTROL = 8, MK_MBUTTON = 0x10;
constexpr int WHEEL_DELTA = 120;
