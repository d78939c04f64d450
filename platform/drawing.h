#pragma once

#include "platform/types.h"

// Drawing, exact to the pixel: a line leaves out its end point, a rectangle its right and bottom edge. Device
// contexts of windows come from GetDC and BeginPaint (desktop.h); contexts for bitmaps are made here. Text
// has one byte for each character (Windows-1252). Every character is a whole number of pixels wide and there
// is no kerning, so widths add up.

// Device contexts

HDC CreateCompatibleDC(HDC context);
BOOL DeleteDC(HDC context);
HGDIOBJ SelectObject(HDC context, HGDIOBJ object); // returns the replaced object; 0 on failure
int SetROP2(HDC context, int mix);
int SetBkMode(HDC context, int mode);
COLORREF SetBkColor(HDC context, COLORREF color);
COLORREF SetTextColor(HDC context, COLORREF color);
BOOL OffsetWindowOrgEx(HDC context, int dx, int dy, POINT* none);
BOOL OffsetViewportOrgEx(HDC context, int dx, int dy, POINT* none);

// Clipping: a clip can only narrow the area that the window, or the paint in progress, allows

int GetClipBox(HDC context, RECT* box);
int SelectClipRgn(HDC context, HRGN none);
int IntersectClipRect(HDC context, int left, int top, int right, int bottom);
int ExcludeClipRect(HDC context, int left, int top, int right, int bottom);
BOOL PtVisible(HDC context, int x, int y);
BOOL RectVisible(HDC context, const RECT* area);
// Gives the rectangle around all that was drawn since the last call, including what the clip cut away.
BOOL TakeDrawnRect(HDC context, RECT* area);

// Lines, areas, pictures

BOOL MoveToEx(HDC context, int x, int y, POINT* previous);
BOOL LineTo(HDC context, int x, int y);
int FillRect(HDC context, const RECT* area, HBRUSH brush);
int FrameRect(HDC context, const RECT* area, HBRUSH brush);
BOOL DrawEdge(HDC context, RECT* area, UINT kind, UINT sides);
BOOL DrawFocusRect(HDC context, const RECT* area);
BOOL DrawIconEx(HDC context, int x, int y, HICON icon, int width, int height, UINT frame, HBRUSH none,
                UINT flags);
BOOL DrawStateA(HDC context, HBRUSH none, void* callback, LPARAM icon, WPARAM unused, int x, int y, int width,
                int height, UINT flags);
BOOL BitBlt(HDC target, int x, int y, int width, int height, HDC source, int sourceX, int sourceY,
            DWORD operation);
COLORREF GetPixel(HDC context, int x, int y);

// Text

struct TEXTMETRICA {
    LONG tmHeight, tmAscent, tmDescent, tmInternalLeading, tmExternalLeading, tmAveCharWidth, tmMaxCharWidth,
        tmWeight;
};

BOOL GetTextMetricsA(HDC context, TEXTMETRICA* metrics);
BOOL GetTextExtentPoint32A(HDC context, const char* text, int length, SIZE* size);
BOOL GetTextExtentExPointA(HDC context, const char* text, int length, int width, int* fitting, int* extents,
                           SIZE* size);
BOOL GetCharWidth32A(HDC context, UINT first, UINT last, int* widths);
BOOL GetCharWidthA(HDC context, UINT first, UINT last, int* widths);
BOOL TextOutA(HDC context, int x, int y, const char* text, int length);
BOOL TextOutW(HDC context, int x, int y, const char16_t* text, int length);
int DrawTextA(HDC context, const char* text, int length, RECT* box, UINT format);
int DrawTextExA(HDC context, char* text, int length, RECT* box, UINT format, void* none);

// Pens, brushes, fonts, bitmaps

struct LOGFONTA {
    LONG lfHeight, lfWidth, lfEscapement, lfOrientation, lfWeight;
    BYTE lfItalic, lfUnderline, lfStrikeOut, lfCharSet, lfOutPrecision, lfClipPrecision, lfQuality,
        lfPitchAndFamily;
    char lfFaceName[32];
};

struct BITMAPINFOHEADER {
    DWORD biSize;
    LONG biWidth, biHeight;
    WORD biPlanes, biBitCount;
    DWORD biCompression, biSizeImage;
    LONG biXPelsPerMeter, biYPelsPerMeter;
    DWORD biClrUsed, biClrImportant;
};

struct RGBQUAD {
    BYTE rgbBlue, rgbGreen, rgbRed, rgbReserved;
};

struct BITMAPINFO {
    BITMAPINFOHEADER bmiHeader;
    RGBQUAD bmiColors[1];
};

BOOL DeleteObject(HGDIOBJ object);
HGDIOBJ GetStockObject(int which);
int GetObjectA(HGDIOBJ object, int size, void* description);
HBRUSH CreateSolidBrush(COLORREF color);
HBRUSH CreateHatchBrush(int hatch, COLORREF color);
HBRUSH CreatePatternBrush(HBITMAP bitmap);
HPEN CreatePen(int style, int width, COLORREF color);
HFONT CreateFontIndirectA(const LOGFONTA* font);
HFONT CreateFontA(int height, int width, int escapement, int orientation, int weight, DWORD italic,
                  DWORD underline, DWORD strikeOut, DWORD charSet, DWORD outPrecision, DWORD clipPrecision,
                  DWORD quality, DWORD pitchAndFamily, const char* face);
HBITMAP CreateCompatibleBitmap(HDC context, int width, int height);
HBITMAP CreateBitmap(int width, int height, UINT planes, UINT bitsPerPixel, const void* bits);
HBITMAP CreateDIBitmap(HDC context, const BITMAPINFOHEADER* header, DWORD init, const void* bits,
                       const BITMAPINFO* format, UINT use);
int GetDIBits(HDC context, HBITMAP bitmap, UINT start, UINT lines, void* bits, BITMAPINFO* format, UINT use);

// Icons, cursors, resources

struct ICONINFO {
    BOOL fIcon;
    DWORD xHotspot, yHotspot;
    HBITMAP hbmMask, hbmColor; // a mask bit of 1 is transparent
};

HICON CreateIconIndirect(ICONINFO* icon); // keeps copies of both bitmaps
BOOL DestroyIcon(HICON icon);

// Pictures of a module, by number. Without a module they are the library's own, made from resources/.
using HRSRC = HANDLE;
using HGLOBAL_RESOURCE = HANDLE;
HANDLE LoadImageA(HMODULE module, UINT number, UINT kind, int width, int height, UINT flags);
HBITMAP LoadBitmapA(HMODULE module, UINT number);
HRSRC FindResourceA(HMODULE module, UINT number, UINT kind);
HGLOBAL_RESOURCE LoadResource(HMODULE module, HRSRC resource);
const void* LockResource(HGLOBAL_RESOURCE resource);

// Colours of the desktop

COLORREF GetSysColor(int index);

// Rectangles

BOOL IntersectRect(RECT* result, const RECT* a, const RECT* b);
BOOL UnionRect(RECT* result, const RECT* a, const RECT* b);

constexpr int COLOR_WINDOW = 5, COLOR_WINDOWTEXT = 8, COLOR_HIGHLIGHT = 13, COLOR_HIGHLIGHTTEXT = 14,
              COLOR_BTNFACE = 15, COLOR_3DFACE = 15, COLOR_BTNSHADOW = 16, COLOR_GRAYTEXT = 17,
              COLOR_BTNTEXT = 18, COLOR_BTNHIGHLIGHT = 20, COLOR_3DDKSHADOW = 21, COLOR_3DLIGHT = 22,
              COLOR_INFOTEXT = 23, COLOR_INFOBK = 24;
constexpr UINT DT_CENTER = 1, DT_WORDBREAK = 0x10, DT_SINGLELINE = 0x20, DT_CALCRECT = 0x400,
               DT_NOPREFIX = 0x800, DT_END_ELLIPSIS = 0x8000, DT_MODIFYSTRING = 0x10000;
constexpr UINT BDR_RAISEDOUTER = 1, BDR_SUNKENOUTER = 2, BDR_RAISEDINNER = 4, EDGE_RAISED = 5,
               EDGE_ETCHED = 6, BDR_SUNKENINNER = 8, EDGE_BUMP = 9, EDGE_SUNKEN = 10, BF_LEFT = 1, BF_TOP = 2,
               BF_RIGHT = 4, BF_BOTTOM = 8, BF_RECT = 15;
constexpr int TRANSPARENT = 1, OPAQUE = 2, PS_SOLID = 0, R2_XORPEN = 7, R2_COPYPEN = 13, ERROR = 0,
              NULLREGION = 1, SIMPLEREGION = 2, COMPLEXREGION = 3;
constexpr DWORD SRCCOPY = 0x00CC0020;
constexpr UINT DI_NORMAL = 3, DST_ICON = 3, DSS_DISABLED = 0x20;
constexpr COLORREF CLR_INVALID = 0xFFFFFFFF;
constexpr int ANSI_FIXED_FONT = 11, DEFAULT_GUI_FONT = 17;
constexpr int OUT_DEFAULT_PRECIS = 0, CLIP_DEFAULT_PRECIS = 0, DRAFT_QUALITY = 1, FIXED_PITCH = 1,
              VARIABLE_PITCH = 2, FF_MODERN = 0x30;
constexpr UINT IMAGE_ICON = 1, IMAGE_CURSOR = 2, LR_VGACOLOR = 0x80, LR_CREATEDIBSECTION = 0x2000,
               RT_BITMAP = 2, BI_RGB = 0, CBM_INIT = 4, DIB_RGB_COLORS = 0;
