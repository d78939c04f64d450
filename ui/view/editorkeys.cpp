#include "ui/view/editorkeys.h"

#include "base/listeners.h"
#include "platform/codepage.h"
#include "wtk/edit/icombobox.h"
#include "wtk/edit/itextedit.h"
#include "wtk/edit/staticbox.h"
#include "wtk/panes/deckpane.h"
#include "wtk/widget/compactbuttons.h"
#include "wtk/widget/widgets.h"
#include "wtk/window/events.h"

static unsigned keyOf(IEvent* event) { return binding::expect<MsgEvent>(event)->getCode(); }

// With Ctrl the key copies, and adds nothing.
static bool isInsert(IEvent* event) { return keyOf(event) == VK_INSERT && !isHeld(VK_CONTROL); }

// Whether the character enters something: a letter, or the clipboard's text.
static bool enters(unsigned character) {
    constexpr unsigned pasteKey = 0x16, eraseWordKey = 0x7F;
    return character == pasteKey || character == missingLetterKey ||
           (character >= ' ' && character != eraseWordKey);
}

static bool repeats(IEvent* event) { return binding::expect<MsgEvent>(event)->getValue() & KEY_REPEATS; }

static void typeOn(IWindow* placeholder, MsgEvent* character) {
    const Reference<IWindow> focused = IWindow::getFocusWindow();
    if (!focused || focused.get() == placeholder || !focused->isRealized()) return;
    if (character->getCode() != missingLetterKey || focused->getDialogCode(nullptr) & DLGC_WANTMISSINGLETTERS)
        focused->sendMessage(WM_CHAR, character->getCode(), character->getValue());
}

namespace {

// With a frame, so that people see where to click.
class Placeholder : public StaticBox {
public:
    Placeholder() : StaticBox({}, 0) {}

    // The editor that takes its place may be a password's, which must hear of letters that the code page
    // lacks.
    int getDialogCode(const MSG* message) override {
        return StaticBox::getDialogCode(message) | DLGC_WANTMISSINGLETTERS;
    }
    void paint(IDC* dc) override {
        StaticBox::paint(dc);
        widgets::drawSunkenFrame(dc, getClientAreaBounds());
    }
};

} // namespace

StaticBox* createPlaceholder(EventListener* listener) {
    const Reference<EventListener> open = listener;
    StaticBox* const box = new Placeholder;
    box->setClickListener(open);
    box->setKeyListener(bindFunction([open](IEvent* event) {
        if (isInsert(event)) tell(open, event);
    }));
    box->setCharListener(bindFunction([open, box](IEvent* event) {
        if (!enters(keyOf(event))) return;
        tell(open, event);
        if (keyOf(event) != ' ' && box->isRealized()) typeOn(box, binding::expect<MsgEvent>(event));
    }));
    return box;
}

// Searches breadth first. It skips deck panes: they belong to nested optional fields, which handle their keys
// themselves.
IWindow* findEditor(IWindow* widget) {
    vector<IWindow*> candidates;
    if (widget) candidates.push_back(widget);
    for (unsigned i = 0; i < candidates.size(); ++i) {
        IWindow* const window = candidates[i];
        if (castTo<ITextEdit>(window) || castTo<IComboBox>(window)) return window;
        if (castTo<DeckPane>(window)) continue;
        for (IWindow* child = window->getChild(nullptr); child; child = window->getChild(child))
            candidates.push_back(child);
    }
    return nullptr;
}

void addEditorKeys(IWindow* editor, EventListener* removeListener, EventListener* insertListener) {
    const Reference<EventListener> remove = removeListener, insert = insertListener;
    auto* const combo = castTo<IComboBox>(editor);
    ITextEdit* const edit = combo ? combo->getTextEdit() : castTo<ITextEdit>(editor);
    EventListener* const onKey = bindFunction([=](IEvent* event) {
        if (repeats(event)) return;
        if (isInsert(event)) tell(insert, event);
        if (keyOf(event) == VK_DELETE && (!edit || edit->getText().empty())) tell(remove, event);
    });
    if (!edit) return combo->addKeyListener(onKey);
    edit->addKeyListener(onKey);
    edit->addCharListener(bindFunction([=](IEvent* event) {
        if (keyOf(event) == VK_BACK && !repeats(event) && edit->getText().empty()) tell(remove, event);
    }));
}

CompactButtons* createLineButtons(int picture, int disabledPicture, unsigned count) {
    return createCompactButtons(getBitmapIcon(picture), getBitmapIcon(disabledPicture), count, 17, 20);
}
