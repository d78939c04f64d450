#include "api/routing/showerror.h"
#include "api/services.h"
#include "app/application.h"
#include "app/mainwindow.h"
#include "base/check.h"
#include "base/client.h"
#include "menus/menus.h"
#include "platform/desktop.h"
#include "platform/testing.h"
#include "tests/fuzz/hostilerouter.h"
#include "tests/fuzz/quiet.h"
#include "wtk/persist/settings.h"

// The main window comes back with any layout, talks to a router that answers anything, and saves its layout
// again. The input is a list of values, and then a list of steps. A value is: whose record it is (1 byte,
// 0x80 and above end the list), its key (1 byte), a length (1 byte) and so many bytes, which are record
// numbers where a record names others. The steps are those of the map, and the user's keys.

static const char* const keys[] = {"open",   "wm-id",   "dboard", "type", "subtype", "name", "tid",
                                   "bounds", "winsize", "maxz",   "hpwd", "addr",    "user"};
static constexpr unsigned lists = 3; // keys that name records

static void load(Input& input) {
    vector<nv::bytes> records;
    for (unsigned char id = 0; id < 8; ++id) records.push_back({0, 0, 2, 'i', 'd', 0, 4, id, 0, 0, 0});
    loadSettings(records);
    vector<unsigned> numbers;
    while (!input.isOver()) {
        const unsigned id = input.takeByte();
        if (id >= 0x80) return;
        const unsigned key = input.takeByte() % std::size(keys);
        const nv::bytes value = input.takeBytes();
        numbers.assign(value.size(), 0);
        std::copy(value.begin(), value.end(), numbers.begin());
        const string packed = key < lists ? packArray32(numbers) : packArray8(numbers);
        getSettings(id % 8, nullptr, 0)->set(keys[key], packed);
    }
}

static void play(HostileRouter& router, Input& input) {
    while (!input.isOver()) {
        const unsigned step = input.takeByte() % 4, number = input.takeByte();
        if (step == 0)
            router.reply(number, input.takeMessage());
        else if (step == 1)
            router.notify(number, input.takeMessage());
        else if (step == 2)
            testdesk::advance(number * 10);
        else
            testdesk::stroke(int(number));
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

    Input input(data, size);
    load(input);
    Application application;
    prepareApp(&application);
    loadAllSettings();
    check(getMainWindow()->isShown());
    getMainWindow()->setBounds(nullptr, {0, 0, 320, 160}, 0); // to paint less and try more
    play(router, input);
    testdesk::advance(6000); // for windows that nobody brings back
    saveAllSettings();
    check(getSettings(0, nullptr, 0));
    getMainWindow()->destroy();
    testdesk::settle();
    router.answerAll();
    testdesk::advance(10000);
    return 0;
}
