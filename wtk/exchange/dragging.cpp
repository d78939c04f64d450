#include "wtk/exchange/dragging.h"

#include <utility>

#include "base/eventlistener.h"
#include "base/log.h"
#include "platform/desktop.h"
#include "platform/exchange.h"
#include "wtk/exchange/dataobject.h"
#include "wtk/exchange/icopyhooks.h"
#include "wtk/exchange/ipastehooks.h"
#include "wtk/window/idc.h"
#include "wtk/window/iwindow.h"
#include "wtk/window/timer.h"

namespace {

// The source

class DragContext : public IDragContext {
public:
    ~DragContext() override {
        if (image.hbmpDragImage) DeleteObject(image.hbmpDragImage); // the drag helper didn't take the bitmap
    }

    IDC* createDC(const Rect& area, const Point& mouse, const Color& transparent) override {
        const Reference<IDC> screen = createScreenDC();
        IDC* dc = screen ? createCompatibleDC(screen) : nullptr;
        if (!dc) return nullptr;
        const HBITMAP handle = CreateCompatibleBitmap(screen->getHandle(), area.width(), area.height());
        const Reference<IBitmap> bitmap = createBitmap(handle);
        dc->selectBitmap(bitmap);
        dc->offsetWindowOrg(area.corner());
        bitmap->detach();
        image = {{area.width(), area.height()}, mouse, handle, transparent.value};
        return dc;
    }

    SHDRAGIMAGE image{};
};

class DropSource final : public ComObject<IDropSource> {
public:
    DropSource(ICopyHooks* hooks, IDataObject* data) : ComObject(IID_IDropSource), hooks(hooks), data(data) {}

    HRESULT QueryContinueDrag(BOOL escape, DWORD keys) override {
        if (escape || keys & MK_RBUTTON) return DRAGDROP_S_CANCEL;
        if (keys & MK_LBUTTON) return S_OK;
        if (!overTarget) return DRAGDROP_S_DROP;
        ReleaseCapture();
        SetCursor(getSystemCursor(IDC_ARROW)->getHandle());
        return hooks->complete(data) ? DRAGDROP_S_DROP : DRAGDROP_S_CANCEL;
    }
    HRESULT GiveFeedback(DWORD effect) override {
        overTarget = effect & (DROPEFFECT_COPY | DROPEFFECT_MOVE | DROPEFFECT_LINK);
        return DRAGDROP_S_USEDEFAULTCURSORS;
    }

private:
    const Reference<ICopyHooks> hooks;
    IDataObject* const data; // outlives the drag
    bool overTarget = false;
};

// Shows the source's picture under the mouse, if the desktop can show drag images.
void showDragImage(IBase* source, IDataObject* data, const Point& point) {
    const auto helper = Held<IDragSourceHelper>::adopt(
        static_cast<IDragSourceHelper*>(createCOMObject(CLSID_DragDropHelper, IID_IDragSourceHelper)));
    auto* window = castTo<IWindow>(source);
    const Reference<DragContext> context = new DragContext;
    if (!helper || !window || !window->createDragImage(context, point)) return;
    if (SUCCEEDED(helper->InitializeFromBitmap(&context->image, data))) context->image.hbmpDragImage = 0;
}

// The target

DWORD toEffect(unsigned answer) {
    const unsigned kind = answer & 7;
    if (kind == IPasteHooks::copies) return DROPEFFECT_COPY;
    return kind == IPasteHooks::moves ? DROPEFFECT_MOVE : DROPEFFECT_NONE;
}

class DropTarget final : public ComObject<IDropTarget> {
public:
    DropTarget(IBase* target, IPasteHooks* hooks)
        : ComObject(IID_IDropTarget), target(target), window(castTo<IWindow>(target)), hooks(hooks),
          helper(Held<IDropTargetHelper>::adopt(static_cast<IDropTargetHelper*>(
              createCOMObject(CLSID_DragDropHelper, IID_IDropTargetHelper)))) {}
    ~DropTarget() override { removeTimerByID(restTimer); }

    HRESULT DragEnter(IDataObject* entering, DWORD, POINT screen, DWORD* effect) override {
        dumpFormats(entering);
        data = Held(entering);
        judge(screen, effect);
        addTarget(entering, target);
        if (helper) helper->DragEnter(getWindowHandle(window), entering, &screen, *effect);
        return S_OK;
    }
    HRESULT DragOver(DWORD, POINT screen, DWORD* effect) override {
        judge(screen, effect);
        if (helper) helper->DragOver(&screen, *effect);
        return S_OK;
    }
    HRESULT DragLeave() override {
        removeTimerByID(restTimer);
        const Held left = std::exchange(data, {});
        hooks->leave(target, left.get());
        addTarget(left.get(), nullptr);
        if (helper) helper->DragLeave();
        return S_OK;
    }
    HRESULT Drop(IDataObject* dropped, DWORD, POINT screen, DWORD* effect) override {
        removeTimerByID(restTimer);
        data = {};
        if (helper) helper->Drop(dropped, &screen, *effect);
        return hooks->paste(target, dropped, window->fromScreen(screen)) ? S_OK : E_UNEXPECTED;
    }

private:
    void judge(const Point& screen, DWORD* effect) {
        constexpr unsigned rest = 100;
        removeTimerByID(restTimer);
        restTimer = addTimer(rest, bindMember(this, &DropTarget::onRest), nullptr, false);
        lastPoint = screen;
        *effect = toEffect(hooks->canPaste(target, data.get(), window->fromScreen(screen)));
    }

    // A table must keep scrolling while the dragged data rests over it. Sending a mouse move to the window
    // that has the capture makes the drag ask the target again.
    void onRest(IEvent*) {
        const HWND captured = GetCapture();
        if (!captured) return;
        Point point = lastPoint;
        ScreenToClient(captured, &point);
        SendMessageA(captured, WM_MOUSEMOVE, 0, point.packed());
    }

    const Reference<IBase> target;
    const Reference<IWindow> window;
    const Reference<IPasteHooks> hooks;
    const Held<IDropTargetHelper> helper;
    Held<IDataObject> data; // the data that is being dragged over the window
    Point lastPoint;        // on the screen
    unsigned restTimer = noTimer;
};

HWND findTargetWindow(IBase* target) {
    if (!castTo<IWindow>(target)) cout << "TARGET IS NOT A WINDOW!" << endl;
    return getWindowHandle(target);
}

} // namespace

bool doDragging(IBase* source, ICopyHooks* hooks, const Point& point) {
    static const UINT inDragLoop = RegisterClipboardFormatA("InShellDragLoop");
    const Reference<IBase> kept = source;
    const auto data = Held<IDataObject>::adopt(createDataObject(hooks));
    if (!hooks->fill(source, data.get())) return false;
    constexpr DWORD allowed = DROPEFFECT_COPY | DROPEFFECT_MOVE;
    setDropEffect(data.get(), allowed);
    const DWORD yes = 1;
    setData(data.get(), inDragLoop, &yes, sizeof yes);
    addSource(data.get(), source);
    showDragImage(source, data.get(), point);

    const auto dropSource = Held<IDropSource>::adopt(new DropSource(hooks, data.get()));
    DWORD effect = DROPEFFECT_NONE;
    return DoDragDrop(data.get(), dropSource.get(), allowed, &effect) == DRAGDROP_S_DROP;
}

bool registerDropTarget(IBase* target, IPasteHooks* hooks) {
    const HWND window = findTargetWindow(target);
    const auto dropTarget = Held<IDropTarget>::adopt(new DropTarget(target, hooks));
    return SUCCEEDED(RegisterDragDrop(window, dropTarget.get()));
}

void unregisterDropTarget(IBase* target) { RevokeDragDrop(findTargetWindow(target)); }
