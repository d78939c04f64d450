#pragma once

#include "api/message/protocol.h"
#include "wtk/bars/toolbar.h"
#include "wtk/panes/flowpane.h"
#include "wtk/persist/settingsregistry.h"
#include "wtk/widget/checkbox.h"
#include "wtk/widget/lightbox.h"
#include "wtk/widget/meter.h"
#include "wtk/winmgr/messagebox.h"
#include "wtk/winmgr/windowmanager.h"

class IMessageEvent;
class ILinkProgressEvent;
class ILinkStatusEvent;
class LoginEvent;

namespace nv {
class message;
}

// The client's one frame: the toolbar and the dashboard at the top, the launcher at the left, and the
// desktop, on which all other windows live. It also leads the client through its life (session.cpp): it
// connects, logs in, fetches the user's preferences, shows itself, starts the services, and saves the
// preferences at the end. When it is destroyed the process ends.
class MainWindow : public IWindow, public IPersistent, public IWindowManagerHooks {
public:
    explicit MainWindow(const string& title);
    ~MainWindow() override;

    // Connects to the router and logs in; all that follows comes from the message loop.
    void startConnection(const string& router, const string& user, const string& password);
    void shutDown(); // hides the window, saves the layout on the router, and ends the process

    Toolbar* getToolbar() const { return toolbar; }
    CheckBox* getHidePasswordsBox() const { return hidePasswords; }

    void realize(IWindow* parent) override;
    bool onMsg(unsigned message, unsigned wParam, long lParam, long* result) override;
    bool isTopWindow() override { return true; }
    void layout() override;
    Point computeSize(int width, int height) override;

    void load(IMessage* record) override;
    void save(IMessage* record, unsigned level) override;

    Rect getDesktopArea() override;
    IWindow* getDesktop() override { return desktop; }
    void activateWindow(IWindow* window) override;
    void windowsRestored() override;

private:
    enum class Phase { loggingIn, retrievingPreferences, failed, shuttingDown };

    // The window's parts
    void addToolbar();
    void addTopPane();
    int getTopHeight();

    // The session
    void onLinkStatus(ILinkStatusEvent* event);
    void onLinkProgress(ILinkProgressEvent* event);
    void onLinkLost(const string& reason, bool wasConnected);
    void onLoginResult(LoginEvent* event);
    void onPreferencesLoaded(IEvent*);
    bool awaitsAnswers() const;
    void finish(IEvent*);
    void showConnectionInfo(IEvent*);
    void updateConnectionInfo();
    void closeConnectionInfo();
    string connectionInfoText();
    void fail(const string& title, const string& text); // closing the box ends the process
    void destroyWindow(IEvent*) { destroy(); }
    void onDestroyed(IEvent*);

    // The default configuration that the router came with (defaultconfiguration.cpp)
    void queryDefaultConfiguration(IEvent*);
    void onDefaultConfiguration(IMessageEvent* event);
    void acceptDefaultConfiguration(IEvent*);
    void removeDefaultConfiguration(IEvent*);
    void showDefaultConfigurationScript(IEvent*);

    // Safe mode: the router takes back all changes if the client disconnects without leaving safe mode
    void onSafeMode(IEvent*);
    void onSafeModeReply(IMessageEvent* event);
    void onSafeModeSilence(IEvent*);
    void leaveSafeMode(unsigned session);

    void updateTitle(IEvent*);

    Reference<Toolbar> toolbar;
    Reference<FlowPane> topPane;
    Reference<IWindow> launcher, desktop, dashboard;
    Reference<CheckBox> hidePasswords;
    Reference<LightBox> light;
    Reference<Meter> meter;

    bool connected = false;
    Phase phase = Phase::loggingIn;
    // The listener of the timer that opens connectionInfoBox when the start takes long
    const Reference<EventListener> connectionInfoListener = bindMember(this, &MainWindow::showConnectionInfo);
    Reference<IMessageBox> connectionInfoBox;
    const Reference<EventListener> finishListener = bindMember(this, &MainWindow::finish);
    unsigned shutDownAt = 0;
    string defaultConfigurationScript;
    unsigned safeModeSession = noID; // noID: not in safe mode
    const Reference<EventListener> safeModeTimeout = bindMember(this, &MainWindow::onSafeModeSilence);
};

Toolbar* getMainToolbar(); // buttons 1 and 2 are "Undo" and "Redo", 4 is "Safe Mode"
