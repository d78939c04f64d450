/*
 * Shows the picture of a drag in a topmost popup window. InitializeFromBitmap builds the image and
 * leaves it in `waiting` with the address of its data object, and takeDragImage hands it to the
 * drag of that data. The window paints the bitmap whose handle lies in its user data, and its
 * overlay region leaves out the pixels of the colour key.
 */
#include "platform/exchange/dragimage.h"

#include "platform/comobject.h"
#include "platform/drawing/objects.h"
#include "platform/windows/window.h"

namespace {

// The image that the helper has made, until the drag of that data takes it (takeDragImage).
struct {
    const IDataObject* data = nullptr; // only compared, never followed: the object may be gone
    std::unique_ptr<DragImage> image;
} waiting;

class Helper final : public ComObject<IDragSourceHelper> {
public:
    Helper() : ComObject(IID_IDragSourceHelper) {}

    HRESULT InitializeFromBitmap(SHDRAGIMAGE* image, IDataObject* data) override {
        // A refused call leaves the bitmap with the caller. One that succeeds destroys an image
        // that is still waiting.
        if (!image || !data || !findObject<Bitmap>(image->hbmpDragImage)) return E_INVALIDARG;
        waiting = {data, std::make_unique<DragImage>(*image)};
        return S_OK;
    }
};

// Collects each row as runs of pixels that differ from `transparent`. With T for a transparent
// pixel, the row T A A T B gives the runs 1 to 3 and 4 to 5, ends excluded.
Region allBut(std::uint32_t transparent, const Surface& picture) {
    Region shape;
    for (int y = 0; y < picture.height; ++y) {
        const std::uint32_t *row = picture.row(y), *end = row + picture.width;
        Region line;
        for (const std::uint32_t* from = row; from != end;) {
            from = std::find_if(from, end, [&](std::uint32_t pixel) { return pixel != transparent; });
            const std::uint32_t* to = std::find(from, end, transparent);
            line.add(RECT{static_cast<LONG>(from - row), y, static_cast<LONG>(to - row), y + 1});
            from = to;
        }
        shape.add(line);
    }
    return shape;
}

LRESULT paintImage(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message != WM_PAINT) return DefWindowProcA(window, message, wParam, lParam);
    PAINTSTRUCT paint;
    const HDC screen = BeginPaint(window, &paint), picture = CreateCompatibleDC(screen);
    SelectObject(picture, static_cast<HBITMAP>(GetWindowLongA(window, GWL_USERDATA)));
    BitBlt(screen, 0, 0, paint.rcPaint.right, paint.rcPaint.bottom, picture, 0, 0, SRCCOPY);
    DeleteDC(picture);
    EndPaint(window, &paint);
    return 0;
}

} // namespace

DragImage::DragImage(const SHDRAGIMAGE& description)
    : bitmap(description.hbmpDragImage), grip(description.ptOffset) {
    // With grip.y at -16, showAt puts a window for a mouse at y 100 at 100 + 16 = 116.
    constexpr int rowHeight = 16;
    // An opaque picture goes below the mouse, or it would hide the drop target.
    if (!display().canBlend()) grip.y = -rowHeight;

    WNDCLASSA kind{};
    kind.lpfnWndProc = paintImage;
    kind.lpszClassName = "kestrun_dragimage";
    RegisterClassA(&kind);
    // Needs a handle that names a Bitmap; the helper checks this before it makes the image.
    const Surface& picture = *findObject<Bitmap>(bitmap)->picture;
    window = CreateWindowExA(WS_EX_TOPMOST | WS_EX_TOOLWINDOW, kind.lpszClassName, "", WS_POPUP, 0, 0,
                             picture.width, picture.height, 0, 0, nullptr, nullptr);
    // The window is created hidden, so its user data is in place before showAt brings the first
    // paint.
    if (Window* made = findWindow(window)) {
        made->userData = bitmap;
        made->overlay = allBut(pixelOf(description.crColorKey), picture);
    }
}

DragImage::~DragImage() {
    // The window goes first, because its painting uses the bitmap.
    DestroyWindow(window);
    DeleteObject(bitmap);
}

void DragImage::showAt(POINT mouse) {
    SetWindowPos(window, HWND_TOP, mouse.x - grip.x, mouse.y - grip.y, 0, 0,
                 SWP_NOSIZE | SWP_NOACTIVATE | SWP_SHOWWINDOW);
}

IUnknown* createDragImageHelper() { return new Helper; }

std::unique_ptr<DragImage> takeDragImage(IDataObject* data) {
    // The image leaves `waiting` in either case. If it belongs to other data, it is destroyed on
    // return and can't turn up in a later drag.
    std::unique_ptr<DragImage> image = std::move(waiting.image);
    return waiting.data == data ? std::move(image) : nullptr;
}
