/*
 * Builds the main frame, arranges its parts, answers its messages, keeps its share of the user's
 * preferences and runs safe mode. The constructor makes the window first and then its children,
 * which layout and computeSize measure by their natural sizes. Messages pass through onMsg, where
 * closing starts the shutdown in session.cpp; the phase set there decides how save treats the open
 * windows. A click on Safe Mode sends a request that a reply or a timer settles, with
 * safeModeSession holding what was granted.
 */
#include "app/mainwindow.h"

#include <algorithm>

#include "api/login/login.h"
#include "api/routing/handler.h"
#include "api/routing/inturn.h"
#include "api/routing/showerror.h"
#include "api/routing/silence.h"
#include "app/application.h"
#include "app/dashboard/dashboard.h"
#include "app/launcher/launcher.h"
#include "base/client.h"
#include "platform/drawing.h"
#include "ui/comments/comments.h"
#include "ui/tablepane/panesettings.h"
#include "wtk/persist/settingsrecord.h"
#include "wtk/widget/separator.h"
#include "wtk/window/panes.h"
#include "wtk/window/timer.h"
#include "wtk/winmgr/mdidesktop.h"

static constexpr int separatorButton = 3, safeModeButton = 4;
static constexpr int windowIcon = 2001, unsecureLight = 2005;
static constexpr unsigned safeModePath[] = {17, noID};
static constexpr unsigned enterSafeModeCommand = 0x80003, leaveSafeModeCommand = 0x80005;

static MainWindow* mainWindow = nullptr; // the window's destructor clears this pointer

// These three go through the pointer unchecked, so a MainWindow must exist when they are called.
bool isHidingPasswords() { return mainWindow->getHidePasswordsBox()->isChecked(); }
IEventSource* getHidePasswordsNotifier() { return mainWindow->getHidePasswordsBox(); }
Toolbar* getMainToolbar() { return mainWindow->getToolbar(); }

MainWindow::MainWindow(const string& title) {
    mainWindow = this;
    // A hidden window means that the start isn't over: shutDown then destroys it without saving.
    setVisible(false);
    setText(title);
    create(nullptr);
    addDestroyListener(bindMember(this, &MainWindow::onDestroyed));
    // The IWindow base serves as the key, and the destructor must pass the same pair to undo this.
    registerPersistent(static_cast<IWindow*>(this), this);

    addToolbar();
    addTopPane();
    add(launcher = createLauncher());
    add(desktop = createMDIDesktop());
}

MainWindow::~MainWindow() {
    unregisterPersistent(static_cast<IWindow*>(this), this);
    mainWindow = nullptr;
}

void MainWindow::realize(IWindow*) {
    constexpr unsigned overlappedWindow = 0x00CF0000, applicationWindow = 0x00040100;
    static IIcon* const icon = loadIcon(getModule(), windowIcon); // never released: the window class uses it
    createWindowClass("kestrune_main", 0, COLOR_3DFACE + 1, icon, 0, 0);
    createWindow(nullptr, "kestrune_main", overlappedWindow | WS_CLIPCHILDREN, applicationWindow, nullptr);
}

void MainWindow::addToolbar() {
    add(toolbar = createToolbar(false, 16));
    toolbar->addSeparator(separatorButton);
    toolbar->addButton(safeModeButton, "Safe Mode", nullptr, nullptr, {});
    toolbar->setButtonTabStop(safeModeButton, false);
    // A toggle button keeps its state, which onSafeMode reads to tell entering from leaving.
    toolbar->setButtonToggle(safeModeButton);
    toolbar->setButtonListener(safeModeButton, bindMember(this, &MainWindow::onSafeMode));
}

void MainWindow::addTopPane() {
    add(topPane = createFlowPane(2, true));
    topPane->setMargins({3, 5, 5, 5});
    topPane->add(dashboard = createDashboard());
    topPane->add(hidePasswords = createCheckBox("Hide Passwords"));
    hidePasswords->setTabStop(false);
    // Passwords stay hidden unless load finds another choice stored and the user's policy lets it
    // count.
    hidePasswords->setChecked(true);
    topPane->add(createSeparator(true));
    topPane->add(meter = createMeter());
    topPane->add(light = createLightBox({}));
    // This holds until onLinkStatus finds the link secure and changes the icon and the tooltip.
    light->setIcon(getBitmapIcon(unsecureLight));
    light->setOn(true);
    light->setTooltip("Unsecure Mode");
}

// Layout

int MainWindow::getTopHeight() { return std::max(panes::natural(topPane).y, panes::natural(toolbar).y); }

// The launcher stands below the toolbar, and the desktop takes what remains. With a client area of
// 800 by 600, a toolbar of 200 by 28, a top pane of 500 by 30 and a launcher of 120 by 400, the
// top row is 30 high, the top pane 600 wide, the launcher 120 by 570 and the desktop 680 by 570.
void MainWindow::layout() {
    const Point size = getClientAreaBounds().size();
    const int top = getTopHeight();
    const int toolbarWidth = std::max(panes::natural(toolbar).x, 0);
    const int below = std::max(size.y - top, 0);
    const Point launcherSize = panes::natural(launcher);
    const int launcherWidth = std::max(launcherSize.x, 0);

    const Reference<IBoundsContext> batch = createBoundsContext();
    toolbar->setBounds(batch, {0, 0, toolbarWidth, top}, 0);
    // In a narrow window the top pane keeps its natural width and runs past the right edge instead
    // of shrinking.
    const int topWidth = std::max(size.x - toolbarWidth, int(panes::natural(topPane).x));
    topPane->setBounds(batch, Rect(Point(toolbarWidth, 0), Point(topWidth, top)), 0);
    launcher->setBounds(batch,
                        Rect(Point(0, top), Point(launcherWidth, std::max(below, int(launcherSize.y)))), 0);
    desktop->setBounds(batch,
                       Rect(Point(launcherWidth, top), Point(std::max(size.x - launcherWidth, 0), below)), 0);
}

Point MainWindow::computeSize(int width, int height) {
    const int top = getTopHeight();
    const int topWidth = panes::natural(topPane).x + std::max(panes::natural(toolbar).x, LONG(0));
    const Point launcherSize = panes::natural(launcher);
    const Point client = frameToClientArea({width, height});
    // A preferredSize must go through unchanged, since subtracting would turn it into an ordinary
    // length. Otherwise a client width of 984 beside a launcher of 120 leaves 864.
    const auto left = [](int asked, int client, int taken) {
        return asked == preferredSize ? preferredSize : std::max(client - taken, 0);
    };
    const Point desktopSize =
        desktop->computeSize(left(width, client.x, launcherSize.x), left(height, client.y, top));
    return clientAreaToFrame({std::max(int(desktopSize.x + launcherSize.x), topWidth),
                              top + std::max(desktopSize.y, launcherSize.y)});
}

// Messages

bool MainWindow::onMsg(unsigned message, unsigned wParam, long lParam, long* result) {
    // A lambda, so that the frame procedure runs just for the messages that call it. It needs the
    // desktop's handle, or 0 while there is no desktop.
    const auto frameResult = [&] {
        return DefFrameProcA(getHandle(), desktop ? desktop->getHandle() : 0, message, wParam, lParam);
    };
    switch (message) {
    case WM_ACTIVATE:
        if (!wParam || !desktop) return false;
        desktop->requestFocus();
        *result = 0;
        return true;
    case WM_SETFOCUS:
        *result = frameResult();
        return false;
    case WM_NCACTIVATE:
        *result = frameResult();
        return true;
    // Returning true keeps the default procedure from destroying the window at once, since
    // shutDown may have to save first.
    case WM_CLOSE:
        shutDown();
        return true;
    default:
        return false;
    }
}

// The window's state in the user's preferences

void MainWindow::load(IMessage* record) {
    initCommentManager();
    initWindowManager(this, record);
    const string* hide = record->get("hpwd");
    // Without the policy the stored choice is passed over and the box stays as it is. The test for
    // empty guards the look at the first byte.
    if (getLogin()->getPolicy() & sensitivePolicy && hide && !hide->empty())
        hidePasswords->setChecked((*hide)[0] != 0);
    if (IPersistent* persistent = getPersistent(dashboard)) persistent->load(record);
}

void MainWindow::save(IMessage* record, unsigned level) {
    // shutDown sets the phase before it saves, so the last save of a session takes the first
    // branch.
    phase == Phase::shuttingDown ? stopWindowManager(record) : saveOpenWindows(record);
    removeUnusedPaneSettings();
    // An unchecked box becomes one zero byte, not an empty text, which load would ignore.
    record->set("hpwd", string(1, char(hidePasswords->isChecked())));
    if (IPersistent* persistent = getPersistent(dashboard)) persistent->save(record, level);
}

// For the window manager

Rect MainWindow::getDesktopArea() { return desktop->getClientAreaBounds(); }

void MainWindow::activateWindow(IWindow* window) {
    if (auto* mdi = castTo<MDIDesktop>(desktop.get())) mdi->activatePane(window);
}

// Safe mode

void MainWindow::onSafeMode(IEvent*) {
    // A new click ends the wait for the last one, so an old timer can't raise the button or report
    // an error.
    removeTimer(safeModeTimeout, nullptr);
    if (toolbar->isButtonDown(safeModeButton)) {
        addTimer(longestSilence, safeModeTimeout, nullptr, false);
        requestInTurn(enterSafeModeCommand, safeModePath, {},
                      bindCounted(this, &MainWindow::onSafeModeReply), Deed::save);
    } else if (safeModeSession != noID) {
        // The session is cleared as it is handed over, so another click can't leave it twice. If
        // none is granted yet, nothing is sent, and onSafeModeReply deals with a late one.
        leaveSafeMode(std::exchange(safeModeSession, noID));
    }
}

// The router may grant safe mode after the user has switched the button off again, or once for each of two
// clicks. A session that is no longer wanted is left at once.
void MainWindow::onSafeModeReply(IMessageEvent* event) {
    const nv::message reply = event->getMessage();
    if (isError(reply)) {
        if (safeModeSession != noID) return; // an earlier click has already got safe mode
        removeTimer(safeModeTimeout, nullptr);
        toolbar->setButtonDown(safeModeButton, false);
        showError("Could not enable Safe Mode", reply);
        return;
    }
    const unsigned session = reply.getU32(STD_ID, noID);
    // The timer goes on running, so if no other reply brings a session, this one ends like
    // silence.
    if (session == noID) return;
    // After clicks on, off and on, two requests are out. If they bring sessions 7 and 8, 7 is kept
    // and 8 is left; a second 7 would match the one held and change nothing.
    if (toolbar->isButtonDown(safeModeButton) && safeModeSession == noID)
        safeModeSession = session;
    else if (session != safeModeSession)
        leaveSafeMode(session);
}

// A button that is down would promise what nobody has granted.
void MainWindow::onSafeModeSilence(IEvent*) {
    // A grant doesn't remove the timer, so it may fire while safe mode is on.
    if (safeModeSession != noID) return;
    toolbar->setButtonDown(safeModeButton, false);
    showError("Could not enable Safe Mode", makeError(ERROR_TIMEOUT));
}

// This waits for nothing (api/routing/inturn.h): if the client ended before it went out, the router would
// take back all that the user has changed since he had entered safe mode.
void MainWindow::leaveSafeMode(unsigned session) {
    nv::message request;
    request.setU32(STD_ID, session);
    getGlobalHandler()->send(leaveSafeModeCommand, safeModePath, request);
}
