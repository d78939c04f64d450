#include "wtk/winmgr/messagebox.h"

#include <vector>

#include "base/client.h"
#include "base/listeners.h"
#include "wtk/bars/toolbar.h"
#include "wtk/edit/itextedit.h"
#include "wtk/exchange/dataobject.h"
#include "wtk/widget/label.h"
#include "wtk/widget/widgets.h"
#include "wtk/window/boundscontext.h"
#include "wtk/window/navigation.h"
#include "wtk/window/nullwindow.h"
#include "wtk/window/panes.h"
#include "wtk/window/strayclicks.h"

namespace {

enum Button { ok = 1, cancel = 2, yes = 4, no = 8, firstOwn = 16 };

class MessageBox : public IWindow, public IMessageBox, public IButtonRing {
public:
    MessageBox(const string& title, IWindow* text, bool big);

    void addStandardButton(Button id, const string& label);
    void setDefaultButton(Button id) { toolbar->setDefaultButton(id); }

    void setListener(EventListener* newListener) override { listener = newListener; }
    void setText(const string& newText) override; // the title stays
    void addButton(EventListener* ownListener, const string& label) override;
    void addSeparator() override { toolbar->addTrailingSeparator(-1); }
    void show() override;
    void close() override { destroy(); }

    void realize(IWindow* owner) override;
    bool isTopWindow() override { return true; }
    void destroyed() override;
    void onFocus() override;
    void focusNextButton(bool forward) override;
    void layout() override;
    Point computeSize(int, int) override;

private:
    static constexpr int edge = 5; // at the right and below

    int getTitleWidth();
    Point getSizeOnScreen();
    void onButton(ToolbarEvent* event);

    const bool big;
    const int margin = big ? 6 : 12; // at the left, above, and between the text and the buttons
    const int besideText = big ? 0 : 12;
    const Reference<IWindow> text;
    const Reference<Toolbar> toolbar = createToolbar(false, 16);
    const Reference<EventListener> buttonListener = bindMember(this, &MessageBox::onButton);
    Reference<IWindow> chosenButton; // the button that the user has moved to with the keys, or null
    Reference<EventListener> listener;
    vector<Reference<EventListener>> ownListeners;
};

// The boxes on the screen; the last lies on top. A box leaves the list when it is destroyed.
std::vector<MessageBox*>& shownBoxes() {
    static auto& boxes = *new std::vector<MessageBox*>;
    return boxes;
}

MessageBox::MessageBox(const string& title, IWindow* text, bool big) : big(big), text(text) {
    IWindow::setText(title);
    setVisible(false);
    add(text);
    add(toolbar);
    create(getMainWindow());
}

void MessageBox::realize(IWindow* owner) {
    static const bool registered = createWindowClass("kestrune_mbox", 0, COLOR_BTNFACE + 1, nullptr, 0, 0) &&
                                   createWindowClass("kestrune_bigmbox", 0, COLOR_BTNFACE + 1, nullptr, 0, 0);
    static_cast<void>(registered);
    createWindow(owner, big ? "kestrune_bigmbox" : "kestrune_mbox", WS_POPUP | WS_CAPTION | WS_CLIPCHILDREN,
                 0, nullptr);
}

void enableMainWindow(bool enabled) { EnableWindow(getWindowHandle(getMainWindow()), enabled); }

// Buttons

void MessageBox::addStandardButton(Button id, const string& label) {
    toolbar->addTrailingButton(id, label, nullptr, nullptr, "");
    toolbar->setButtonListener(id, buttonListener);
}

void MessageBox::addButton(EventListener* ownListener, const string& label) {
    const int id = firstOwn + int(ownListeners.size());
    toolbar->addButton(id, label, nullptr, nullptr, "");
    toolbar->setButtonListener(id, buttonListener);
    ownListeners.push_back(ownListener);
}

// A user who has gone to "No" must not find "Yes" focused when the keyboard comes back to the box.
void MessageBox::onFocus() {
    if (chosenButton)
        chosenButton->requestFocus();
    else
        toolbar->requestFocus();
}

void MessageBox::focusNextButton(bool forward) {
    if (moveFocusFromFocused(toolbar, forward, true)) chosenButton = getFocusWindow();
}

// A small box closes before it calls the listener, so that the listener may show the next box. A big box
// closes afterwards.
void MessageBox::onButton(ToolbarEvent* event) {
    const Reference<MessageBox> kept = this;
    const int id = event->getButtonId();
    if (big)
        enableMainWindow(true);
    else
        close();
    if (id >= firstOwn)
        tell(ownListeners[id - firstOwn], new IAnswerEvent(id - firstOwn));
    else
        tell(listener, new IAnswerEvent(id != no));
    close();
}

// Showing and closing

Rect getWorkArea() {
    Rect area;
    SystemParametersInfoA(SPI_GETWORKAREA, 0, &area, 0);
    return area;
}

void MessageBox::show() {
    if (isHandlingNews()) {
        keyboardGoesByItself();
        appearsByItself(this);
    } else {
        ignoreWaitingKeys();
    }
    if (isRealized()) { // an unrealized box never gets destroyed(), which enables the main window again
        enableMainWindow(false);
        shownBoxes().push_back(this);
    }
    cancelMouse();
    const Rect area = getWorkArea();
    const Point size = getSizeOnScreen(), spare = area.size() - size;
    setBounds(nullptr, {area.corner() + Point(spare.x / 2, spare.y / 2), size}, 0);
    setVisible(true);
    update();
    requestFocus();
}

// If another box lay below this box, it still waits for its answer and gets the focus. The main window stays
// disabled until then, or a frame could take the focus, and with it the Enter that was meant for the box.
void MessageBox::destroyed() {
    chosenButton = nullptr;
    std::erase(shownBoxes(), this);
    enableMainWindow(shownBoxes().empty());
    if (shownBoxes().empty())
        SetActiveWindow(getWindowHandle(getMainWindow()));
    else
        shownBoxes().back()->requestFocus();
}

// The platform's edits break lines at a carriage return with a line feed.
string breakLines(const string& text) {
    string broken;
    char previous = 0;
    for (char c : text) {
        if (c == '\n' && previous != '\r') broken.append('\r');
        broken.append(c);
        previous = c;
    }
    return broken;
}

void MessageBox::setText(const string& newText) {
    text->setText(big ? breakLines(newText) : newText);
    Rect place(getBounds().corner(), getSizeOnScreen());
    fitWindowInTheRect(place, {0, 0}, getWorkArea()); // moves only when it would leave the screen
    setBounds(nullptr, place, 0);
}

// Sizes

Point MessageBox::getSizeOnScreen() {
    return panes::smaller(computeSize(0, 0), getWorkArea().size() - Point(10, 10));
}

// Window managers write the title in bold letters, centred between their buttons.
int MessageBox::getTitleWidth() {
    constexpr int buttons = 60;
    return widgets::measureText(this, getText()).x * 5 / 4 + 2 * buttons;
}

Point MessageBox::computeSize(int, int) {
    const Point textSize = panes::natural(text), buttons = panes::natural(toolbar);
    const int content = margin + std::max(besideText + textSize.x, buttons.x) + edge;
    return clientAreaToFrame(
        {std::max(content, getTitleWidth()), margin + textSize.y + margin + buttons.y + edge});
}

void MessageBox::layout() {
    Rect area = getClientAreaBounds();
    area.narrow({margin, margin, edge, edge});
    const Point buttons = panes::natural(toolbar);
    const Point room(area.width() - besideText, area.height() - margin - buttons.y);
    text->setBounds(nullptr, {area.corner(), panes::smaller(panes::natural(text), room)}, 0);
    const int left = big ? area.right - buttons.x : area.left;
    toolbar->setBounds(nullptr, {left, area.bottom - buttons.y, area.right, area.bottom}, 0);
}

// The first button is the default button.
IMessageBox* createSmallBox(const string& title, const string& text,
                            std::initializer_list<std::pair<Button, const char*>> buttons) {
    auto* box = new MessageBox(title, createLabel(text), false);
    for (const auto& [id, label] : buttons) box->addStandardButton(id, label);
    box->setDefaultButton(buttons.begin()->first);
    return box;
}

IMessageBox* show(IMessageBox* box, EventListener* listener) {
    box->setListener(listener);
    box->show();
    return box;
}

} // namespace

IMessageBox* createMessageBox(const string& title, const string& text) {
    return createSmallBox(title, text, {{ok, "OK"}});
}

IMessageBox* createProgressBox(const string& title, const string& text) {
    return createSmallBox(title, text, {{cancel, "Cancel"}});
}

IMessageBox* createQuestionBox(const string& title, const string& text) {
    return createSmallBox(title, text, {{yes, "Yes"}, {no, "No"}});
}

IMessageBox* createBigMessageBox(const string& title, const string& text) {
    ITextEdit* edit = createTextEdit(true, true);
    edit->setColumns(40);
    edit->setRows(20);
    edit->setEditable(false);
    auto* box = new MessageBox(title, edit, true);
    box->setText(text);
    box->addStandardButton(ok, "OK");
    return box;
}

IMessageBox* showMessageBox(const string& title, const string& text, EventListener* listener) {
    return show(createMessageBox(title, text), listener);
}

IMessageBox* showProgressBox(const string& title, const string& text, EventListener* listener) {
    return show(createProgressBox(title, text), listener);
}

IMessageBox* showQuestionBox(const string& title, const string& text, EventListener* listener) {
    return show(createQuestionBox(title, text), listener);
}

IMessageBox* showBigMessageBox(const string& title, const string& text) {
    return show(createBigMessageBox(title, text), nullptr);
}
