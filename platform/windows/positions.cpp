/*
 * Changes the place, size, order and visibility of windows, and converts between screen, client
 * and surface positions. SetWindowPos and the deferred batches turn requests into Change records.
 * applyAll passes them to apply, which alters the tree inside rearrange, so that pixels still
 * right are moved and the rest is exposed. Messages go out only once the whole list has been
 * worked through, and the display is told last. placeChangedByUser goes straight to apply and
 * tells the display nothing.
 */
#include <algorithm>

#include "platform/canvas.h"
#include "platform/handles.h"
#include "platform/windows/window.h"

// Where windows are. A window that moves, grows, rises, appears or goes keeps the pixels that are still
// right; the rest is painted anew.

namespace {

constexpr int largestSize = 16384;

int widthOf(const RECT& area) { return area.right - area.left; }
int heightOf(const RECT& area) { return area.bottom - area.top; }

bool sameSize(const RECT& a, const RECT& b) { return widthOf(a) == widthOf(b) && heightOf(a) == heightOf(b); }

int borderOf(DWORD style, DWORD exStyle) {
    if (isDecorated(style)) return 0; // the window manager draws the frame
    // With both flags the border is 1 + 2 = 3 pixels on each side.
    return (style & WS_BORDER ? 1 : 0) + (exStyle & WS_EX_CLIENTEDGE ? 2 : 0);
}

// Keeps the old pixels where both sizes overlap. A surface is at least 1 by 1, even for a window
// with an empty place.
void fitSurface(Window& top) {
    const int width = std::max(1, widthOf(top.place)), height = std::max(1, heightOf(top.place));
    if (top.surface && top.surface->width == width && top.surface->height == height) return;
    std::shared_ptr<Surface> fitting = display().createSurface(width, height);
    if (top.surface)
        for (int y = 0; y < std::min(height, top.surface->height); ++y)
            std::copy_n(top.surface->row(y), std::min(width, top.surface->width), fitting->row(y));
    // All of the new surface counts as damaged, the copied pixels too, because it replaces the old
    // one as a whole.
    fitting->damage.add(RECT{0, 0, width, height});
    top.surface = std::move(fitting);
}

// Names the window by handle, not by pointer, because the window may be destroyed while its change
// waits in a batch.
struct Change {
    HWND window;
    HWND after;
    int x, y, width, height;
    UINT flags;
};

// The size is settled first, because a move carries the new width and height along. {10, 10, 110,
// 60} resized to 200 by 80 becomes {10, 10, 210, 90}; moved to (0, 0) as well, it becomes {0, 0,
// 200, 80}. A negative size counts as 0.
RECT placeAfter(const Window& window, const Change& change) {
    RECT place = window.place;
    if (!(change.flags & SWP_NOSIZE)) {
        place.right = place.left + std::clamp(change.width, 0, largestSize);
        place.bottom = place.top + std::clamp(change.height, 0, largestSize);
    }
    if (!(change.flags & SWP_NOMOVE))
        place = {change.x, change.y, change.x + widthOf(place), change.y + heightOf(place)};
    return place;
}

// The place among its siblings to which a window rises: the front, but for an ordinary top window behind the
// topmost windows (WS_EX_TOPMOST).
std::vector<Window*>::iterator highestPlace(const Window& window) {
    auto& siblings = window.parent->children;
    if (!window.isTop() || window.exStyle & WS_EX_TOPMOST) return siblings.begin();
    return std::find_if(siblings.begin(), siblings.end(),
                        [](Window* top) { return !(top->exStyle & WS_EX_TOPMOST); });
}

// Applies a change to the tree; true when something changed, so that the window must get WM_WINDOWPOSCHANGED.
bool apply(const Change& change) {
    Window* window = findWindow(change.window);
    if (!window) return false;

    const RECT old = window->place, place = placeAfter(*window, change);
    // The iterator can be dereferenced: the window is still among its siblings, so the list isn't
    // empty and the search stops at the window itself at the latest.
    const bool rises = !(change.flags & SWP_NOZORDER) && *highestPlace(*window) != window;
    // Showing wins when both flags are set; with neither, the window keeps its flag.
    const DWORD visible = change.flags & SWP_SHOWWINDOW   ? WS_VISIBLE
                          : change.flags & SWP_HIDEWINDOW ? 0
                                                          : window->style & WS_VISIBLE;
    const bool turns = visible != (window->style & WS_VISIBLE);
    if (old == place && !rises && !turns) return false;

    // Place, order and visibility change together, so that rearrange compares the pictures before
    // and after all three.
    rearrange(*window, [&] {
        window->place = place;
        if (rises) raise(*window);
        window->style = (window->style & ~WS_VISIBLE) | visible;
    });
    const bool widened = widthOf(old) != widthOf(place), heightened = heightOf(old) != heightOf(place);
    // rearrange has kept what it could, but these class styles ask for a full repaint when the
    // width or height changes.
    if ((widened && window->kind->style & CS_HREDRAW) || (heightened && window->kind->style & CS_VREDRAW))
        InvalidateRect(window->handle, nullptr, true);
    // In any other state normalPlace must stay as it is, or the place to return to would be lost.
    if (window->isTop() && window->state == SW_SHOWNORMAL) window->normalPlace = place;
    return true;
}

BOOL applyAll(const std::vector<Change>& changes) {
    std::vector<HWND> told;
    for (const Change& change : changes) {
        const Window* window = findWindow(change.window);
        // A visible maximized top window keeps its place whatever the caller asks; only a request
        // to hide it gets through.
        const bool placedByManager = window && window->isTop() && window->isVisible() &&
                                     window->state == SW_SHOWMAXIMIZED && !(change.flags & SWP_HIDEWINDOW);
        if (!placedByManager && apply(change)) told.push_back(change.window);
    }
    // Sent after the loop, so that a window procedure finds every change of the list already made.
    // Handles are kept because a procedure may destroy windows that are still to be told.
    for (HWND window : told) SendMessageA(window, WM_WINDOWPOSCHANGED, 0, 0);
    // Skipped changes count here too: ShowWindow sets the state before it calls SetWindowPos, and
    // updateDisplay passes that state on.
    for (const Change& change : changes) updateDisplay(change.window);
    return true;
}

HandleTable<std::vector<Change>>& batches() {
    static auto& batches = *new HandleTable<std::vector<Change>>;
    return batches;
}

} // namespace

int borderOf(const Window& window) { return borderOf(window.style, window.exStyle); }

POINT clientCorner(const Window& window) {
    // A child adds its place and border to its parent's corner, up to the top window. The top
    // window's own place is left out, since it is on the screen and not on the surface.
    const int border = borderOf(window);
    if (window.isTop()) return {border, border};
    const POINT parent = clientCorner(*window.parent);
    return {parent.x + window.place.left + border, parent.y + window.place.top + border};
}

RECT clientOnSurface(const Window& window) {
    const POINT at = clientCorner(window);
    const int borders = 2 * borderOf(window);
    // A window smaller than its two borders gets an empty client area, not a negative one.
    return {at.x, at.y, at.x + std::max(0, widthOf(window.place) - borders),
            at.y + std::max(0, heightOf(window.place) - borders)};
}

POINT clientOnScreen(const Window& window) {
    const RECT& top = topOf(window).place;
    const POINT at = clientCorner(window);
    return {top.left + at.x, top.top + at.y};
}

void raise(Window& window) {
    // The window must leave the list before highestPlace is asked, because erasing would make the
    // iterator invalid.
    std::erase(window.parent->children, &window);
    window.parent->children.insert(highestPlace(window), &window);
    if (!window.isTop()) return;
    // Collected first, because raising alters the list being walked. The rearmost comes first:
    // with P in front of Q, Q is raised and then P, so P stays in front and both end up above
    // their owner, if none is topmost.
    std::vector<Window*> owned;
    for (Window* top : desktopRoot().children)
        if (isWithin(top->owner, window.handle)) owned.insert(owned.begin(), top);
    for (Window* top : owned) raise(*top);
}

void rearrange(Window& window, const std::function<void()>& change) {
    Surface* surface = topOf(window).surface.get();
    CaretPause pause(surface);
    // The old area, corner and place must be read now, since the change overwrites what they are
    // derived from.
    const Region before = visibleArea(window);
    const RECT oldClient = clientOnSurface(window);
    const RECT oldPlace = window.place;
    change();
    // Comes before the new area is exposed; a top window gets its first surface here when it
    // becomes visible.
    if (window.isTop() && window.isVisible()) fitSurface(window);
    const Region after = visibleArea(window);
    const RECT client = clientOnSurface(window);
    // A top window that only moves on the screen gets 0 and 0, as its surface goes along. For a
    // child moved right by 10, from 20..60 to 30..70, dx is 10: the kept pixels arrive at 30..70,
    // nothing is missing, and the strip 20..30 is exposed in the parent.
    const int dx = client.left - oldClient.left, dy = client.top - oldClient.top;

    Region kept = before;
    if (!sameSize(oldPlace, window.place)) kept.intersect(oldClient); // resized: the border must be repainted
    kept.move(dx, dy);
    if (!sameSize(oldPlace, window.place)) kept.intersect(client);
    kept.intersect(after);
    if (surface && !window.isTop()) movePixels(*surface, kept, dx, dy);

    Region missing = after;
    missing.subtract(kept);
    expose(window, missing);
    // On its surface a top window has no parent that could show through, so nothing is left to
    // uncover.
    if (window.isTop()) return;
    Region uncovered = before;
    uncovered.subtract(after);
    if (isShown(*window.parent)) expose(*window.parent, uncovered);
}

void placeChangedByUser(HWND top, const RECT& place, bool maximized) {
    Window* window = findWindow(top);
    if (!window) return;
    // Set before apply, which records normalPlace only in the normal state.
    window->state = maximized ? SW_SHOWMAXIMIZED : SW_SHOWNORMAL;
    if (apply({top, 0, place.left, place.top, widthOf(place), heightOf(place), SWP_NOZORDER}))
        SendMessageA(top, WM_WINDOWPOSCHANGED, 0, 0);
}

BOOL SetWindowPos(HWND window, HWND after, int x, int y, int width, int height, UINT flags) {
    return findWindow(window) && applyAll({{window, after, x, y, width, height, flags}});
}

HDWP BeginDeferWindowPos(int) { return batches().add(std::make_unique<std::vector<Change>>()); }

HDWP DeferWindowPos(HDWP batch, HWND window, HWND after, int x, int y, int width, int height, UINT flags) {
    auto* changes = batches().find(batch);
    if (!changes) return 0;
    if (!findWindow(window)) {
        EndDeferWindowPos(batch); // the caller gets 0 and can't end the batch: apply its changes now
        // Set after the batch has ended, because applying it may set another error number.
        SetLastError(ERROR_INVALID_WINDOW_HANDLE);
        return 0;
    }
    changes->push_back({window, after, x, y, width, height, flags});
    return batch;
}

BOOL EndDeferWindowPos(HDWP batch) {
    const auto changes = batches().take(batch);
    return changes && applyAll(*changes);
}

BOOL GetWindowRect(HWND handle, RECT* screen) {
    const Window* window = findWindow(handle);
    if (!window) return false;
    // Going by way of the client corner serves children and top windows alike. A child at 10 with
    // a border of 1, in a frameless top window at 100 without a border, has its client at 111 and
    // its own edge at 110.
    const POINT client = clientOnScreen(*window);
    const int border = borderOf(*window);
    const POINT at{client.x - border, client.y - border};
    *screen = {at.x, at.y, at.x + widthOf(window->place), at.y + heightOf(window->place)};
    return true;
}

BOOL GetClientRect(HWND handle, RECT* client) {
    const Window* window = findWindow(handle);
    if (!window) return false;
    const RECT area = clientOnSurface(*window);
    *client = {0, 0, widthOf(area), heightOf(area)};
    return true;
}

BOOL AdjustWindowRectEx(RECT* client, DWORD style, BOOL, DWORD exStyle) {
    // The reverse of clientOnSurface: a client area of {0, 0, 100, 50} with a border of 3 needs
    // {-3, -3, 103, 53}.
    const int border = borderOf(style, exStyle);
    *client = {client->left - border, client->top - border, client->right + border, client->bottom + border};
    return true;
}

// A direction of 1 adds the client corner's screen position, -1 takes it away.
static BOOL convert(HWND handle, POINT* point, int direction) {
    const Window* window = findWindow(handle);
    if (!window) return false;
    const POINT origin = clientOnScreen(*window);
    *point = {point->x + direction * origin.x, point->y + direction * origin.y};
    return true;
}

BOOL ClientToScreen(HWND window, POINT* point) { return convert(window, point, 1); }

BOOL ScreenToClient(HWND window, POINT* point) { return convert(window, point, -1); }

BOOL GetWindowPlacement(HWND handle, WINDOWPLACEMENT* placement) {
    const Window* window = findWindow(handle);
    if (!window) return false;
    // For a maximized top window this is the place it returns to, not the one it has now.
    const RECT& normal = window->isTop() ? window->normalPlace : window->place;
    *placement = {sizeof *placement, 0, static_cast<UINT>(window->state), {-1, -1}, {-1, -1}, normal};
    return true;
}
