#pragma once

#include "wtk/widget/itooltipsource.h"
#include "wtk/window/iwindow.h"

class EventListener;
class IFont;

// A field for text: one line that the toolkit draws itself, or many in a control of the platform's, which
// ignores hints, owners and tooltips. Positions count characters, and the end of a selection, where the caret
// stands, may lie before its start.
class ITextEdit : public IWindow {
public:
    static constexpr unsigned castId = 5;

    virtual void setColumns(int columns) = 0; // preferred width in characters, 5 at first
    virtual void setRows(int rows) = 0;
    virtual void setFont(IFont* font) = 0;
    virtual void setEditable(bool editable) = 0;
    virtual bool isEditable() = 0;
    virtual void setPasswordChar(char shown) = 0; // stands for each character; 0 shows the text
    virtual void setHint(const string& text) = 0; // to be seen while the field is empty
    // Gets the focus events and the keys that the field has no use for. It must outlive the field or take
    // itself back.
    virtual void setOwner(IWindow* owner) = 0;

    // Keys and characters come as MsgEvents, before they do anything.
    virtual void addChangeListener(EventListener* listener) = 0; // what the user changes, not setText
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

// A field of many lines leaves Enter to the window around it when asked to; Escape it always does.
ITextEdit* createTextEdit(bool multiLine, bool enterToDialog);
