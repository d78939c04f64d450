#pragma once

class IObject;
class Slot;

// What the client itself shows of the router: its name, version and board in the title, its load and memory
// on the dashboard, and its uptime, against which all ages are measured. The floors below ask for these
// through base/client.h.

// The objects of the Identity and the Resources menu. Null until that menu has been prepared; the router
// fills them after the start.
IObject* identityObject();
IObject* resourcesObject();

// For the Resources menu

// Stands among the rows behind "Uptime". The router's report may have taken long, so this adds what has
// passed since the client asked for it.
Slot& uptimeCorrection();

void addResourcesApplet();
void startUptimeTicker(); // from now on the uptime advances by the local clock, also without polling
