#include <algorithm>
#include <cstring>
#include <unordered_map>

#include "platform/canvas.h"
#include "platform/testing.h"
#include "platform/windows/window.h"

// Which pixels a window may touch, which of them it must paint, and the contexts it paints them with. Higher
// siblings are always clipped out, whatever the styles say: a window never draws over a sibling above it.

namespace {

struct Lent {                         // what is kept for a context until it is given back
    std::shared_ptr<Surface> surface; // stays alive even if the window gets a new surface meanwhile
    std::unique_ptr<CaretPause> pause;
};

struct Painting {
    bool mayWait = false; // some window may have an invalid part
    HWND locked = 0;      // by LockWindowUpdate: this window and its children draw nothing
    std::unordered_map<HDC, Lent> lent;
};

Painting& painting() {
    static auto& painting = *new Painting;
    return painting;
}

bool isLocked(const Window& window) {
    return painting().locked && isWithin(window.handle, painting().locked);
}

POINT corner(const Window& window) { // the window's outer top left corner, on the surface
    const POINT client = clientCorner(window);
    return {client.x - borderOf(window), client.y - borderOf(window)};
}

RECT areaOnSurface(const Window& window) {
    const RECT& place = window.place;
    const POINT at = corner(window);
    return {at.x, at.y, at.x + place.right - place.left, at.y + place.bottom - place.top};
}

// Where the window itself may draw inside its border.
Region drawableArea(const Window& window) {
    Region area = visibleArea(window);
    area.intersect(clientOnSurface(window));
    if (!(window.style & WS_CLIPCHILDREN)) return area;
    for (const Window* child : window.children)
        if (child->isVisible()) area.subtract(areaOnSurface(*child));
    return area;
}

void invalidate(Window& window, const Region& onSurface, bool erase, bool allChildren) {
    Region area = onSurface;
    area.intersect(areaOnSurface(window));
    if (area.isEmpty()) return;

    painting().mayWait = true;
    const POINT at = corner(window);
    Region own = area;
    own.move(-at.x, -at.y);
    window.invalid.add(own);
    window.erase |= erase;
    if (!allChildren && (window.style & WS_CLIPCHILDREN)) return;
    for (Window* child : window.children)
        if (child->isVisible()) invalidate(*child, area, erase || allChildren, allChildren);
}

// After a scroll by (dx, dy), moves the window's invalid region along with the pixels. `area` is what was
// scrolled, and `reached` the part of it that now shows moved content.
void moveInvalid(Window& window, const Region& area, const Region& reached, int dx, int dy) {
    const POINT at = corner(window);
    Region waiting = window.invalid;
    waiting.move(at.x, at.y);
    Region moved = waiting;
    moved.intersect(area);
    moved.move(dx, dy);
    moved.intersect(reached);
    waiting.subtract(reached);
    waiting.add(moved);
    waiting.move(-at.x, -at.y);
    window.invalid = waiting;
}

HDC lend(Window& window, const Region& area) {
    Surface* surface = topOf(window).surface.get();
    auto pause = surface ? std::make_unique<CaretPause>(surface) : nullptr;
    const HDC context = openContext(surface, clientCorner(window), area);
    if (context) painting().lent[context] = {topOf(window).surface, std::move(pause)};
    return context;
}

BOOL takeBack(HDC context) {
    auto lent = painting().lent.extract(context);
    if (!lent) {
        SetLastError(ERROR_INVALID_HANDLE);
        return false;
    }
    closeContext(context);
    return true;
}

void paintBorder(const Window& window, const Region& area) {
    Surface* surface = topOf(window).surface.get();
    const POINT at = corner(window);
    const HDC context = openContext(surface, at, area);
    RECT frame = shifted(areaOnSurface(window), -at.x, -at.y);
    if (window.exStyle & WS_EX_CLIENTEDGE) {
        DrawEdge(context, &frame, EDGE_SUNKEN, BF_RECT);
        frame = {frame.left + 2, frame.top + 2, frame.right - 2, frame.bottom - 2};
    }
    if (window.style & WS_BORDER) FrameRect(context, &frame, COLOR_WINDOWTEXT + 1);
    closeContext(context);
}

// Paints the invalid part of the border, forgets what nobody sees, and tells whether something is left for
// the window to paint.
bool needsPaint(Window& window) {
    if (window.invalid.isEmpty()) return false;
    const POINT at = corner(window);
    Region area = window.invalid;
    area.move(at.x, at.y);

    if (borderOf(window)) {
        Region border = visibleArea(window);
        border.intersect(area);
        border.subtract(clientOnSurface(window));
        if (!border.isEmpty()) paintBorder(window, border);
    }

    area.intersect(drawableArea(window));
    window.invalid = area;
    window.invalid.move(-at.x, -at.y);
    return !area.isEmpty();
}

// Parents come before their children, and lower siblings before higher ones.
Window* findPaint(Window& window) {
    if (isLocked(window)) return nullptr;
    if (needsPaint(window)) return &window;
    for (auto child = window.children.rbegin(); child != window.children.rend(); ++child)
        if ((*child)->isVisible())
            if (Window* found = findPaint(**child)) return found;
    return nullptr;
}

void paintNow(HWND handle) {
    Window* window = findWindow(handle);
    if (!window || !window->isVisible() || isLocked(*window)) return;
    if (needsPaint(*window)) SendMessageA(handle, WM_PAINT, 0, 0);
    if (!(window = findWindow(handle))) return;
    std::vector<HWND> children;
    for (Window* child : window->children) children.insert(children.begin(), child->handle);
    for (HWND child : children) paintNow(child);
}

} // namespace

Region visibleArea(const Window& window) {
    if (!isShown(window) || isLocked(window)) return {};
    Region visible(areaOnSurface(window));
    for (const Window* inner = &window; !inner->isTop(); inner = inner->parent) {
        visible.intersect(clientOnSurface(*inner->parent));
        const POINT origin = clientCorner(*inner->parent);
        for (const Window* sibling : inner->parent->children) {
            if (sibling == inner) break;
            if (sibling->isVisible()) visible.subtract(shifted(sibling->place, origin.x, origin.y));
        }
    }
    return visible;
}

void expose(Window& window, const Region& onSurface) { invalidate(window, onSurface, true, true); }

void movePixels(Surface& surface, const Region& target, int dx, int dy) {
    if (target.isEmpty() || (!dx && !dy)) return;
    // Rows, and the pieces within a row, are copied in an order in which no pixel is overwritten before it
    // was read.
    std::vector<pixman_box32_t> boxes(target.rectangles().begin(), target.rectangles().end());
    if (dy > 0 || (!dy && dx > 0)) std::reverse(boxes.begin(), boxes.end());
    for (auto first = boxes.begin(), next = first; first != boxes.end(); first = next) {
        const int top = first->y1, bottom = first->y2;
        next = std::find_if(first, boxes.end(), [top](const auto& box) { return box.y1 != top; });
        for (int i = 0; i < bottom - top; ++i) {
            const int y = dy > 0 ? bottom - 1 - i : top + i;
            for (auto box = first; box != next; ++box)
                std::memmove(surface.row(y) + box->x1, surface.row(y - dy) + box->x1 - dx,
                             sizeof(std::uint32_t) * std::size_t(box->x2 - box->x1));
        }
    }
    surface.damage.add(target);
}

HWND takePaint() {
    if (!painting().mayWait) return 0;
    for (Window* top : desktopRoot().children)
        if (top->isVisible())
            if (Window* found = findPaint(*top)) return found->handle;
    painting().mayWait = false;
    return 0;
}

static bool hasNewPicture(const Window* top) {
    return top->isVisible() && top->surface && !top->surface->damage.isEmpty();
}

bool isPictureWaiting() {
    const auto& tops = desktopRoot().children;
    return std::any_of(tops.begin(), tops.end(), hasNewPicture);
}

void presentWindows() {
    for (Window* top : desktopRoot().children) {
        if (!hasNewPicture(top)) continue;
        const Region damage = std::exchange(top->surface->damage, Region());
        display().present(top->handle, *top->surface, damage);
    }
    display().flush();
}

BOOL InvalidateRect(HWND handle, const RECT* client, BOOL erase) {
    Window* window = findWindow(handle);
    if (!window) return false;
    if (!isShown(*window)) return true; // the whole window is painted when it is shown
    const POINT origin = clientCorner(*window);
    Region area(clientOnSurface(*window));
    if (client) area.intersect(shifted(*client, origin.x, origin.y));
    invalidate(*window, area, erase, false);
    return true;
}

BOOL UpdateWindow(HWND window) {
    if (!findWindow(window)) return false;
    if (isShown(*findWindow(window))) paintNow(window);
    return true;
}

BOOL LockWindowUpdate(HWND window) {
    const HWND before = std::exchange(painting().locked, 0);
    if (Window* unlocked = before ? findWindow(before) : nullptr) expose(*unlocked, visibleArea(*unlocked));
    if (!window) return true;
    if (before || !findWindow(window)) return false;
    painting().locked = window;
    return true;
}

HDC BeginPaint(HWND handle, PAINTSTRUCT* paint) {
    Window* window = testdesk::takeFailure("BeginPaint") ? nullptr : findWindow(handle);
    if (!window) return 0;
    const POINT origin = clientCorner(*window);
    Region area = needsPaint(*window) ? window->invalid : Region();
    area.move(origin.x - borderOf(*window), origin.y - borderOf(*window));
    const bool erase = std::exchange(window->erase, false);
    window->invalid.clear();

    paint->hdc = lend(*window, area);
    paint->rcPaint = shifted(area.bounds(), -origin.x, -origin.y);
    if (area.isEmpty()) paint->rcPaint = {};
    paint->fErase = erase && !SendMessageA(handle, WM_ERASEBKGND, paint->hdc, 0);
    return paint->hdc;
}

BOOL EndPaint(HWND, const PAINTSTRUCT* paint) { return takeBack(paint->hdc); }

HDC GetDC(HWND handle) {
    if (!handle) { // without a window: a context that only measures text
        const HDC context = openContext(nullptr, {}, {});
        painting().lent[context] = {};
        return context;
    }
    Window* window = findWindow(handle);
    return window ? lend(*window, drawableArea(*window)) : 0;
}

HDC GetDCEx(HWND window, HRGN, DWORD) { return GetDC(window); }

int ReleaseDC(HWND, HDC context) { return takeBack(context); }

int ScrollWindowEx(HWND handle, int dx, int dy, const RECT* scroll, const RECT* clip, HRGN, RECT*,
                   UINT flags) {
    Window* window = findWindow(handle);
    if (!window) return ERROR;
    if (!isShown(*window)) return NULLREGION;
    const POINT origin = clientCorner(*window);
    Region area(clientOnSurface(*window));
    if (scroll) area.intersect(shifted(*scroll, origin.x, origin.y));
    if (clip) area.intersect(shifted(*clip, origin.x, origin.y));

    Region seen = drawableArea(*window);
    seen.intersect(area);
    Region reached = area; // what shows moved content now
    reached.move(dx, dy);
    reached.intersect(seen);
    Region target = seen;
    target.move(dx, dy);
    target.intersect(seen);
    Region uncovered = seen;
    uncovered.subtract(reached);

    Surface& surface = *topOf(*window).surface;
    {
        CaretPause pause(&surface);
        movePixels(surface, target, dx, dy);
    }
    moveInvalid(*window, area, reached, dx, dy);

    reached.subtract(target); // the rest came from under another window, so it must be painted
    invalidate(*window, reached, flags & SW_ERASE, false);
    if (flags & SW_INVALIDATE) invalidate(*window, uncovered, flags & SW_ERASE, false);
    return uncovered.isEmpty() ? NULLREGION : SIMPLEREGION;
}
