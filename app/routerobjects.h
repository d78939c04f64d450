#pragma once

#include "api/object/iobject.h"

// What the client itself shows of the router: its name, version and board in the title, its load and memory
// on the dashboard, and its uptime, against which all ages are measured (getUptime in base/client.h). Both
// objects are fetched when they are first asked for, and belong to a holder that tells of their changes.

class RouterIdentity : public IObject {
public:
    RouterIdentity();
    IPacker* getPacker() override { return packer; }

    string identity, version;

private:
    const Reference<IPacker> packer;
};

class RouterResources : public IObject {
public:
    RouterResources();
    IPacker* getPacker() override { return packer; }

    unsigned uptime = 0, freeMemory = 0, cpuLoad = 0; // seconds, bytes, percent
    string boardName, architecture;

    member uptimeMember, freeMemoryMember, cpuLoadMember; // for whoever shows single values

private:
    const Reference<IPacker> packer;
};

RouterIdentity* identityObject();
RouterResources* resourcesObject();

// From now on the uptime goes on by itself, also while nobody asks the router.
void startUptimeTicker();
