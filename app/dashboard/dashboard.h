#pragma once

#include "base/ibase.h"
#include "base/string.h"
#include "wtk/drawing/geometry.h"

class IMenu;
class IWindow;

// The row of small values at the top of the main window. Services offer applets; the user picks some, as
// often as wanted, and puts them in order with the mouse. Add-ons bring applets of their own, so the
// operations keep their order.

// What a view on the dashboard passes on to it. The dashboard is the view's parent.
class IAppletOwner : public virtual IBase {
public:
    virtual void showMenu(IWindow* view, IMenu* menuOrNull) = 0; // behind the items that the menu has
    virtual void drag(IWindow* view, const Point& point) = 0;    // from a point in the view
};

class IApplet : public virtual IBase {
public:
    virtual IWindow* createView(IAppletOwner* owner) = 0; // null: there is nothing to show
};

IWindow* createDashboard();
void addToDashboard(IApplet* applet, const string& name); // the user's settings keep the name
