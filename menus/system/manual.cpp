#include "api/login/boards.h"
#include "api/login/login.h"
#include "api/services.h"
#include "app/launcher/launcher.h"
#include "base/characters.h"
#include "menus/menus.h"
#include "platform/opener.h"
#include "wtk/bars/statusbar.h"
#include "wtk/bars/toolbar.h"
#include "wtk/edit/itextedit.h"
#include "wtk/widget/label.h"
#include "wtk/window/idc.h"
#include "wtk/winmgr/mdipane.h"

static constexpr int backIcon = 2113, forwardIcon = 2114;
static constexpr unsigned longestAddress = 255;
static constexpr unsigned WM_OPENERFAILED = WM_APP + 1;

// The address comes from the router, and the desktop would open anything: files, programs, mail.
static bool isWebAddress(const string& address) {
    const string scheme = toLowerCase(address.substr(0, address.find("://")));
    const auto isPrintable = [](char c) { return c > ' ' && c <= '~'; };
    return (scheme == "http" || scheme == "https") && address.size() > scheme.size() + 3 &&
           address.size() <= longestAddress && std::ranges::all_of(address, isPrintable);
}

namespace {

// Says where the manual is, and hands its address to the desktop's browser. The browser opens only on a
// click, not with the window, because the window may be restored by itself at the next start.
class ManualWindow : public IWindow {
public:
    ManualWindow(const string& address, IStatusText* status);

    void goHome(IEvent*);

    void realize(IWindow* parent) override { createLightCanvas(parent, WS_CHILD | WS_CLIPCHILDREN, 0); }
    Point computeSize(int width, int height) override;
    void layout() override;
    void paint(IDC* dc) override;
    bool onMsg(unsigned message, unsigned, long, long*) override;

private:
    static constexpr int margin = 6;

    void showFailure() { status->setText("Could not open the desktop's browser"); }

    const string address;
    const Reference<IStatusText> status;
};

ManualWindow::ManualWindow(const string& address, IStatusText* status) : address(address), status(status) {
    if (address.empty()) {
        add(createLabel("The router names no manual"));
        return;
    }
    add(createLabel(isWebAddress(address)
                        ? "The manual opens in the desktop's browser. Press \"TOC\", or copy its address:"
                        : "The router names this manual, which is no web address and will not be opened:"));
    ITextEdit* field = createTextEdit(false, false);
    field->setText(address);
    field->setEditable(false);
    add(field);
}

void ManualWindow::goHome(IEvent*) {
    status->setText("Handed to the desktop's browser");
    if (!openInBrowser(address.c_str(), getHandle(), WM_OPENERFAILED)) showFailure();
}

bool ManualWindow::onMsg(unsigned message, unsigned, long, long*) {
    if (message == WM_OPENERFAILED) showFailure();
    return message == WM_OPENERFAILED;
}

Point ManualWindow::computeSize(int width, int height) {
    Point whole(0, margin);
    for (IWindow* row = nullptr; (row = getChild(row));) {
        const Point size = row->computeSize(0, 0);
        whole = {std::max(whole.x, size.x + 2 * margin), whole.y + size.y + margin};
    }
    return {std::max(width == preferredSize ? whole.x : width, 100),
            std::max(height == preferredSize ? whole.y : height, 50)};
}

void ManualWindow::layout() {
    Rect room = getClientAreaBounds();
    room.narrow({margin, margin, margin, margin});
    for (IWindow* row = nullptr; (row = getChild(row));) {
        const int height = row->computeSize(0, 0).y;
        row->setBounds(nullptr, {room.corner(), Point(room.width(), height)}, 0);
        room.top += height + margin;
    }
}

void ManualWindow::paint(IDC* dc) {
    dc->fillRect(getClientAreaBounds(), createSolidBrush(SysColor(COLOR_BTNFACE)));
}

class ManualService : public IService {
public:
    string getName() override { return "man"; }
    void start() override;
    IBase* createWindow() override;
    using IService::createWindow;

private:
    static string findAddress();
};

// The address is looked up each time, not kept by start(): saved windows are restored before services start.
string ManualService::findAddress() {
    const string named = getLogin()->getManualAddress();
    return named.empty() ? defaultManualAddress : named;
}

void ManualService::start() {
    if (!(findAddress() == "disabled")) addToLauncher(this, "Manual", 1000);
}

IBase* ManualService::createWindow() {
    enum { back, forward, gap, home };
    const string address = findAddress();
    if (address == "disabled") return nullptr;
    IStatusBar* statusBar = createStatusBar();
    statusBar->addField(0);
    auto* window = new ManualWindow(address, createStatusText(statusBar, 0));

    Toolbar* toolbar = createToolbar(false, 16);
    toolbar->addButton(back, {}, getLibraryIcon(backIcon), nullptr, "Back");
    toolbar->addButton(forward, {}, getLibraryIcon(forwardIcon), nullptr, "Forward");
    toolbar->addSeparator(gap);
    toolbar->addButton(home, "TOC", nullptr, nullptr, {});
    toolbar->setButtonEnabled(back, false); // the browser has its own Back and Forward
    toolbar->setButtonEnabled(forward, false);
    toolbar->setButtonEnabled(home, isWebAddress(address));
    toolbar->setButtonListener(home, bindMember(window, &ManualWindow::goHome));

    MDIPane* frame = createMDIPane("Manual", nullptr, 0, 0);
    frame->setTop(toolbar);
    frame->setBottom(statusBar);
    frame->setCenter(window);
    return frame;
}

} // namespace

IService* manualService() { return new ManualService; }
