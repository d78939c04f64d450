#include "api/services.h"
#include "api/showerror.h"
#include "app/application.h"
#include "app/mainwindow.h"
#include "base/check.h"
#include "base/client.h"
#include "menus/menus.h"
#include "platform/desktop.h"
#include "platform/testing.h"
#include "tests/fuzz/hostilerouter.h"
#include "tests/fuzz/quiet.h"
#include "wtk/settings.h"

// The main window comes back with any layout, and saves it again. The input is a list of values: whose record
// it is (1 byte), its key (1 byte), a length (1 byte) and so many bytes, which are record numbers where a
// record names others.

static const char* const keys[] = {"open",   "wm-id",   "dboard", "type", "subtype", "name", "tid",
                                   "bounds", "winsize", "maxz",   "hpwd", "addr",    "user"};
static constexpr unsigned lists = 3; // keys that name records

static void load(Input input) {
    loadSettings(vector<nv::bytes>());
    for (unsigned id = 1, made; id < 8; ++id) getSettings(noSettings, &made, 0);
    vector<unsigned> ids;
    while (!input.isOver()) {
        IMessage* record = getSettings(input.takeByte() % 8, nullptr, 0);
        const unsigned key = input.takeByte() % std::size(keys);
        const nv::bytes value = input.takeBytes();
        ids.assign(value.size(), 0);
        std::copy(value.begin(), value.end(), ids.begin());
        if (record) record->set(keys[key], key < lists ? packArray32(ids) : packArray8(ids));
    }
}

static void startServices() {
    for (IService* (*build)() : {resourcesService, undoService, newTerminalService})
        getServiceManager()->addService(build());
    testdesk::start();
    testdesk::setStep([] {
        MSG message;
        if (GetMessageA(&message, 0, 0, 0)) DispatchMessageA(&message);
    });
}

struct Application : IAppHooks {
    IWindow* start() override {
        auto* window = new MainWindow("Layout");
        getServiceManager()->initServices();
        return window;
    }
};

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static HostileRouter router;
    silenceLog();
    [[maybe_unused]] static const bool isReady = (startServices(), true);
    getLooper()->setProxy(&router);
    setErrorBox([](const string&, const string&) {});

    load({data, size});
    Application application;
    prepareApp(&application);
    loadAllSettings();
    testdesk::advance(6000); // for windows that nobody brings back
    check(getMainWindow()->isShown());
    saveAllSettings();
    check(getSettings(0, nullptr, 0));
    getMainWindow()->destroy();
    testdesk::settle();
    router.answerAll();
    testdesk::advance(10000);
    return 0;
}
