#pragma once

#include "base/ienum.h"
#include "wtk/window/iwindow.h"

class EventListener;
class ITextEdit;

// A choice from an enumeration; the combo box follows the enumeration's changes. The arrow opens the list. In
// an editable combo box people may also type, and what they type counts as a value only when it equals a
// name.
class IComboBox : public IWindow {
public:
    static constexpr unsigned castId = 9;

    virtual void setEnum(IEnum* choicesOrNull) = 0;
    virtual void setTrackValueWidths(bool track) = 0; // grow when a longer name is added
    virtual void setSorted(bool sort) = 0;            // by name, in the list
    virtual void setColumns(int columns) = 0;         // the least width, in characters
    // Whether the first choice is selected when the value disappears from the enumeration; on by default.
    virtual void setFallbackToFirst(bool fallback) = 0;
    virtual bool isDroppedDown() const = 0;         // whether the list is open
    virtual ITextEdit* getTextEdit() const = 0;     // null when not editable
    virtual void setHint(const string& hint) = 0;   // shown while nothing is typed
    virtual void setOverlapArrow(bool overlap) = 0; // the text field overlaps the arrow by 2 pixels
    virtual void getSelection(unsigned* start, unsigned* end) = 0; // in the typed text
    virtual void setSelection(unsigned start, unsigned end) = 0;
    virtual void setValue(unsigned value) = 0; // tells the change listeners, even of the same value
    virtual void selectFirst() = 0;
    virtual bool getValue(unsigned* out) = 0; // false: the text names no choice
    virtual void reload() = 0;
    // A change comes as a WidgetEvent, a key as a MsgEvent.
    virtual void addChangeListener(EventListener* listener) = 0;
    virtual void removeChangeListener(EventListener* listener) = 0;
    virtual void addKeyListener(EventListener* listener) = 0;
    virtual void removeKeyListener(EventListener* listener) = 0;
    // Told when the open list closes; if the user has picked a value, before the box takes that value.
    virtual void addCloseListener(EventListener* listener) = 0;

    // For a choice that acts at once. The keys then change the value only in the open list, and Escape brings
    // back the value from before, as a message box does that appears meanwhile. So when the list closes, the
    // box shows what the user has chosen; also after a pick.
    virtual void setChoiceFinal(bool isFinal) = 0;
};

// Whether a message box waits for its answer. The user then hasn't left his field by himself.
bool isBoxWaiting();

IComboBox* createComboBox(IEnum* choicesOrNull, bool editable);
