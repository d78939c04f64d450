#pragma once

#include <string_view>

#include "base/reference.h"
#include "base/string.h"
#include "base/vector.h"
#include "platform/drawing.h"
#include "wtk/drawing/drawingobjects.h"

class IWindow;

// What everything is drawn on. It keeps the objects that are selected and puts the old ones back when it
// goes; that is also when a paint ends or a buffer reaches the screen, so never keep one longer than the
// drawing. Objects given to it may be new ones that nobody counts yet. A bool answers whether it worked.
//
// Lines leave out their last pixel, and rectangles their right and bottom edge.
class IDC : public virtual IBase {
public:
    HDC getHandle() const { return context; }
    HWND getWindowHandle() const { return window; } // 0 for the screen

    bool selectBrush(IBrush* brush);
    bool selectPen(IPen* pen);
    bool selectFont(IFont* font);
    bool selectBitmap(IBitmap* bitmap);
    IBrush* getBrush() const { return brush.held; }
    IPen* getPen() const { return pen.held; }
    IFont* getFont() const { return font.held; }
    void restoreObjects();

    bool setTextColor(const Color& color);
    bool setBkColor(const Color& color);
    bool setBkMode(int mode); // TRANSPARENT or OPAQUE
    bool setROP2(int mix);

    // Lines, with the selected pen
    bool moveTo(const Point& point);
    bool moveTo(int x, int y) { return moveTo({x, y}); }
    bool lineTo(const Point& point);
    bool lineTo(int x, int y) { return lineTo({x, y}); }
    bool drawLine(const Point& from, const Point& to);
    bool drawLine(int x1, int y1, int x2, int y2) { return drawLine({x1, y1}, {x2, y2}); }
    bool drawRect(const Rect& rect);
    bool drawTopLeftLines(const Rect& rect);
    bool drawBottomRightLines(const Rect& rect);

    bool fillRect(const Rect& rect, IBrush* brush);
    bool frameRect(const Rect& rect, IBrush* brush);
    bool drawEdge(const Rect& rect, unsigned kind, unsigned sides);
    bool drawFocusRect(const Rect& rect);

    // Text, one line in the selected font
    bool textOut(const Point& at, std::string_view text);
    bool textOut(int x, int y, std::string_view text) { return textOut({x, y}, text); }
    bool textOut(const Point& at, std::u16string_view text);                        // UTF-16
    int drawText(const Point& at, std::string_view text, int width, bool ellipsis); // its height
    int drawText(int x, int y, std::string_view text, int width, bool ellipsis) {
        return drawText({x, y}, text, width, ellipsis);
    }
    int drawTextMeasured(const Point& at, std::string_view text, int width, bool ellipsis); // its width
    int drawTextMeasured(int x, int y, std::string_view text, int width, bool ellipsis) {
        return drawTextMeasured({x, y}, text, width, ellipsis);
    }
    string fitText(std::string_view text, int width, int* usedWidth); // cut with "..." when it is wider
    Point getTextExtent(std::string_view text);
    int getCharWidth(char c);
    int getFittingChars(std::string_view text, int width);
    Point getCharExtents(std::string_view text, vector<int>& widths); // of the text up to each character
    bool getTextMetrics(TEXTMETRICA* metrics);

    // Pictures. A size of 0 is the icon's own.
    bool drawIcon(int x, int y, IIcon* icon, int size);
    bool drawIcon(const Point& at, IIcon* icon) { return drawIcon(at.x, at.y, icon, 0); }
    bool drawSmallIcon(int x, int y, IIcon* icon) { return drawIcon(x, y, icon, 16); }
    bool drawSmallIcon(const Point& at, IIcon* icon) { return drawIcon(at.x, at.y, icon, 16); }
    bool drawDisabledIcon(int x, int y, IIcon* icon, int size);
    bool drawBitmap(const Rect& rect, IBitmap* bitmap);
    Point getBitmapSize(IBitmap* bitmap);
    bool getBitmapPixels(IBitmap* bitmap, const vector<Point>& points, vector<Color>& colors);
    bool bitBlt(const Rect& target, IDC* source, unsigned operation, const Point& from);

    Rect getClipBox();
    bool resetClip();
    bool intersectClip(const Rect& rect);
    bool excludeClip(const Rect& rect);
    bool ptVisible(const Point& point);
    bool ptVisible(int x, int y) { return ptVisible({x, y}); }
    bool rectVisible(const Rect& rect);
    virtual bool isWanted(const Rect& rect) { return rectVisible(rect); } // by a buffer's target too
    Rect takeDrawnArea(); // around all that was drawn since the last call, clipped away or not
    bool offsetWindowOrg(const Point& distance);
    bool offsetWindowOrg(int dx, int dy) { return offsetWindowOrg({dx, dy}); }
    bool offsetViewportOrg(const Point& distance);
    bool offsetViewportOrg(int dx, int dy) { return offsetViewportOrg({dx, dy}); }

protected:
    IDC(HWND window, HDC context) : window(window), context(context) {}

    HWND window;
    HDC context;

private:
    template<class Object> struct Selection {
        HANDLE replaced = 0; // by the first selection: what the context had before
        Reference<Object> held;
    };
    template<class Object> bool select(Selection<Object>& selection, Object* object);
    template<class Object> void restore(const Selection<Object>& selection);

    Selection<IPen> pen;
    Selection<IFont> font;
    Selection<IBitmap> bitmap;
    Selection<IBrush> brush;
};

// On a window now, or for measuring. Without a realized window these are of the screen; null on failure.
IDC* createScreenDC();
IDC* createWindowDC(IWindow* window);
IDC* createWindowDCEx(IWindow* window, HRGN clip, unsigned flags);

IDC* createPaintDC(IWindow* window); // answers WM_PAINT; null when there is nothing to paint on
IDC* createCtlColorDC(IWindow* window, HDC context); // the platform keeps the context

// In memory. A bitmap DC stands in for its target over an area, with the same coordinates, and copies
// everything there in one piece when it goes. It keeps the target until then.
IDC* createCompatibleDC(IDC* source); // select a bitmap before drawing; null on failure
IDC* createBitmapDC(IDC* target, const Rect& area);
IDC* createBitmapDC(IDC* target, IBitmap* bitmap);
