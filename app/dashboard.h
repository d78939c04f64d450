#pragma once

#include "base/ibase.h"
#include "base/string.h"

class IApplet;
class IWindow;

// The row of small values at the top of the main window. The user picks them from those that services have
// added.
IWindow* createDashboard();
void addToDashboard(IApplet* applet, const string& name);
