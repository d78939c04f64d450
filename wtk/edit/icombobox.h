#pragma once

#include "base/ienum.h"
#include "wtk/window/iwindow.h"

class EventListener;
class ITextEdit;

// A choice from an enumeration, which it follows while that changes. The arrow opens the list; in the
// editable form people may also type, and what they type counts as a value only when it equals a name.
class IComboBox : public IWindow {
public:
    static constexpr unsigned castId = 9;

    virtual void setEnum(IEnum* choicesOrNull) = 0;
    virtual void setTrackValueWidths(bool track) = 0;              // grow for a new long name
    virtual void setSorted(bool sort) = 0;                         // by name, in the list
    virtual void setColumns(int columns) = 0;                      // at least so many characters
    virtual void setFallbackToFirst(bool fallback) = 0;            // when the value goes; so it is at first
    virtual bool isDroppedDown() const = 0;                        // whether the list is open
    virtual ITextEdit* getTextEdit() const = 0;                    // null when not editable
    virtual void setHint(const string& hint) = 0;                  // to be seen while nothing is typed
    virtual void setOverlapArrow(bool overlap) = 0;                // a text field that reaches the arrow
    virtual void getSelection(unsigned* start, unsigned* end) = 0; // of what is typed
    virtual void setSelection(unsigned start, unsigned end) = 0;
    virtual void setValue(unsigned value) = 0; // tells the change listeners in any case
    virtual void selectFirst() = 0;
    virtual bool getValue(unsigned* out) = 0; // false: the text is no name
    virtual void reload() = 0;
    // A change comes as a WidgetEvent, a key as a MsgEvent.
    virtual void addChangeListener(EventListener* listener) = 0;
    virtual void removeChangeListener(EventListener* listener) = 0;
    virtual void addKeyListener(EventListener* listener) = 0;
    virtual void removeKeyListener(EventListener* listener) = 0;
    virtual void addCloseListener(EventListener* listener) = 0; // of the list; told before a pick is
};

IComboBox* createComboBox(IEnum* choicesOrNull, bool editable);
