#pragma once

#include "base/ibase.h"
#include "base/string.h"
#include "wtk/drawing/geometry.h"

class IMenu;
class IWindow;

// The row of small values at the top of the main window. Services offer applets; the user adds views of them
// (also several of one applet) and puts the views in order with the mouse. Add-ons implement and call these
// interfaces, so the order of the virtual operations must not change.

// The dashboard as its views see it: they pass right clicks and drags on to it. It is also their parent
// window.
class IAppletOwner : public virtual IBase {
public:
    // Adds the dashboard's items to the menu and shows it.
    virtual void showMenu(IWindow* view, IMenu* menuOrNull) = 0;
    virtual void drag(IWindow* view, const Point& point) = 0; // `point` is in the view's coordinates
};

class IApplet : public virtual IBase {
public:
    virtual IWindow* createView(IAppletOwner* owner) = 0; // null: there is nothing to show
};

IWindow* createDashboard();
// Offers the applet in the dashboard's menu. The user's settings refer to the applet by `name`.
void addToDashboard(IApplet* applet, const string& name);
