#pragma once

#include "base/reference.h"
#include "base/vector.h"
#include "wtk/winmgr/iwindowproducer.h"

// One menu of the client, which opens the menu's window. `init` is called once the main window exists, and
// `start` once the client has logged in and the saved settings are loaded.
class IService : public IWindowProducer {
public:
    void* cast(unsigned id) override;
    IBase* createWindow() override { return nullptr; }
    IBase* createWindow(void*) override { return nullptr; }
    string getType() override { return "srvc"; }
    string getSubtype() override { return getName(); }
    unsigned getID() override { return 0xffffffff; }

    virtual string getName() = 0;
    virtual void init() {}
    virtual void start() {}
    // The producer of the window with that name, or null. A service with several windows has a producer for
    // each.
    virtual IWindowProducer* getProducer(const string& name) { return name == getName() ? this : nullptr; }
};

IService* castService(IService* service, unsigned id); // the service if `id` is IWindowProducer's, else null

// All services, in the order in which they were added. They stay until the process ends, and a saved window
// finds its service by name.
class IServiceManager : public virtual IBase {
public:
    virtual void addService(IService* service) = 0;
    virtual void initServices() = 0;
    virtual void startServices() = 0;
    virtual vector<Reference<IService>> getServices() = 0;
};

IServiceManager* getServiceManager();
