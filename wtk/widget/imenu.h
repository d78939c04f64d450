#pragma once

#include "base/ibase.h"
#include "base/string.h"
#include "wtk/drawing/geometry.h"

class IWindow;

// A menu that is made, shown and dropped: `track` shows it and returns the number of the chosen item, 0 for
// none. In an item's text a tab splits off the shortcut ("Find\tCtrl+F").
class IMenu : public virtual IBase {
public:
    virtual HMENU getHandle() const = 0;
    virtual void addItem(unsigned id, const string& text, bool checked) = 0;
    virtual void addSubmenu(unsigned id, const string& text, IMenu* submenu) = 0;
    virtual void addSeparator(unsigned id) = 0;
    virtual void enableItem(unsigned id, bool enabled) = 0;
    virtual void checkItem(unsigned id, bool checked) = 0;    // also enables the item
    virtual unsigned track(IWindow* owner, int x, int y) = 0; // x, y on the screen; returns when it closes
    virtual unsigned track(IWindow* owner, const Point& screen) = 0;
};

IMenu* createPopupMenu(); // to be shown
IMenu* createMenu();      // to be a submenu
