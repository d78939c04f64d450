#pragma once

#include "base/ibase.h"
#include "wtk/drawing/geometry.h"

// Icons, cursors, bitmaps, brushes, pens and fonts. Each object owns one handle of the platform's and frees
// it when the object's last reference is dropped. The factories return objects with a reference count of 0,
// or null after a line in the log.
class DrawingObject : public virtual IBase {
public:
    HANDLE getHandle() const { return handle; }

protected:
    explicit DrawingObject(HANDLE handle) : handle(handle) {}

    HANDLE handle;
};

class IIcon : public DrawingObject {
public:
    explicit IIcon(HICON icon) : DrawingObject(icon) {}
    ~IIcon() override;
};

class ICursor : public IIcon {
public:
    explicit ICursor(HCURSOR cursor) : IIcon(cursor) {}
    ~ICursor() override;
};

class IBitmap : public DrawingObject {
public:
    explicit IBitmap(HBITMAP bitmap) : DrawingObject(bitmap) {}
    ~IBitmap() override;
    void detach() { handle = 0; } // somebody else owns the handle now
};

class IBrush : public DrawingObject {
public:
    explicit IBrush(HBRUSH brush) : DrawingObject(brush) {}
    ~IBrush() override;
};

class IPen : public DrawingObject {
public:
    explicit IPen(HPEN pen) : DrawingObject(pen) {}
    ~IPen() override;
};

class IFont : public DrawingObject {
public:
    explicit IFont(HFONT font) : DrawingObject(font) {}
    ~IFont() override;
};

// Pictures of a module, by number. The library's own module is getModule().
HMODULE getModule();
void setModule(HMODULE module); // once, when the library starts

IIcon* loadIcon(HMODULE module, int id); // 16 x 16
IIcon* getLibraryIcon(int id);           // an icon of the library's own module, loaded once and shared
// The bitmap's black, white and greys become the colours of the desktop's scheme, and (255, 192, 192) is
// transparent.
IIcon* loadIconFromBitmap(HMODULE module, int id);
IIcon* getBitmapIcon(int id); // the same for the library's own bitmaps; shared, and in the present colours
IBitmap* loadBitmap(HMODULE module, int id);
IBitmap* createBitmap(HBITMAP bitmap);
ICursor* loadCursor(HMODULE module, int id);
ICursor* loadCursor(int systemCursor);      // IDC_ARROW, ...
ICursor* getSystemCursor(int systemCursor); // loaded once and shared

IBrush* createSolidBrush(const Color& color);
IBrush* createHatchBrush(int style, const Color& color);
IBrush* createPatternBrush(HMODULE module, int bitmapId);
IBrush* createStockBrush(int stockObject);

IPen* createPen(const Color& color); // solid, one pixel wide
IPen* createPen(int style, int width, const Color& color);
IPen* createStockPen(int stockObject);

// Fonts that everybody shares
IFont* getDefaultGUIFont();
IFont* getDefaultBoldFont();
IFont* getDefaultItalicFont();
IFont* getFontWith(unsigned attrs); // the default font: normal, bold or italic, as a TextAttrs says
IFont* getAnsiFixedFont();

IFont* createFont(int height, bool bold, bool italic, bool fixedPitch, int characterSet);
IFont* createFont(HFONT font);
IFont* createStockFont(int stockObject);
