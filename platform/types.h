#pragma once

#include <cstdint>

// The platform's own kinds of numbers. They keep their widths on every machine: records that lie in files or
// travel in messages are made of them.
using BYTE = std::uint8_t;
using WORD = std::uint16_t;
using DWORD = std::uint32_t;
using LONG = std::int32_t;
using INT = std::int32_t;
using UINT = std::uint32_t;
using BOOL = std::int32_t;
using HRESULT = std::int32_t;
using COLORREF = std::uint32_t; // 0x00BBGGRR
using WPARAM = std::uint32_t;
using LPARAM = long; // wide enough for a pointer
using LRESULT = long;

// Everything that the platform owns is named by a number: never 0, never a pointer, and not given again soon
// after its object is gone. So a handle fits every message parameter, and a stale handle fails instead of
// naming another object. The numbers of windows differ between all programs on one display.
using HANDLE = std::uint32_t;
using HWND = HANDLE;
using HMENU = HANDLE;
using HDC = HANDLE;
using HGDIOBJ = HANDLE;
using HBRUSH = HANDLE; // or a system colour's index + 1
using HPEN = HANDLE;
using HFONT = HANDLE;
using HBITMAP = HANDLE;
using HRGN = HANDLE;
using HICON = HANDLE;
using HCURSOR = HANDLE;
using HDWP = HANDLE;
using HMODULE = const void*; // names a set of resources

// The module with the pictures of the library that uses this name: in an add-on's code it means the add-on's
// own pictures (resources/README.md).
[[gnu::visibility("hidden")]] extern const HMODULE thisModule;

struct POINT {
    LONG x, y;
    bool operator==(const POINT&) const = default;
};

struct SIZE {
    LONG cx, cy;
};

struct RECT {
    LONG left, top, right, bottom; // right and bottom lie outside
    bool operator==(const RECT&) const = default;
};

constexpr int LOWORD(long value) { return static_cast<WORD>(value); }
constexpr int HIWORD(long value) { return static_cast<WORD>(value >> 16); }

// The error number of the last call that failed.
DWORD GetLastError();
void SetLastError(DWORD error);

DWORD GetTickCount(); // milliseconds since some start, wraps around after 49 days

constexpr DWORD ERROR_FILE_NOT_FOUND = 2, ERROR_ACCESS_DENIED = 5, ERROR_INVALID_HANDLE = 6,
                ERROR_NOT_ENOUGH_MEMORY = 8, ERROR_INVALID_PARAMETER = 87, ERROR_DISK_FULL = 112,
                ERROR_INVALID_WINDOW_HANDLE = 1400, ERROR_INVALID_MENU_HANDLE = 1401,
                ERROR_CANNOT_FIND_WND_CLASS = 1407, ERROR_CLASS_ALREADY_EXISTS = 1410,
                ERROR_RESOURCE_NAME_NOT_FOUND = 1814;
