/*
 * Keeps the device contexts in a table of handles and carries out the calls that open them, close
 * them and change their state. A call looks its context up by handle and reports failure when
 * there is none. Clipping rests on three regions: what the surface allows, what the program has
 * set, and their overlap, which has to be worked out again after a change to either. Positions
 * arrive as logical points and are shifted by the origin into pixels, the form in which clips are
 * stored.
 */
#include "platform/drawing/context.h"

#include "platform/canvas.h"
#include "platform/handles.h"
#include "platform/testing.h"

static HandleTable<Context>& contexts() {
    static auto& table = *new HandleTable<Context>; // never destroyed: still used while the process ends
    return table;
}

Context* findContext(HDC handle) { return contexts().find(handle); }

// Keeps the handle beside the object, because SelectObject must later hand back the handle of
// whatever it replaces.
template<class Kind> static Context::Selected<Kind> stockObject(int which) {
    HGDIOBJ handle = GetStockObject(which);
    return {handle, findObject<Kind>(handle)};
}

// The bitmap slot stays empty here, so get<Bitmap>() may be called only on a context in memory.
Context::Context(Surface* surface, POINT origin, Region visible)
    : surface(surface), memory(false), origin(origin), visible(std::move(visible)),
      objects(stockObject<Pen>(BLACK_PEN), stockObject<Brush>(WHITE_BRUSH),
              stockObject<Font>(DEFAULT_GUI_FONT), Selected<Bitmap>()) {
    // The parameter of the same name has been moved from, hence this->. The cut keeps painting
    // inside the surface's rows, even if the caller's region reaches further.
    if (surface) this->visible.intersect(RECT{0, 0, surface->width, surface->height});
    narrow();
}

Context::Context()
    : memory(true), objects(stockObject<Pen>(BLACK_PEN), stockObject<Brush>(WHITE_BRUSH),
                            stockObject<Font>(DEFAULT_GUI_FONT), stockObject<Bitmap>(SMALLEST_BITMAP)) {
    bitmapChanged();
}

// A bitmap that still named this context as its holder could not be selected into another one.
Context::~Context() {
    if (memory) get<Bitmap>().holder = 0;
}

// The surface pointer does not own anything: the selected bitmap keeps the picture alive. The
// program's clip is kept and now applies to the new bitmap's area.
void Context::bitmapChanged() {
    surface = get<Bitmap>().picture.get();
    visible = Region(RECT{0, 0, surface->width, surface->height});
    narrow();
}

// Must follow every change to the visible region or the clip, since painting looks only at the
// result.
void Context::narrow() {
    allowed = visible;
    if (clip) allowed.intersect(*clip);
}

// Grows one rectangle around everything: {0, 0, 10, 10} and then {20, 5, 30, 15} give {0, 0, 30,
// 15}.
void Context::noteDrawn(const RECT& pixels) {
    const RECT before = drawn;
    UnionRect(&drawn, &before, &pixels);
}

void Context::setClip(std::optional<Region> pixels) {
    clip = std::move(pixels);
    narrow();
}

// An empty result means that there was no clip. Passing it to setClip opens the whole visible area
// again.
std::optional<Region> Context::clipTo(const RECT& pixels) {
    std::optional<Region> before = clip;
    Region narrower = programClip();
    narrower.intersect(pixels);
    setClip(std::move(narrower));
    return before;
}

RECT Context::toPixels(const RECT& area) const { return shifted(area, origin.x, origin.y); }

RECT Context::toLogical(const RECT& pixels) const { return shifted(pixels, -origin.x, -origin.y); }

// Opening and closing contexts

HDC openContext(Surface* surface, POINT origin, Region visible) {
    return contexts().add(std::make_unique<Context>(surface, origin, std::move(visible)));
}

void closeContext(HDC context) { contexts().take(context); }

// The given context is only checked, and null is accepted. The new one starts with the stock
// objects, whatever the other has selected.
HDC CreateCompatibleDC(HDC context) {
    if (testdesk::takeFailure("CreateCompatibleDC") || (context && !findContext(context))) return 0;
    return contexts().add(std::make_unique<Context>());
}

BOOL DeleteDC(HDC handle) {
    Context* context = findContext(handle);
    if (!context) return false;
    // A context that was opened on a surface is refused here and stays in the table; closeContext
    // removes it.
    if (!context->inMemory()) {
        SetLastError(ERROR_INVALID_HANDLE);
        return false;
    }
    contexts().take(handle);
    return true;
}

// State

static bool canHold(Context& context, HGDIOBJ handle, const Bitmap& bitmap) {
    // A bitmap belongs to one context at a time. Selecting the one that is already selected here
    // is allowed, although it has a holder.
    return context.inMemory() && (!bitmap.holder || handle == context.selected<Bitmap>().handle);
}

// The type of the object decides which slot it goes into, and the handle that was in that slot is
// returned. Zero means failure, and nothing has changed then.
HGDIOBJ SelectObject(HDC handle, HGDIOBJ objectHandle) {
    Context* context = findContext(handle);
    DrawingObject* object = context ? findObject(objectHandle) : nullptr;
    if (!object) return 0;

    auto select = [&]<class Kind>(const std::shared_ptr<Kind>& shared) {
        return std::exchange(context->selected<Kind>(), {objectHandle, shared}).handle;
    };
    auto bitmap = std::get_if<std::shared_ptr<Bitmap>>(object);
    // Pens, brushes and fonts can be selected in many contexts at once, so they need no holder.
    if (!bitmap) return std::visit(select, *object);

    if (!canHold(*context, objectHandle, **bitmap)) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return 0;
    }
    // The old bitmap must be released while it is still in the slot. If the same bitmap is
    // selected again, its holder is cleared here and set again below.
    context->get<Bitmap>().holder = 0;
    HGDIOBJ previous = select(*bitmap);
    // The stock bitmap has no single holder: every new context in memory starts with it.
    if (objectHandle != GetStockObject(SMALLEST_BITMAP)) (*bitmap)->holder = handle;
    // Comes after the exchange, because it takes the surface from the bitmap that is in the slot.
    context->bitmapChanged();
    return previous;
}

int SetROP2(HDC handle, int mix) {
    Context* context = findContext(handle);
    if (!context) return 0;
    // Any other mix is refused, and the current one stays in force.
    if (mix != R2_COPYPEN && mix != R2_XORPEN) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return 0;
    }
    return std::exchange(context->mix, mix);
}

int SetBkMode(HDC handle, int mode) {
    Context* context = findContext(handle);
    return context ? std::exchange(context->backgroundMode, mode) : 0;
}

COLORREF SetBkColor(HDC handle, COLORREF color) {
    Context* context = findContext(handle);
    // Colours are stored in the surface's pixel form, so the old one is converted back for the
    // caller.
    return context ? colorOf(std::exchange(context->background, pixelOf(color))) : CLR_INVALID;
}

COLORREF SetTextColor(HDC handle, COLORREF color) {
    Context* context = findContext(handle);
    return context ? colorOf(std::exchange(context->textColor, pixelOf(color))) : CLR_INVALID;
}

BOOL OffsetViewportOrgEx(HDC handle, int dx, int dy, POINT*) {
    Context* context = findContext(handle);
    // Adds to the present origin: (5, 5) moved by (3, -1) becomes (8, 4).
    if (context) context->moveOrigin(dx, dy);
    return context != nullptr;
}

// Moving the window origin moves the drawing in the opposite direction.
BOOL OffsetWindowOrgEx(HDC handle, int dx, int dy, POINT*) {
    return OffsetViewportOrgEx(handle, -dx, -dy, nullptr);
}

// Clipping

static int kindOf(const Region& region) {
    return region.isEmpty() ? NULLREGION : region.rectangles().size() == 1 ? SIMPLEREGION : COMPLEXREGION;
}

int GetClipBox(HDC handle, RECT* box) {
    Context* context = findContext(handle);
    if (!context || !box) return ERROR;
    // Includes the limits of the surface, not just the clip that the program has set.
    const Region& touchable = context->touchable();
    *box = touchable.isEmpty() ? RECT{} : context->toLogical(touchable.bounds());
    return kindOf(touchable);
}

// Accepts only a null region, which removes the program's clip.
int SelectClipRgn(HDC handle, HRGN none) {
    Context* context = findContext(handle);
    if (!context) return ERROR;
    if (none) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return ERROR;
    }
    context->setClip({});
    return kindOf(context->touchable());
}

// Without a clip, the change starts from the whole visible area, so excluding a rectangle leaves
// everything around it. The result is stored in pixels: moving the origin later does not move the
// clip.
static int changeClip(HDC handle, const RECT& area, void (Region::*change)(const RECT&)) {
    Context* context = findContext(handle);
    if (!context) return ERROR;
    Region clip = context->programClip();
    (clip.*change)(context->toPixels(area));
    context->setClip(std::move(clip));
    return kindOf(context->touchable());
}

int IntersectClipRect(HDC handle, int left, int top, int right, int bottom) {
    return changeClip(handle, {left, top, right, bottom}, &Region::intersect);
}

int ExcludeClipRect(HDC handle, int left, int top, int right, int bottom) {
    return changeClip(handle, {left, top, right, bottom}, &Region::subtract);
}

BOOL PtVisible(HDC handle, int x, int y) {
    Context* context = findContext(handle);
    if (!context) return false;
    POINT pixel = context->toPixels(x, y);
    return context->touchable().contains(pixel.x, pixel.y);
}

BOOL RectVisible(HDC handle, const RECT* area) {
    Context* context = findContext(handle);
    if (!context || !area) return false;
    // One common part is enough; the area need not be visible as a whole.
    return context->touchable().touches(context->toPixels(*area));
}

// Reading also resets the record, so the next call reports only what is drawn after this one. The
// origin of this moment is used, even if it has moved since the drawing.
BOOL TakeDrawnRect(HDC handle, RECT* area) {
    Context* context = findContext(handle);
    if (!context || !area) return false;
    *area = context->toLogical(context->takeDrawn());
    return true;
}
