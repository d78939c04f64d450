#pragma once

#include "wtk/widget/itooltipsource.h"
#include "wtk/window/iwindow.h"

class EventListener;
class IFont;

// A field for text. The toolkit draws a single-line field itself; a multi-line field is a control of the
// platform's, which ignores hints, owners and tooltips. Positions count characters, and the end of a
// selection, where the caret stands, may lie before its start.
class ITextEdit : public IWindow {
public:
    static constexpr unsigned castId = 5;

    virtual void setColumns(int columns) = 0; // preferred width in characters, 5 by default
    virtual void setRows(int rows) = 0;
    virtual void setFont(IFont* font) = 0;
    virtual void setEditable(bool editable) = 0;
    virtual bool isEditable() = 0;
    virtual void setPasswordChar(char shown) = 0; // shown in place of each character; 0 shows the text
    virtual void setHint(const string& text) = 0; // shown while the field is empty
    // The owner gets the focus events and the keys that the field has no use for. It is not held: it must
    // outlive the field or call setOwner(nullptr).
    virtual void setOwner(IWindow* owner) = 0;

    // Keys and characters come as MsgEvents, before the field acts on them.
    virtual void addChangeListener(EventListener* listener) = 0; // hears the user's changes, not setText
    virtual void removeChangeListener(EventListener* listener) = 0;
    virtual void addCharListener(EventListener* listener) = 0;
    virtual void removeCharListener(EventListener* listener) = 0;
    virtual void addKeyListener(EventListener* listener) = 0;
    virtual void removeKeyListener(EventListener* listener) = 0;
    virtual void addFocusListener(EventListener* listener) = 0;
    virtual void removeFocusListener(EventListener* listener) = 0;
    virtual void addFocusLostListener(EventListener* listener) = 0;
    virtual void removeFocusLostListener(EventListener* listener) = 0;

    virtual void setSelection(unsigned start, unsigned end) = 0; // 0, 0xFFFFFFFF: everything
    virtual void getSelection(unsigned* start, unsigned* end) = 0;
    virtual void setTooltipSource(ITooltipSource* source) = 0;
    virtual void cut() = 0;
    virtual void copy() = 0;
    virtual void paste() = 0;
    virtual void clear() = 0; // deletes the selection
};

// With `enterToDialog` a multi-line field leaves the Enter key to the window around it. It always leaves
// Escape to that window.
ITextEdit* createTextEdit(bool multiLine, bool enterToDialog);
