// How the client connects, logs in, starts and ends.
#include "api/connection/connection.h"
#include "api/login/login.h"
#include "api/owners/runs.h"
#include "api/routing/inturn.h"
#include "api/routing/showerror.h"
#include "api/routing/silence.h"
#include "api/services.h"
#include "app/application.h"
#include "app/errorbox.h"
#include "app/exitservice.h"
#include "app/mainwindow.h"
#include "base/characters.h"
#include "base/client.h"
#include "base/listeners.h"
#include "base/log.h"
#include "platform/codepage.h"
#include "platform/endsignals.h"
#include "platform/exchange.h"
#include "platform/types.h"
#include "ui/terminal/view.h"
#include "wtk/window/straykeys.h"
#include "wtk/window/timer.h"
#include "wtk/winmgr/mainloop.h"
#include "wtk/winmgr/mdidesktop.h"

static constexpr unsigned patience = 300; // milliseconds before a box shows the start's progress
static constexpr unsigned longestFarewell = 5000, lookPeriod = 50; // milliseconds
static constexpr unsigned longestTitle = 79, longestText = 255;
static constexpr int secureLight = 2004;
static constexpr const char* disconnected = "Router has been disconnected!";

// The host program passes the user and the password in UTF-8, but forms store them on the router in the code
// page. As with file names, a text with a character that the code page lacks keeps its bytes.
static string toCodePage(const string& given) { return fromFileName(given.c_str()).c_str(); }

// Logs in with the user and the password in the code page. Another program may have stored them on the router
// as UTF-8, so after a refusal the bytes as given are tried too.
static void logIn(const string& user, const string& password, EventListener* listener) {
    const string ownUser = toCodePage(user), ownPassword = toCodePage(password);
    const bool differs = ownUser != user || ownPassword != password;
    const auto answered = [user, password, differs, done = Reference(listener)](IEvent* event) {
        if (differs && !binding::expect<LoginEvent>(event)->isGood())
            getLogin()->login(user, password, done);
        else
            tell(done, event);
    };
    getLogin()->login(ownUser, ownPassword, bindFunction(answered));
}

static bool isUserThere = true; // until the process is told to end: the machine may be going down

// The router chooses much of the title.
static string fitForTitle(const string& text) { return replaceControls(text.substr(0, longestTitle), ' '); }

namespace {

class AppObject : public IAppHooks {
public:
    AppObject(const string& router, const string& user, const string& password)
        : router(router), user(user), password(password) {}

    IWindow* start() override {
        OleInitialize(nullptr);
        showErrorsInBoxes();
        auto* window = new MainWindow(fitForTitle(toCodePage(user) + "@" + router + " - Gradek"));
        window->addReference();
        getServiceManager()->addService(createExitService());
        getServiceManager()->initServices();
        whenToldToEnd([] {
            isUserThere = false;
            PostMessageA(getMainWindow()->getHandle(), WM_CLOSE, 0, 0);
        });
        window->startConnection(router, user, std::exchange(password, {}));
        return window;
    }
    bool filterMessage(const MSG& message) override {
        return !isForTerminal(message) && processMDIKey(message);
    }

private:
    const string router, user;
    string password; // until the login has it
};

} // namespace

IAppHooks* createApplication(const string& router, const string& user, const string& password) {
    return new AppObject(router, user, password);
}

void MainWindow::startConnection(const string& router, const string& user, const string& password) {
    IConnection* link = getConnection();
    link->addStatusListener(bindMember(this, &MainWindow::onLinkStatus));
    link->setProgressListener(bindMember(this, &MainWindow::onLinkProgress));
    addTimer(patience, connectionInfoListener, nullptr, false);
    link->connect(router);
    logIn(user, password, bindMember(this, &MainWindow::onLoginResult));
}

// The progress of the start

static string describeRouter() {
    char port[24];
    std::snprintf(port, sizeof port, " (port %u)", getConnection()->getPort());
    return getConnection()->getAddress() + port;
}

string MainWindow::connectionInfoText() {
    const char* doing = !connected                              ? "Connecting to "
                        : phase == Phase::loggingIn             ? "Logging in "
                        : phase == Phase::retrievingPreferences ? "Retrieving preferences from "
                                                                : nullptr;
    return doing ? (doing + describeRouter() + "...").substr(0, longestText) : string();
}

void MainWindow::showConnectionInfo(IEvent*) {
    connectionInfoBox = showProgressBox("Connection Info", connectionInfoText(),
                                        bindMember(this, &MainWindow::destroyWindow));
}

void MainWindow::updateConnectionInfo() {
    if (connectionInfoBox) connectionInfoBox->setText(connectionInfoText());
}

void MainWindow::closeConnectionInfo() {
    removeTimer(connectionInfoListener, nullptr);
    if (const Reference<IMessageBox> box = std::exchange(connectionInfoBox, nullptr)) box->close();
}

// The link

void MainWindow::onLinkStatus(ILinkStatusEvent* event) {
    const bool wasConnected = std::exchange(connected, event->getState() == ILinkStatusEvent::connected);
    if (!connected) {
        onLinkLost(event->getText(), wasConnected);
        return;
    }
    updateConnectionInfo();
    if (getConnection()->isSecure()) {
        light->setIcon(getBitmapIcon(secureLight));
        light->setTooltip("Secure Mode");
    }
}

void MainWindow::onLinkLost(const string& reason, bool wasConnected) {
    closeConnectionInfo();
    if (phase == Phase::shuttingDown) {
        if (awaitsAnswers() && isUserThere) showError("Error", disconnected);
        finish(nullptr);
    } else if (!wasConnected) {
        const string text = "Could not connect to " + describeRouter() + " - " + reason + "!";
        showMessageBox("Could not connect", text.substr(0, longestText),
                       bindMember(this, &MainWindow::destroyWindow));
    } else if (phase != Phase::failed) {
        if (isShown()) saveAllSettings(); // a host may keep the layout itself
        haltWindowManager();
        fail("Error", disconnected);
    }
}

void MainWindow::onLinkProgress(ILinkProgressEvent* event) { meter->setLevel(event->getValue()); }

void MainWindow::fail(const string& title, const string& text) {
    phase = Phase::failed;
    showMessageBox(title, text, bindMember(this, &MainWindow::destroyWindow));
}

// The login

void MainWindow::onLoginResult(LoginEvent* event) {
    if (phase != Phase::loggingIn) return;
    if (!event->isGood()) {
        closeConnectionInfo();
        fail("Kestrune Gradek Error", "Wrong username or password");
        return;
    }
    if (!(getLogin()->getPolicy() & sensitivePolicy)) {
        hidePasswords->setChecked(true);
        hidePasswords->setEditable(false);
    }
    addRouterDescriptionListener(bindMember(this, &MainWindow::updateTitle));
    phase = Phase::retrievingPreferences;
    getLogin()->loadPreferences(bindMember(this, &MainWindow::onPreferencesLoaded));
    updateConnectionInfo();
}

void MainWindow::onPreferencesLoaded(IEvent*) {
    cout << "loading all settings" << endl;
    loadAllSettings();
    cout << "startServices" << endl;
    getServiceManager()->startServices();
    cout << "startServices done" << endl;
}

void MainWindow::windowsRestored() {
    closeConnectionInfo();
    keyboardGoesByItself(); // the user may have gone on in another program while the client started
    requestFocus();
    if (getLogin()->hasDefaultConfiguration()) queryDefaultConfiguration(nullptr);
}

void MainWindow::updateTitle(IEvent*) {
    const RouterDescription router = getRouterDescription();
    if (router.version.empty()) return;
    string title = getLogin()->getUser() + "@" + getConnection()->getAddress() + " (" + router.identity +
                   ") - Gradek v" + router.version;
    if (!router.board.empty()) {
        title += " on " + router.board;
        if (!daughter.empty()) title += "+" + daughter;
    }
    if (!router.architecture.empty()) title += " (" + router.architecture + ")";
    setText(fitForTitle(title));
}

// The end: the user sees the window go at once, and his next session finds the layout. The link closes when
// the router has answered, and the process ends when the router has hung up and the user has read what it
// refused.

void MainWindow::shutDown() {
    if (phase == Phase::shuttingDown) return;
    if (!isShown()) return destroy(); // the start isn't over, so there is nothing to save
    phase = Phase::shuttingDown;
    saveAllSettings();
    setVisible(false);
    Runs::stopAll();
    shutDownAt = GetTickCount();
    getLogin()->savePreferences(finishListener);
}

// Whether something that the user has asked for may have yet to be sent, or may be refused. In safe mode the
// router takes it back in any case.
bool MainWindow::awaitsAnswers() const { return safeModeSession == noID && hasUnfinishedDeeds(); }

// Closes the link and then the window, each as soon as nothing keeps it. A process that is told to end has
// less time than a user, who is to read each refusal.
void MainWindow::finish(IEvent*) {
    removeTimer(finishListener, nullptr);
    const bool isPatient = GetTickCount() - shutDownAt < (isUserThere ? longestSilence : longestFarewell);
    const bool mustWait = connected ? awaitsAnswers() && isPatient : isErrorShown() && isUserThere;
    if (mustWait) {
        addTimer(lookPeriod, finishListener, nullptr, false);
    } else if (connected) {
        getConnection()->close(true, {});
    } else {
        cout << "closing down" << endl;
        destroy();
    }
}

void MainWindow::onDestroyed(IEvent*) {
    phase = Phase::failed; // the user has no window any more in which to read that the link closes
    removeTimer(finishListener, nullptr);
    removeTimer(safeModeTimeout, nullptr);
    if (connected) getConnection()->close(false, {}); // replies still on their way would find no window
    stopApp(getActiveApp());
}
