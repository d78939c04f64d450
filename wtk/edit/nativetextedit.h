/*
 * Puts the text field interface on top of a native control. Settings made early wait in members
 * until realize creates the control, and computeSize works from the same members. Adding or
 * removing a listener comes down to a message and, for WM_COMMAND, a notification code, under
 * which the window notifier keeps it; onMsg raises the focus and key events. Hints, owners and
 * tooltip sources are accepted and dropped.
 */
#pragma once

#include "wtk/drawing/drawingobjects.h"
#include "wtk/edit/itextedit.h"

// The multi-line field: a control of the platform's, which does the editing. Its listeners are kept by the
// window notifier.
class NativeTextEdit : public ITextEdit {
public:
    NativeTextEdit(bool multiLine, bool enterToDialog, bool password);

    void setColumns(int newColumns) override;
    void setRows(int newRows) override;
    void setFont(IFont* newFont) override;
    void setEditable(bool newEditable) override;
    bool isEditable() override { return editable; }
    void setPasswordChar(char shown) override;
    void setHint(const string&) override {}
    void setOwner(IWindow*) override {}
    // The control reports EN_CHANGE inside WM_COMMAND, so this listener needs the notification
    // code as well. The focus and key listeners wait for messages that the control itself gets and
    // onMsg passes on.
    void addChangeListener(EventListener* listener) override { listen(listener, WM_COMMAND, EN_CHANGE); }
    void removeChangeListener(EventListener* listener) override {
        stopListening(listener, WM_COMMAND, EN_CHANGE);
    }
    void addCharListener(EventListener* listener) override { listen(listener, WM_CHAR); }
    void removeCharListener(EventListener* listener) override { stopListening(listener, WM_CHAR); }
    void addKeyListener(EventListener* listener) override { listen(listener, WM_KEYDOWN); }
    void removeKeyListener(EventListener* listener) override { stopListening(listener, WM_KEYDOWN); }
    void addFocusListener(EventListener* listener) override { listen(listener, WM_SETFOCUS); }
    void removeFocusListener(EventListener* listener) override { stopListening(listener, WM_SETFOCUS); }
    void addFocusLostListener(EventListener* listener) override { listen(listener, WM_KILLFOCUS); }
    void removeFocusLostListener(EventListener* listener) override { stopListening(listener, WM_KILLFOCUS); }
    void setSelection(unsigned start, unsigned end) override;
    void getSelection(unsigned* start, unsigned* end) override;
    void setTooltipSource(ITooltipSource*) override {}
    void cut() override;
    void copy() override;
    void paste() override;
    void clear() override;
    virtual void undo();

    void setText(const string& newText) override;
    Color getBackground() override;
    Color getForeground() override;

    void realize(IWindow* parent) override;
    void* cast(unsigned id) override;
    Point computeSize(int width, int height) override;
    bool onMsg(unsigned message, unsigned wParam, long lParam, long* result) override;
    ICursor* getCursor(const Point&) override { return nullptr; } // the control sets its own cursor

private:
    // The default of 0 matches the 0 that onMsg gives the notifier for focus and key messages.
    void listen(EventListener* listener, unsigned message, unsigned value = 0);
    void stopListening(EventListener* listener, unsigned message, unsigned value = 0);
    bool leavesToDialog(const MSG* key);
    bool typesTab();

    // They decide the window styles in realize, so they can't change later.
    const bool multiLine, enterToDialog, password;
    bool editable = true;
    char passwordChar = 0; // kept here until the control exists
    int columns = 5, rows = 1;
    Point measured; // 0, 0: not yet measured
    // The control uses the font's handle without owning it, so the font must live as long as the
    // control draws with it.
    Reference<IFont> font;
};
