#include "menus/system/routerobjects.h"

#include "api/object/iobject.h"
#include "api/object/iobjectowner.h"
#include "api/routing/handler.h"
#include "app/dashboard/monitorapplet.h"
#include "base/client.h"
#include "gen/service/cservice.h"
#include "gen/service/typeservice.h"
#include "gen/slots/kit/neighbours.h"
#include "gen/type/ctype.h"
#include "gen/type/slotref.h"
#include "platform/loop.h"
#include "values/convertors/intervals.h"
#include "values/convertors/numbers.h"
#include "values/convertors/rates.h"
#include "values/convertors/wrappers.h"
#include "wtk/window/timer.h"

// The object of a System menu whose item has the same name as the menu.
static IObject* objectOfMenu(const char* name) {
    CTypeService* menu = getService("System", name);
    return menu ? menu->findType(name)->getObject(false) : nullptr;
}

IObject* identityObject() { return objectOfMenu("Identity"); }
IObject* resourcesObject() { return objectOfMenu("Resources"); }

// The title

static string textOf(IObject* objectOrNull, const char* slot) {
    return objectOrNull ? ASlotRef(slot).valueIn<string>(objectOrNull) : string();
}

RouterDescription getRouterDescription() {
    return {.identity = textOf(identityObject(), "Identity"),
            .version = textOf(identityObject(), "Version"),
            .board = textOf(resourcesObject(), "Board Name"),
            .architecture = textOf(resourcesObject(), "Architecture Name")};
}

namespace {

// Listens to the resources only until the board's name has come. The board never changes, and as long as
// anybody listens, the client asks the router for the resources every second.
class UntilBoardIsKnown : public EventListener {
public:
    explicit UntilBoardIsKnown(EventListener* listener) : listener(listener) {}

    void onEvent(IEvent* event) override {
        const Reference<EventListener> alive = this;
        IObject* resources = resourcesObject();
        if (!textOf(resources, "Board Name").empty()) resources->getOwner()->removeListener(resources, this);
        listener->onEvent(event);
    }

private:
    const Reference<EventListener> listener;
};

} // namespace

void addRouterDescriptionListener(EventListener* listener) {
    const Reference<EventListener> kept = listener;
    if (IObject* identity = identityObject()) identity->getOwner()->addListener(identity, listener);
    if (IObject* resources = resourcesObject())
        resources->getOwner()->addListener(resources, new UntilBoardIsKnown(listener));
}

// The dashboard

static void offerApplet(const string& name, const char* slot, IConvertor* convertor) {
    IObject* resources = resourcesObject();
    const member field = ASlotRef(slot).lookupSlot(resources)->getMbr();
    addToDashboard(monitorApplet(name + ":", resources, field, convertor), name);
}

void addResourcesApplet() {
    offerApplet("CPU", "CPU Load", postfixConvertor(numberConvertor(10, 0, noID, noID, noID), "%"));
    offerApplet("Memory", "Free Memory", bigBytesConvertor());
    offerApplet("Uptime", "Uptime", intervalConvertor(0, noID, 1));
}

// The uptime

namespace {

class UptimeCorrection : public Slot {
public:
    void realize(SlotMaster* master) override {
        uptime = &slotNamed(master, "Uptime", "uptimeCorrection");
        master->getType()->addGenerated(this, uptime);
    }
    void generate(void* record) override {
        uptime->valueIn<unsigned>(record) += unsigned((sleeplessMilliseconds() - getQuestionTime()) / 1000);
    }

private:
    Slot* uptime = nullptr;
};

// Advances the uptime by the local clock between the router's reports, so that it never falls behind.
class UptimeTicker : public virtual IBase {
public:
    UptimeTicker() { resources->getOwner()->addListener(resources, reportListener); }

    unsigned getUptime() {
        if (uptime != shown) { // the router has reported a new value
            reported = uptime;
            reportedAt = sleeplessMilliseconds();
        }
        shown = reported + unsigned((sleeplessMilliseconds() - reportedAt) / 1000);
        return uptime = shown;
    }

private:
    void onReport(IEvent*) {
        getUptime();
        if (++reports < enoughReports) return;
        resources->getOwner()->removeListener(resources, reportListener);
        addTimer(1000, tickListener, nullptr, true);
    }
    void onTick(IEvent*) {
        getUptime();
        resources->getOwner()->changed(resources);
    }

    static constexpr unsigned enoughReports = 5;

    const Reference<IObject> resources = resourcesObject();
    unsigned& uptime = ASlotRef("Uptime").lookupSlot(resources)->valueIn<unsigned>(resources.get());
    const Reference<EventListener> reportListener = bindMember(this, &UptimeTicker::onReport);
    const Reference<EventListener> tickListener = bindMember(this, &UptimeTicker::onTick);
    unsigned reports = 0;
    unsigned shown = 0, reported = 0;
    std::uint64_t reportedAt = sleeplessMilliseconds();
};

} // namespace

Slot& uptimeCorrection() { return declare<UptimeCorrection>(); }

static Reference<UptimeTicker> ticker;

void startUptimeTicker() {
    if (!ticker) ticker = new UptimeTicker;
}

unsigned getUptime() { return ticker ? ticker->getUptime() : 0; }
