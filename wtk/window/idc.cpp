/*
 * Wraps the platform's device contexts for drawing, measuring text and copying pictures. The first
 * selection of each kind records the object it replaced, later ones change only which object is
 * held, and restoreObjects puts the recorded ones back before a context is given up. The classes
 * at the end differ in where the platform's context comes from and how it is returned. A bitmap
 * context collects the drawing in memory and copies it to its target when destroyed, or draws
 * straight on the target when it gets no buffer.
 */
#include "wtk/window/idc.h"

#include "base/log.h"
#include "platform/desktop.h"
#include "wtk/window/iwindow.h"

static constexpr int boxHeight = 16384; // higher than any line
static constexpr int ellipsisRoom = 5;  // bytes that DrawText may add behind a cut text, with the NUL

// Null if either step fails. The platform selects a bitmap into only one context at a time, so a
// picture that is selected elsewhere fails here.
static Reference<IDC> createScratchDC(IDC* like, IBitmap* bitmap) {
    const Reference<IDC> scratch = createCompatibleDC(like);
    return scratch && scratch->selectBitmap(bitmap) ? scratch : nullptr;
}

// Selected objects

template<class Object> bool IDC::select(Selection<Object>& selection, Object* object) {
    // Frees a new object that nobody else holds if the selection fails.
    const Reference<Object> kept = object;
    const HGDIOBJ replaced = SelectObject(context, object->getHandle());
    if (!replaced) return false;
    // Only the first selection replaces the context's own object. After fonts A and B, `replaced`
    // is still the original and `held` is B.
    if (!selection.held) selection.replaced = replaced;
    // This may free the previous object, so it must come after SelectObject has taken that object
    // out of the context.
    selection.held = kept;
    return true;
}

static bool complain(bool selected, const char* operation, DrawingObject* object) {
    if (!selected)
        cout << "WARNING: DC::" << operation
             << " failed f=" << reinterpret_cast<void*>(std::uintptr_t(object->getHandle())) << endl;
    return selected;
}

bool IDC::selectBrush(IBrush* newBrush) { return select(brush, newBrush); }

bool IDC::selectPen(IPen* newPen) { return select(pen, newPen); }

bool IDC::selectFont(IFont* newFont) {
    // select drops its own reference when it fails, but complain still reads the object's handle.
    const Reference<IFont> kept = newFont;
    return complain(select(font, newFont), "selectFont", newFont);
}

bool IDC::selectBitmap(IBitmap* newBitmap) {
    const Reference<IBitmap> kept = newBitmap;
    return complain(select(bitmap, newBitmap), "selectBitmap", newBitmap);
}

// An empty `held` means that nothing was selected, so there is no original to put back.
template<class Object> void IDC::restore(const Selection<Object>& selection) {
    if (selection.held) SelectObject(context, selection.replaced);
}

void IDC::restoreObjects() {
    restore(brush);
    restore(pen);
    restore(font);
    restore(bitmap);
}

// Modes

bool IDC::setTextColor(const Color& color) { return SetTextColor(context, color.value) != CLR_INVALID; }

bool IDC::setBkColor(const Color& color) { return SetBkColor(context, color.value) != CLR_INVALID; }

// The platform returns the previous mode, or 0 on failure, so a nonzero answer means success.
bool IDC::setBkMode(int mode) { return SetBkMode(context, mode); }

bool IDC::setROP2(int mix) { return SetROP2(context, mix); }

// Lines and areas

bool IDC::moveTo(const Point& point) { return MoveToEx(context, point.x, point.y, nullptr); }

bool IDC::lineTo(const Point& point) { return LineTo(context, point.x, point.y); }

bool IDC::drawLine(const Point& from, const Point& to) { return moveTo(from) && lineTo(to); }

bool IDC::drawRect(const Rect& rect) {
    // The last line ends on the starting corner, which the first line has already drawn, so the
    // left out pixel leaves no gap.
    return moveTo(rect.left, rect.top) && lineTo(rect.right - 1, rect.top) &&
           lineTo(rect.right - 1, rect.bottom - 1) && lineTo(rect.left, rect.bottom - 1) &&
           lineTo(rect.left, rect.top);
}

// For 0, 0 to 4, 4 the path starts at (0, 3), turns at (0, 0) and stops before (3, 0).
// drawBottomRightLines draws (3, 0) and stops before (0, 3), so together they close the outline
// and draw no pixel twice.
bool IDC::drawTopLeftLines(const Rect& rect) {
    return moveTo(rect.left, rect.bottom - 1) && lineTo(rect.left, rect.top) &&
           lineTo(rect.right - 1, rect.top);
}

bool IDC::drawBottomRightLines(const Rect& rect) {
    return moveTo(rect.right - 1, rect.top) && lineTo(rect.right - 1, rect.bottom - 1) &&
           lineTo(rect.left, rect.bottom - 1);
}

bool IDC::fillRect(const Rect& rect, IBrush* with) {
    // A brush made just for this call is freed on return.
    const Reference<IBrush> kept = with;
    return FillRect(context, &rect, with->getHandle());
}

bool IDC::frameRect(const Rect& rect, IBrush* with) {
    const Reference<IBrush> kept = with;
    return FrameRect(context, &rect, with->getHandle());
}

bool IDC::drawEdge(const Rect& rect, unsigned kind, unsigned sides) {
    // DrawEdge shrinks its rectangle if `sides` contains BF_ADJUST; the copy protects the
    // caller's.
    Rect place = rect;
    return DrawEdge(context, &place, kind, sides);
}

bool IDC::drawFocusRect(const Rect& rect) { return DrawFocusRect(context, &rect); }

// Text

bool IDC::textOut(const Point& at, std::string_view text) {
    return TextOutA(context, at.x, at.y, text.data(), int(text.size()));
}

bool IDC::textOut(const Point& at, std::u16string_view text) {
    return TextOutW(context, at.x, at.y, text.data(), int(text.size()));
}

// The cast is allowed because DrawText writes to the text only with DT_MODIFYSTRING, which the
// callers here do not pass. DT_NOPREFIX prints an ampersand as itself.
static int drawInBox(HDC context, std::string_view text, Rect& box, unsigned format) {
    return DrawTextExA(context, const_cast<char*>(text.data()), int(text.size()), &box,
                       format | DT_SINGLELINE | DT_NOPREFIX, nullptr);
}

int IDC::drawText(const Point& at, std::string_view text, int width, bool ellipsis) {
    Rect box(at, {width, boxHeight});
    return drawInBox(context, text, box, ellipsis ? DT_END_ELLIPSIS : 0);
}

int IDC::drawTextMeasured(const Point& at, std::string_view text, int width, bool ellipsis) {
    Rect box(at, {width, boxHeight});
    const unsigned format = ellipsis ? DT_END_ELLIPSIS : 0;
    // DT_CALCRECT draws nothing and sets the box to the text's size; the next call draws in that
    // box.
    drawInBox(context, text, box, format | DT_CALCRECT);
    const int measured = box.width();
    drawInBox(context, text, box, format);
    return measured;
}

string IDC::fitText(std::string_view text, int width, int* usedWidth) {
    string fitted(text);
    Rect box({0, 0}, {width, boxHeight});
    bool drawn = false;
    if (width > 0) {
        // DT_MODIFYSTRING writes the cut text back into this copy, so it needs room for the
        // ellipsis. The length passed below leaves the added bytes out.
        fitted.append(ellipsisRoom, 0);
        drawn = DrawTextExA(context, fitted.begin(), int(text.size()), &box,
                            DT_SINGLELINE | DT_CALCRECT | DT_NOPREFIX | DT_END_ELLIPSIS | DT_MODIFYSTRING,
                            nullptr);
    }
    // A width of 0 or less, or a failed call, gives width 0 and an empty string.
    if (usedWidth) *usedWidth = drawn ? box.width() : 0;
    return drawn ? string(fitted.c_str()) : string();
}

Point IDC::getTextExtent(std::string_view text) {
    SIZE size;
    if (!GetTextExtentPoint32A(context, text.data(), int(text.size()), &size)) return {};
    return {size.cx, size.cy};
}

int IDC::getCharWidth(char c) {
    // Where char is signed, a character above 127 would otherwise become a negative code.
    const auto code = static_cast<unsigned char>(c);
    int width = 0;
    if (!GetCharWidth32A(context, code, code, &width)) GetCharWidthA(context, code, code, &width);
    return width;
}

int IDC::getFittingChars(std::string_view text, int width) {
    int fitting = 0;
    SIZE size;
    const bool measured =
        GetTextExtentExPointA(context, text.data(), int(text.size()), width, &fitting, nullptr, &size);
    return measured ? fitting : 0;
}

Point IDC::getCharExtents(std::string_view text, vector<int>& widths) {
    widths.clear();
    widths.resize(unsigned(text.size()));
    SIZE size{};
    // With no pointer for the count, the platform ignores the maximum width of 0 and measures
    // every character. Characters 8 and 5 wide give 8 and 13.
    GetTextExtentExPointA(context, text.data(), int(text.size()), 0, nullptr, widths.begin(), &size);
    return {size.cx, size.cy};
}

bool IDC::getTextMetrics(TEXTMETRICA* metrics) { return GetTextMetricsA(context, metrics); }

// Pictures

bool IDC::drawIcon(int x, int y, IIcon* icon, int size) {
    const Reference<IIcon> kept = icon;
    return icon && DrawIconEx(context, x, y, icon->getHandle(), size, size, 0, 0, DI_NORMAL);
}

bool IDC::drawDisabledIcon(int x, int y, IIcon* icon, int size) {
    const Reference<IIcon> kept = icon;
    return icon &&
           DrawStateA(context, 0, nullptr, icon->getHandle(), 0, x, y, size, size, DST_ICON | DSS_DISABLED);
}

bool IDC::drawBitmap(const Rect& rect, IBitmap* picture) {
    const Reference<IDC> source = createScratchDC(this, picture);
    return source && bitBlt(rect, source, SRCCOPY, {0, 0});
}

Point IDC::getBitmapSize(IBitmap* picture) {
    const Reference<IBitmap> kept = picture;
    BITMAPINFO info{};
    // With a bit count of 0 and no buffer, GetDIBits only fills in the header.
    info.bmiHeader.biSize = sizeof info.bmiHeader;
    GetDIBits(context, picture->getHandle(), 0, 0, nullptr, &info, DIB_RGB_COLORS);
    return {info.bmiHeader.biWidth, info.bmiHeader.biHeight};
}

bool IDC::getBitmapPixels(IBitmap* picture, const vector<Point>& points, vector<Color>& colors) {
    colors.resize(points.size());
    const Reference<IDC> source = createScratchDC(this, picture);
    if (!source) return false;
    // A point outside the picture gets CLR_INVALID, and the result is still true.
    for (unsigned i = 0; i < points.size(); ++i)
        colors[i] = Color(GetPixel(source->getHandle(), points[i].x, points[i].y));
    return true;
}

// `from` is in the source's own coordinates, so an origin moved there by offsetWindowOrg counts.
bool IDC::bitBlt(const Rect& target, IDC* source, unsigned operation, const Point& from) {
    const Reference<IDC> kept = source;
    return BitBlt(context, target.left, target.top, target.width(), target.height(), source->context, from.x,
                  from.y, operation);
}

// Clips and origins

Rect IDC::getClipBox() {
    Rect box;
    return GetClipBox(context, &box) != ERROR ? box : Rect();
}

bool IDC::resetClip() { return SelectClipRgn(context, 0) != ERROR; }

bool IDC::intersectClip(const Rect& rect) {
    return IntersectClipRect(context, rect.left, rect.top, rect.right, rect.bottom) != ERROR;
}

bool IDC::excludeClip(const Rect& rect) {
    return ExcludeClipRect(context, rect.left, rect.top, rect.right, rect.bottom) != ERROR;
}

bool IDC::ptVisible(const Point& point) { return PtVisible(context, point.x, point.y); }

bool IDC::rectVisible(const Rect& rect) { return RectVisible(context, &rect); }

Rect IDC::takeDrawnArea() {
    Rect drawn;
    TakeDrawnRect(context, &drawn);
    return drawn;
}

// Moving this origin by (10, 0) shifts later drawing 10 to the left; offsetViewportOrg shifts it
// to the right.
bool IDC::offsetWindowOrg(const Point& distance) {
    return OffsetWindowOrgEx(context, distance.x, distance.y, nullptr);
}

bool IDC::offsetViewportOrg(const Point& distance) {
    return OffsetViewportOrgEx(context, distance.x, distance.y, nullptr);
}

// The kinds of context. Each destructor gives the platform's context back in its own way; IDC's destructor
// then releases the objects that were selected.

namespace {

class WindowDC : public IDC {
public:
    WindowDC(HWND window, HDC context) : IDC(window, context) {}
    ~WindowDC() override {
        // This cannot wait for IDC's destructor, which runs after the context has been released.
        restoreObjects();
        ReleaseDC(window, context);
    }
};

class PaintDC : public IDC {
public:
    // `paint` is initialized after the base class, so BeginPaint can fill it only in the body.
    explicit PaintDC(HWND window) : IDC(window, 0) { context = BeginPaint(window, &paint); }
    ~PaintDC() override {
        restoreObjects();
        EndPaint(window, &paint);
    }

private:
    PAINTSTRUCT paint{};
};

// Neither restores objects nor releases the context, so the platform draws the control with what
// was set here. Objects selected here need another holder that outlives this wrapper.
class CtlColorDC : public IDC {
public:
    CtlColorDC(HWND window, HDC context) : IDC(window, context) {}
};

class MemoryDC : public IDC {
public:
    MemoryDC(HWND window, HDC context) : IDC(window, context) {}
    ~MemoryDC() override {
        restoreObjects();
        DeleteDC(context);
    }
};

// Without a buffer, `context` is the target's own and `buffer` stays null, which keeps the
// destructor from copying or deleting it.
class BitmapDC : public IDC {
public:
    BitmapDC(IDC* target, const Rect& requested) : IDC(target->getWindowHandle(), 0), target(target) {
        // Only what can show is buffered: a request from 0 to 100 in a clip box from 50 to 200
        // gives 50 to 100.
        area = requested.intersect(target->getClipBox());
        if (!createMemory()) return;
        // Made from the target's context, because a new memory context would yield a monochrome
        // bitmap.
        const HBITMAP buffer = CreateCompatibleBitmap(target->getHandle(), area.width(), area.height());
        if (!buffer) {
            cout << "CreateCompatibleBitmap failed for BitmapDC" << endl;
            DeleteDC(context);
            context = target->getHandle();
            return;
        }
        drawInto(createBitmap(buffer));
        // With the corner at (50, 20), drawing at (60, 25) lands on the buffer's pixel (10, 5).
        offsetWindowOrg(area.corner());
    }

    BitmapDC(IDC* target, IBitmap* given) : IDC(target->getWindowHandle(), 0), target(target) {
        const Reference<IBitmap> kept = given;
        if (!createMemory()) return;
        drawInto(given);
        // A memory context's clip box is its whole bitmap, so the area starts at 0, 0.
        area = getClipBox();
        offsetWindowOrg(area.corner());
    }

    ~BitmapDC() override {
        // Needed without a buffer too, as the objects were then selected into the target's
        // context.
        restoreObjects();
        if (!buffer) return;
        addReference(); // bitBlt takes and drops a reference to this object, which must not delete it again
        target->bitBlt(area, this, SRCCOPY, area.corner());
        // Must precede the release of `buffer`, since the platform does not delete a bitmap that
        // is still selected.
        DeleteDC(context);
    }

    // The target's clip can exclude parts that the buffer still accepts.
    bool isWanted(const Rect& rect) override { return rectVisible(rect) && target->isWanted(rect); }

private:
    // When no memory context can be had, everything is drawn on the target itself.
    bool createMemory() {
        context = CreateCompatibleDC(target->getHandle());
        if (context) return true;
        cout << "CreateCompatibleDC failed for BitmapDC" << endl;
        context = target->getHandle();
        return false;
    }

    void drawInto(IBitmap* bitmap) {
        buffer = bitmap;
        // selectBitmap would not do: restoreObjects would then take the buffer out before the
        // destructor copies from it.
        SelectObject(context, buffer->getHandle());
    }

    // Declared first, so released last: releasing the target may end the paint, which must come after the
    // copy.
    const Reference<IDC> target;
    Rect area;
    Reference<IBitmap> buffer; // none when drawing on the target
};

IDC* wrapWindowDC(HWND window, HDC context, const char* complaint) {
    if (context) return new WindowDC(window, context);
    cout << complaint << GetLastError() << endl;
    return nullptr;
}

} // namespace

IDC* createScreenDC() { return wrapWindowDC(0, GetDC(0), "createScreenDC failed error="); }

IDC* createWindowDC(IWindow* window) {
    if (!window || !window->isRealized()) return createScreenDC();
    return wrapWindowDC(window->getHandle(), GetDC(window->getHandle()), "GetDC failed error=");
}

IDC* createWindowDCEx(IWindow* window, HRGN clip, unsigned flags) {
    if (!window || !window->isRealized()) return createScreenDC();
    const HWND handle = window->getHandle();
    return wrapWindowDC(handle, GetDCEx(handle, clip, flags), "GetDCEx failed error=");
}

IDC* createPaintDC(IWindow* window) {
    auto* dc = new PaintDC(window->getHandle());
    if (dc->getHandle()) return dc;
    delete dc; // ends the paint
    return nullptr;
}

IDC* createCtlColorDC(IWindow* window, HDC context) {
    return new CtlColorDC(window ? window->getHandle() : 0, context);
}

IDC* createCompatibleDC(IDC* source) {
    // Until a bitmap is selected, a memory context has room for one monochrome pixel.
    const HDC context = CreateCompatibleDC(source->getHandle());
    if (context) return new MemoryDC(source->getWindowHandle(), context);
    cout << "createCompatibleDC failed error=" << GetLastError() << endl;
    return nullptr;
}

IDC* createBitmapDC(IDC* target, const Rect& area) { return new BitmapDC(target, area); }

IDC* createBitmapDC(IDC* target, IBitmap* bitmap) { return new BitmapDC(target, bitmap); }
