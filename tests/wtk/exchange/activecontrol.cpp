#include "wtk/exchange/activecontrol.h"

#include "platform/comobject.h"
#include "tests/wtk/windowtest.h"
#include "wtk/exchange/istatustext.h"

namespace {

constexpr GUID controlClass{1, 2, 3, {}};
constexpr HWND controlWindow = 77;

struct Status : IStatusText {
    void setText(const string& text) override { shown = text.c_str(); }
    std::string shown;
};

// Needs its site first, and speaks to it when it is activated.
class Control : public ComObject<IOleObject>, public IOleInPlaceObject {
public:
    explicit Control(bool hasWindow) : ComObject<IOleObject>(IID_IOleObject), hasWindow(hasWindow) {
        ++living;
    }
    ~Control() override { --living; }

    HRESULT QueryInterface(const GUID& wanted, void** object) override {
        if (wanted == IID_IOleInPlaceObject)
            return queryInterface(wanted, object, wanted, static_cast<IOleInPlaceObject*>(this));
        return ComObject::QueryInterface(wanted, object);
    }
    ULONG AddRef() override { return ComObject::AddRef(); }
    ULONG Release() override { return ComObject::Release(); }

    HRESULT GetMiscStatus(DWORD, DWORD* status) override {
        *status = OLEMISC_SETCLIENTSITEFIRST;
        return S_OK;
    }
    HRESULT SetClientSite(IOleClientSite* given) override {
        site = Held(given);
        return S_OK;
    }
    HRESULT DoVerb(LONG, MSG*, IOleClientSite*, LONG, HWND, const RECT*) override {
        IOleInPlaceSite* place = nullptr;
        site->QueryInterface(IID_IOleInPlaceSite, reinterpret_cast<void**>(&place));
        IOleInPlaceFrame* frame = nullptr;
        IUnknown* document = nullptr;
        RECT position, clip;
        OLEINPLACEFRAMEINFO info;
        place->GetWindowContext(&frame, &document, &position, &clip, &info);
        frame->GetWindow(&host);
        frame->SetStatusText(u"Load\u0169ng"); // the low byte of the fifth is an "i"
        frame->Release();
        place->Release();
        return S_OK;
    }
    HRESULT GetWindow(HWND* window) override {
        *window = controlWindow;
        return hasWindow ? S_OK : E_FAIL;
    }
    HRESULT ContextSensitiveHelp(BOOL) override { return E_NOTIMPL; }

    static inline int living = 0;
    static inline HWND host = 0;

private:
    const bool hasWindow;
    Held<IOleClientSite> site;
};

class ActiveControl : public WindowTest {
protected:
    const Reference<IWindow> host = new HostWindow;
    const Reference<Status> status = new Status;
    ~ActiveControl() override {
        provideClass(controlClass, nullptr);
        host->destroy();
    }
};

TEST_F(ActiveControl, LivesInItsHostUntilItIsReleased) {
    provideClass(controlClass, [] { return static_cast<IOleObject*>(new Control(true)); });
    IUnknown* control = nullptr;
    EXPECT_EQ(createActiveXControl(host, controlClass, &control, status), controlWindow);
    EXPECT_EQ(Control::host, host->getHandle());
    EXPECT_EQ(status->shown, "Loading");
    EXPECT_EQ(Control::living, 1);
    control->Release();
    EXPECT_EQ(Control::living, 0);
}

TEST_F(ActiveControl, LeavesNothingBehindWhenItFails) {
    IUnknown* control = nullptr;
    EXPECT_EQ(createActiveXControl(host, controlClass, &control, nullptr), 0u);
    provideClass(controlClass, [] { return static_cast<IOleObject*>(new Control(false)); });
    EXPECT_EQ(createActiveXControl(host, controlClass, &control, nullptr), 0u);
    EXPECT_EQ(control, nullptr);
    EXPECT_EQ(Control::living, 0);
}

} // namespace
