#pragma once

#include "ui/objwin/paneforwarder.h"

class IConvertor;

// A window around one object pane, which declarations fill as if it were that pane, and to which they add
// buttons and status fields. An operation does nothing in a kind of window that has no place for it. The cast
// to IWindow gives the window's frame.
class ObjectPaneWindow : public PaneForwarder {
public:
    static constexpr unsigned castId = 1006;

    // Shows the view's widgets in the caption, after `title`. The title then no longer follows the object's
    // name.
    virtual void setTitleView(const char* name, IView* view, const string& title);

    // A field of the status bar for a value of the current object. Weight 0: as wide as the others.
    virtual void addStatusText(void* value); // `value` points to a string
    virtual void addStatusField(void* value, IConvertor* convertor, bool onlyIfSet, int weight);
    virtual void addToStatusRow(IWindow* widget) = 0;

    // Answers the button's id, which the window chooses if `id` is 0. A null listener adds a gap, not a
    // button.
    virtual int addButton(EventListener* listener, const string& text, int id);
    virtual void setButtonEnabled(int id, bool enabled);
    virtual void setButtonVisible(int id, bool visible);
};
