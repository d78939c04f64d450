#pragma once

#include "ui/objwin/paneforwarder.h"

class IConvertor;

// A window around one object pane, which declarations fill as if it were that pane, and to which they add
// buttons and status fields. What a kind of window has no room for does nothing there. The cast to IWindow
// gives its frame.
class ObjectPaneWindow : public PaneForwarder {
public:
    static constexpr unsigned castId = 1006;

    // Shows the view's widgets in the caption, after a title that stays from then on.
    virtual void setTitleView(const char* name, IView* view, const string& title);

    // A field of the status bar for a value of the current object. Weight 0: as wide as the others.
    virtual void addStatusText(void* value); // of a string
    virtual void addStatusField(void* value, IConvertor* convertor, bool onlyIfSet, int weight);
    virtual void addToStatusRow(IWindow* widget) = 0;

    // Answers the id, which the window chooses when it is 0. Without a listener it is a gap.
    virtual int addButton(EventListener* listener, const string& text, int id);
    virtual void setButtonEnabled(int id, bool enabled);
    virtual void setButtonVisible(int id, bool visible);
};
