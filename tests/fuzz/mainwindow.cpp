// The whole client with all its menus, a restless user, and a router that lies. The input is a list of steps
// of 4 bytes: the first tells what happens, the others seed its details. When the client ends, the next one
// starts with the preferences that it has saved, and takes the steps that are left.
//
// KESTRUN_TRACE=1 prints what happens. With KESTRUN_GO_ON=1 the fuzzer keeps a finding and looks for more.
// With KESTRUN_MENU=file-list the user opens no other menu; the trace tells the names.
#include "app/mainwindow.h"

#include <span>

#include "api/connection/connection.h"
#include "api/routing/looper.h"
#include "app/application.h"
#include "app/constructors.h"
#include "base/client.h"
#include "platform/loop.h"
#include "platform/testing.h"
#include "tests/client.h"
#include "tests/fuzz/quiet.h"
#include "tests/fuzz/session/lyingrouter.h"
#include "tests/fuzz/session/ownprocess.h"
#include "tests/fuzz/session/user.h"
#include "tests/scratchfolder.h"
#include "wtk/winmgr/mainloop.h"

namespace {

constexpr std::size_t stepSize = 4;

// What is made once, and copied for each session. The client finds no folder but the scratch folder, no
// program to open an address with, and no name server.
struct World {
    World() {
        std::setvbuf(stdout, nullptr, _IOLBF, 0); // a trace ends with a crash
        if (!isTracing()) silenceLog();
        for (const char* variable : {"TMPDIR", "XDG_CONFIG_HOME", "PATH"})
            setenv(variable, own.c_str(), true);
        addTestHost("host", "192.0.2.7", 0);
        testdesk::start();
        runConstructors();
        dictionary.readDeclarations();
        router = new DemoRouter;
        router->remembersRequests = false;
        router->preferencesFile = (own + "/preferences").c_str();
        setRunOption("rport", std::to_string(router->getPort()).c_str());
    }
    void clear() {
        std::filesystem::remove_all(own);
        std::filesystem::create_directory(own);
    }

    const ScratchFolder scratch;
    const std::string own = scratch / "client";
    const std::vector<std::string> files{scratch.write("empty", ""),
                                         scratch.write("tree/large", noise(100000)), scratch / "tree",
                                         scratch / "missing"};
    Dictionary dictionary;
    DemoRouter* router; // stays until the process ends
    std::size_t& stepsTaken = *static_cast<std::size_t*>(allocateShared(sizeof(std::size_t)));
};

class Play : private IAppHooks {
public:
    Play(World& world, std::span<const uint8_t> input) : world(world), input(input) {}
    void run();

private:
    struct Deed {
        const char* name;
        unsigned share; // of the 256 values of a step's first byte
        void (RestlessUser::*ofUser)(Dice&);
        void (Play::*other)(Dice&) = nullptr;
    };
    static const Deed deeds[];

    bool isOver() const { return (world.stepsTaken + 1) * stepSize > input.size(); }
    Dice takeStep(const Deed*& deed);
    IWindow* start() override { return application->start(); }
    bool filterMessage(const MSG& message) override;
    void logIn();
    void onLinkStatus(ILinkStatusEvent* event);
    void step();
    void driveInnerLoop();
    void calmDown();

    void changeMood(Dice& dice) { router->changeMood(dice); }
    void notify(Dice& dice) { router->notify(dice); }
    void flood(Dice& dice) { router->flood(dice); }
    void wait(Dice& dice);
    void perhapsEnd(Dice& dice) { dice.oneIn(3) ? end(dice) : wait(dice); } // a start takes long
    void end(Dice& dice);

    World& world;
    const std::span<const uint8_t> input;
    const Reference<LyingRouter> router = new LyingRouter(*world.router, world.dictionary);
    RestlessUser user{world.files};
    Reference<IAppHooks> application;
    bool isLinked = false;
    int emptyMessages = 0; // in a row
    Dice loopDice;
    int loopsLeft = 0; // menus and drags that the present step may still drive
};

const Play::Deed Play::deeds[] = {
    {"open a menu", 14, &RestlessUser::openMenu},
    {"turn a page", 18, &RestlessUser::turnPage},
    {"raise a window", 5, &RestlessUser::raiseWindow},
    {"close a window", 5, &RestlessUser::closeWindow},
    {"resize a window", 3, &RestlessUser::resizeWindow},
    {"press a button", 40, &RestlessUser::pressButton},
    {"click a row", 30, &RestlessUser::clickRow},
    {"click a widget", 24, &RestlessUser::clickWidget},
    {"click anywhere", 6, &RestlessUser::clickAnywhere},
    {"choose a value", 12, &RestlessUser::chooseValue},
    {"drag", 7, &RestlessUser::drag},
    {"drop files", 2, &RestlessUser::dropFiles},
    {"turn the wheel", 3, &RestlessUser::turnWheel},
    {"point", 3, &RestlessUser::point},
    {"strike keys", 16, &RestlessUser::strikeKey},
    {"fill a field", 14, &RestlessUser::fillField},
    {"change the mood", 8, nullptr, &Play::changeMood},
    {"notify", 30, nullptr, &Play::notify},
    {"flood", 1, nullptr, &Play::flood},
    {"wait", 14, nullptr, &Play::wait},
    {"perhaps end", 1, nullptr, &Play::perhapsEnd},
};

Dice Play::takeStep(const Deed*& deed) {
    unsigned bytes;
    std::memcpy(&bytes, &input[world.stepsTaken++ * stepSize], stepSize);
    deed = deeds;
    for (unsigned left = bytes & 0xff; left >= deed->share; ++deed) left -= deed->share;
    return Dice(bytes);
}

// The link is a real one, so that it can break; but the messages take the short way.
void Play::logIn() {
    const Deed* unused;
    Dice dice = takeStep(unused);
    if (dice.oneIn(4)) world.router->board = {"x86", "x86", "x86"};
    if (dice.oneIn(12)) world.router->policy &= dice.any() | dice.any();
    world.router->hasDefaultConfiguration = dice.oneIn(20);

    getLooper()->setProxy(router);
    application = createApplication("127.0.0.1", "admin", {});
    testdesk::setStep([this] { processMessage(this); });
    prepareApp(this);
    getConnection()->addStatusListener(bindMember(this, &Play::onLinkStatus));
    testdesk::waitUntil([&] { return isLinked; });
    if (dice.oneIn(4)) router->changeMood(dice);
    router->talk(dice);
    if (getMainWindow()->isShown()) ShowWindow(getMainWindow()->getHandle(), SW_SHOWMAXIMIZED);
    router->changeMood(dice);
    user.openMenu(dice);
    router->talk(dice);
}

void Play::onLinkStatus(ILinkStatusEvent* event) {
    isLinked = event->getState() == ILinkStatusEvent::connected;
    if (!isLinked) router->hangUp();
}

void Play::step() {
    beginStep();
    const Deed* deed;
    Dice dice = takeStep(deed);
    if (isTracing()) std::printf("step %zu: %s\n", world.stepsTaken, deed->name);
    loopDice = Dice(dice.any());
    loopsLeft = 4;
    testdesk::whenMenuOpens([this] { driveInnerLoop(); });
    if (deed->ofUser && !dice.oneIn(8)) user.answerBox(dice);
    deed->ofUser ? (user.*deed->ofUser)(dice) : (this->*deed->other)(dice);
    testdesk::advance(1);
    if (!dice.oneIn(8)) router->talk(dice);
}

// The router goes on while a menu is open or something is dragged.
void Play::driveInnerLoop() {
    if (--loopsLeft > 0) testdesk::whenMenuOpens([this] { driveInnerLoop(); });
    if (loopDice.oneIn(3)) router->notify(loopDice);
    if (loopDice.oneIn(8)) wait(loopDice);
    router->talk(loopDice);
    user.leaveInnerLoop(loopDice);
}

// A download that another program waits for has a loop of its own, which gets empty messages meanwhile.
bool Play::filterMessage(const MSG& message) {
    constexpr int idle = 10;
    emptyMessages = message.message == WM_NULL ? emptyMessages + 1 : 0;
    if (emptyMessages < idle) return application->filterMessage(message);
    emptyMessages = 0;
    if (loopDice.oneIn(3)) router->notify(loopDice);
    if (loopDice.oneIn(3)) user.pressButton(loopDice);
    if (loopDice.oneIn(10)) user.closeWindow(loopDice);
    wait(loopDice);
    return true;
}

void Play::wait(Dice& dice) {
    for (int left = dice.between(1, 3); left > 0; --left) {
        testdesk::advance(dice.oneIn(20) ? 11000 : dice.pick({100, 600, 1000, 1000}));
        router->talk(dice);
    }
}

// With its windows open: the user leaves, or the link breaks.
void Play::end(Dice& dice) {
    if (dice.oneIn(3)) {
        getConnection()->close(false, "cut");
        testdesk::advance(3000);
    } else {
        static_cast<MainWindow*>(getMainWindow())->shutDown();
        router->talk(dice);
        testdesk::advance(11000);
    }
    getMainWindow()->destroy();
    testdesk::settle();
}

// When the router tells the truth again, all comes to rest.
void Play::calmDown() {
    constexpr int mostTalks = 100, longestTimeout = 11000;
    Dice dice;
    router->becomeHonest();
    testdesk::whenMenuOpens(nullptr);
    for (int pass = 0; pass < 2; ++pass) {
        beginStep();
        for (int talks = 0; !router->talk(dice); ++talks)
            if (talks == mostTalks) reportFinding("the client asks without end");
        user.closeAll(dice);
        testdesk::advance(longestTimeout);
    }
    router->talk(dice);
    if (isLinked) user.checkClosedWindowsAreFreed(); // else some wait for replies that never come
}

void Play::run() {
    logIn();
    while (!isOver()) step();
    calmDown();
    Dice dice;
    end(dice);
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static World world;
    world.clear();
    for (world.stepsTaken = 0; (world.stepsTaken + 1) * stepSize <= size;) {
        if (runInOwnProcess([&] { Play(world, {data, size}).run(); })) continue;
        if (!std::getenv("KESTRUN_GO_ON")) std::exit(EXIT_FAILURE);
        break;
    }
    return 0;
}

// A changed step changes what all later ones meet, so small changes are no better than large ones: a
// beginning that has led somewhere gets a new end.
extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t longest, unsigned seed) {
    constexpr size_t mostKept = 200; // steps
    Dice dice(seed);
    const size_t kept = dice.oneIn(3) ? 0 : dice.below(std::min(size / stepSize, mostKept) + 1) * stepSize;
    const size_t whole = std::min(longest, kept + dice.between(100, 250) * stepSize);
    for (size_t at = kept; at < whole; ++at) data[at] = dice.any();
    return whole;
}
