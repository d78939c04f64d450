/*
 * Makes the launcher and the dashboard empty flow panes and ignores launcher entries.
 */
#include "app/dashboard.h"
#include "app/launcher.h"
#include "wtk/flowpane.h"
IWindow* createLauncher() { return createFlowPane(0, false); }
IWindow* createDashboard() { return createFlowPane(0, true); }
void addToLauncher(IWindowProducer*, const string&, unsigned) {}
