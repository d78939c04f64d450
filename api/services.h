#pragma once

#include "base/reference.h"
#include "base/vector.h"
#include "wtk/winmgr/iwindowproducer.h"

// One menu of the client: it opens its window, is prepared once the main window exists, and starts once the
// router and the saved settings are there.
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
    // Who makes the window with that name: the service itself, or one of several for which it stands.
    virtual IWindowProducer* getProducer(const string& name) { return name == getName() ? this : nullptr; }
};

IService* castService(IService* service, unsigned id); // the service as a window producer, else null

// All services, in the order in which they were added. They stay until the process ends, and saved windows
// find them by name.
class IServiceManager : public virtual IBase {
public:
    virtual void addService(IService* service) = 0;
    virtual void initServices() = 0;
    virtual void startServices() = 0;
    virtual vector<Reference<IService>> getServices() = 0;
};

IServiceManager* getServiceManager();
