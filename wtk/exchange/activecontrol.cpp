/*
 * Starts a COM control for one of the program's windows and hands back the control's own window.
 * The steps build on each other: the object is created, offered a site, activated in place and
 * only then asked for its window, since it may have none before it is active. The site is the
 * control's way back to the program: it names the host's window, plays the frame and passes status
 * texts on.
 */
#include "wtk/exchange/activecontrol.h"

#include "base/client.h"
#include "base/log.h"
#include "base/reference.h"
#include "wtk/exchange/dataobject.h"
#include "wtk/exchange/istatustext.h"
#include "wtk/window/iwindow.h"

namespace {

// Answers a control's questions about the window that hosts it. It offers no menus, borders, tools or undo.
class Site final : public ComObject<IOleClientSite>, public IOleInPlaceSite, public IOleInPlaceFrame {
public:
    Site(IWindow* host, IStatusText* status)
        : ComObject<IOleClientSite>(IID_IOleClientSite), host(host), status(status) {}

    // The in-place site needs its own cast because each interface base has its own address within
    // the object; other requests go to the base class. A control gets the frame from
    // GetWindowContext, not from here.
    HRESULT QueryInterface(const GUID& wanted, void** object) override {
        if (wanted == IID_IOleInPlaceSite)
            return queryInterface(wanted, object, wanted, static_cast<IOleInPlaceSite*>(this));
        return ComObject::QueryInterface(wanted, object);
    }
    // Several bases declare AddRef and Release. Forwarding both gives the whole object one count,
    // whichever interface a control holds.
    ULONG AddRef() override { return ComObject::AddRef(); }
    ULONG Release() override { return ComObject::Release(); }

    HRESULT GetWindow(HWND* window) override {
        *window = getWindowHandle(host);
        return S_OK;
    }
    HRESULT GetWindowContext(IOleInPlaceFrame** frame, IUnknown** document, RECT* position, RECT* clip,
                             OLEINPLACEFRAMEINFO* info) override {
        // The frame handed out is this same object, and the control releases it when done, so it
        // needs a reference of its own.
        AddRef();
        *frame = this;
        *document = nullptr;
        *position = *clip = {};
        *info = {};
        return S_OK;
    }
    HRESULT SetStatusText(const char16_t* text) override {
        // A null text ends up as an empty one, which is still passed on to the status.
        string narrow;
        while (text && *text) narrow += static_cast<char>(*text++);
        if (status) status->setText(narrow);
        return S_OK;
    }

    HRESULT ShowObject() override { return S_OK; }
    HRESULT OnShowWindow(BOOL) override { return S_OK; }
    HRESULT CanInPlaceActivate() override { return S_OK; }
    HRESULT OnInPlaceActivate() override { return S_OK; }
    HRESULT OnUIActivate() override { return S_OK; }
    HRESULT OnUIDeactivate(BOOL) override { return S_OK; }
    HRESULT OnInPlaceDeactivate() override { return S_OK; }
    HRESULT DiscardUndoState() override { return S_OK; }
    HRESULT DeactivateAndUndo() override { return S_OK; }
    HRESULT OnPosRectChange(const RECT*) override { return S_OK; }
    HRESULT SetActiveObject(IUnknown*, const char16_t*) override { return S_OK; }

    HRESULT Scroll(SIZE) override { return S_FALSE; }
    HRESULT SaveObject() override { return E_FAIL; }
    HRESULT GetMoniker(DWORD, DWORD, IUnknown**) override { return E_NOTIMPL; }
    HRESULT GetContainer(IUnknown**) override { return E_NOTIMPL; }
    HRESULT RequestNewObjectLayout() override { return E_NOTIMPL; }
    HRESULT ContextSensitiveHelp(BOOL) override { return E_NOTIMPL; }
    HRESULT GetBorder(RECT*) override { return E_NOTIMPL; }
    HRESULT RequestBorderSpace(const RECT*) override { return E_NOTIMPL; }
    HRESULT SetBorderSpace(const RECT*) override { return E_NOTIMPL; }
    HRESULT InsertMenus(HMENU, LONG*) override { return E_NOTIMPL; }
    HRESULT SetMenu(HMENU, HANDLE, HWND) override { return E_NOTIMPL; }
    HRESULT RemoveMenus(HMENU) override { return E_NOTIMPL; }
    HRESULT EnableModeless(BOOL) override { return E_NOTIMPL; }
    HRESULT TranslateAccelerator(MSG*, WORD) override { return E_NOTIMPL; }

private:
    // Held because the control may keep the site, and call it, long after createActiveXControl has
    // returned.
    const Reference<IWindow> host;
    const Reference<IStatusText> status;
};

// Asks an object for another of its interfaces. If it has none, logs the complaint and returns null.
template<class Interface> Held<Interface> ask(IUnknown* object, const GUID& id, const char* complaint) {
    // Stays null if the query fails, so the result is then empty. On success the query has already
    // added a reference, which the result adopts and later drops.
    void* found = nullptr;
    if (FAILED(object->QueryInterface(id, &found))) cout << complaint << endl;
    return Held<Interface>::adopt(static_cast<Interface*>(found));
}

} // namespace

HWND createActiveXControl(IWindow* host, const GUID& classId, IUnknown** control, IStatusText* status) {
    const auto made = Held<IUnknown>::adopt(static_cast<IUnknown*>(createCOMObject(classId, IID_IUnknown)));
    if (!made) return 0;
    const auto object = ask<IOleObject>(made.get(), IID_IOleObject, "no IOleObject");
    if (!object) return 0;

    const auto site = Held<IOleClientSite>::adopt(new Site(host, status));
    // Stays 0 if the control can't tell its status, and the site then reaches it only as an
    // argument of DoVerb.
    DWORD demands = 0;
    object->GetMiscStatus(DVASPECT_CONTENT, &demands);
    if (demands & OLEMISC_SETCLIENTSITEFIRST) object->SetClientSite(site.get());
    // The control starts with an empty rectangle under the main window; giving it a place and a
    // size is left to the host.
    const RECT nowhere{};
    object->DoVerb(OLEIVERB_INPLACEACTIVATE, nullptr, site.get(), 0, getWindowHandle(getMainWindow()),
                   &nowhere);

    const auto inPlace = ask<IOleInPlaceObject>(made.get(), IID_IOleInPlaceObject, "no IOleInPlaceObject");
    if (!inPlace) return 0;
    HWND window = 0;
    if (FAILED(inPlace->GetWindow(&window))) {
        cout << "GetWindow failed" << endl;
        return 0;
    }
    // `made` drops its reference on return, so without this one the caller would get a pointer to
    // an object that may be gone. `control` is written only on success.
    made->AddRef(); // the caller's reference
    *control = made.get();
    return window;
}
