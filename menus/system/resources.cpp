#include "api/services.h"
#include "app/dashboard/monitorapplet.h"
#include "app/routerobjects.h"
#include "menus/menus.h"
#include "values/convertors/intervals.h"
#include "values/convertors/numbers.h"
#include "values/convertors/rates.h"
#include "values/convertors/wrappers.h"

namespace {

// The router is asked for its resources when the first view shows them: they are offered before the login.
class ResourcesApplet : public IApplet {
public:
    ResourcesApplet(const string& label, member RouterResources::*field, IConvertor* convertor)
        : label(label), field(field), convertor(convertor) {}
    IWindow* createView(IAppletOwner* owner) override {
        RouterResources* resources = resourcesObject();
        const Reference<IApplet> applet = monitorApplet(label, resources, resources->*field, convertor);
        return applet->createView(owner);
    }

private:
    const string label;
    member RouterResources::*const field;
    const Reference<IConvertor> convertor;
};

class ResourcesService : public IService {
public:
    string getName() override { return "resources"; }
    void init() override {
        IConvertor* percent = postfixConvertor(numberConvertor(10, 0, noID, noID, noID), "%");
        offer("CPU", &RouterResources::cpuLoadMember, percent);
        offer("Memory", &RouterResources::freeMemoryMember, bytesConvertor());
        offer("Uptime", &RouterResources::uptimeMember, intervalConvertor(0, noID, 1));
    }
    void start() override { startUptimeTicker(); }

private:
    static void offer(const string& name, member RouterResources::*field, IConvertor* convertor) {
        addToDashboard(new ResourcesApplet(name + ":", field, convertor), name);
    }
};

} // namespace

IService* resourcesService() { return new ResourcesService; }
