#pragma once

#include <string_view>

#include "base/reference.h"
#include "base/string.h"
#include "base/vector.h"
#include "platform/drawing.h"
#include "wtk/drawing/drawingobjects.h"

class IWindow;

// A device context: what everything is drawn on. It keeps the selected pen, brush, font and bitmap alive and
// selects the original objects again when it is destroyed. Only then does a paint end or a buffer reach the
// screen, so never keep a context longer than the drawing takes. It may be given new objects that nobody
// holds yet. An operation that returns a bool says whether it worked.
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

    // Text, one line in the selected font. drawText returns the height of the text, drawTextMeasured its
    // width.
    bool textOut(const Point& at, std::string_view text);
    bool textOut(int x, int y, std::string_view text) { return textOut({x, y}, text); }
    bool textOut(const Point& at, std::u16string_view text); // UTF-16
    int drawText(const Point& at, std::string_view text, int width, bool ellipsis);
    int drawText(int x, int y, std::string_view text, int width, bool ellipsis) {
        return drawText({x, y}, text, width, ellipsis);
    }
    int drawTextMeasured(const Point& at, std::string_view text, int width, bool ellipsis);
    int drawTextMeasured(int x, int y, std::string_view text, int width, bool ellipsis) {
        return drawTextMeasured({x, y}, text, width, ellipsis);
    }
    string fitText(std::string_view text, int width, int* usedWidth); // cut with "..." when it is wider
    Point getTextExtent(std::string_view text);
    int getCharWidth(char c);
    int getFittingChars(std::string_view text, int width);
    // Returns the size of the whole text; widths[i] is the width up to and including character i.
    Point getCharExtents(std::string_view text, vector<int>& widths);
    bool getTextMetrics(TEXTMETRICA* metrics);

    // Pictures. A size of 0 means the icon's own size.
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
    // Whether drawing in the rectangle would show. A bitmap DC also asks its target.
    virtual bool isWanted(const Rect& rect) { return rectVisible(rect); }
    Rect takeDrawnArea(); // the box around all that was drawn since the last call, even if clipped away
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
        HANDLE replaced = 0; // what the context had before the first selection
        Reference<Object> held;
    };
    template<class Object> bool select(Selection<Object>& selection, Object* object);
    template<class Object> void restore(const Selection<Object>& selection);

    Selection<IPen> pen;
    Selection<IFont> font;
    Selection<IBitmap> bitmap;
    Selection<IBrush> brush;
};

// For drawing on a window outside WM_PAINT, or for measuring text. Without a realized window they return a
// context of the screen; null on failure.
IDC* createScreenDC();
IDC* createWindowDC(IWindow* window);
IDC* createWindowDCEx(IWindow* window, HRGN clip, unsigned flags);

IDC* createPaintDC(IWindow* window); // for handling WM_PAINT; null when there is nothing to paint on
IDC* createCtlColorDC(IWindow* window, HDC context); // for WM_CTLCOLOR...; the platform still owns `context`

// Contexts in memory. A bitmap DC buffers an area of its target, with the same coordinates: when it is
// destroyed, it copies the drawing to the target in one piece. It keeps the target alive until then.
IDC* createCompatibleDC(IDC* source); // select a bitmap before drawing; null on failure
IDC* createBitmapDC(IDC* target, const Rect& area);
IDC* createBitmapDC(IDC* target, IBitmap* bitmap);
