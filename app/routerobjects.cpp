/*
 * Keeps two objects filled from the router and makes an uptime that runs on between its reports.
 * Each object is created and subscribed through a holder on first demand, and later calls return
 * the same one. The ticker writes its computed uptime back into the resources object, first when
 * reports come in and then by a timer of its own.
 */
#include "app/routerobjects.h"

#include "api/owners/iobjectholder.h"
#include "base/client.h"
#include "platform/loop.h"
#include "wtk/window/timer.h"

static constexpr unsigned identityPath[] = {24, 1, noID}, resourcesPath[] = {24, 2, noID};
static constexpr unsigned refreshPeriod = 1000;

RouterIdentity::RouterIdentity() : packer(createPacker()) {
    packer->add(createStringField(memberOf(this, identity), nv::string_id(12)), 0);
    packer->add(createStringField(memberOf(this, version), nv::string_id(13)), 0);
}

RouterResources::RouterResources()
    : uptimeMember(memberOf(this, uptime)), freeMemoryMember(memberOf(this, freeMemory)),
      cpuLoadMember(memberOf(this, cpuLoad)), packer(createPacker()) {
    packer->add(createU32Field(uptimeMember, nv::u32_id(1)), 0);
    // The factor turns the router's number into bytes: 2048 becomes 2097152.
    packer->add(createScaledU32Field(freeMemoryMember, nv::u32_id(3), 1024), 0);
    packer->add(createU32Field(cpuLoadMember, nv::u32_id(9)), 0);
    packer->add(createStringField(memberOf(this, boardName), nv::string_id(25)), 0);
    packer->add(createStringField(memberOf(this, architecture), nv::string_id(26)), 0);
}

// Both live as long as the process.
template<class Object> static Object* follow(const unsigned* path, unsigned period) {
    auto* object = new Object;
    // This reference and the holder's are never given back, which keeps both alive when nobody
    // else holds them.
    object->addReference();
    IObjectHolder* holder = createObjectHolder(object, path);
    holder->addReference();
    holder->setRefresh(period, 0);
    holder->subscribe();
    return object;
}

RouterIdentity* identityObject() {
    static RouterIdentity* const object = follow<RouterIdentity>(identityPath, 0);
    return object;
}

RouterResources* resourcesObject() {
    static RouterResources* const object = follow<RouterResources>(resourcesPath, refreshPeriod);
    return object;
}

namespace {

// Lets the uptime go on between the router's reports, by the clock, so that it never falls behind.
class UptimeTicker : public virtual IBase {
public:
    UptimeTicker() { resources->getOwner()->addListener(resources, reportListener); }

    unsigned getUptime() {
        // shown is what the last call wrote, so a different value must come from the router. After
        // a report of 100, a call 2.5 seconds later writes 102; if the router then says 103,
        // counting starts again from 103.
        if (resources->uptime != shown) { // the router has said something new
            reported = resources->uptime;
            reportedAt = monotonicMilliseconds();
        }
        shown = reported + unsigned((monotonicMilliseconds() - reportedAt) / 1000);
        return resources->uptime = shown;
    }

private:
    void onReport(IEvent*) {
        getUptime();
        // Four reports are just counted. The fifth ends the listening and starts a timer that
        // repeats once a second.
        if (++reports < enoughReports) return;
        resources->getOwner()->removeListener(resources, reportListener);
        addTimer(1000, tickListener, nullptr, true);
    }
    void onTick(IEvent*) {
        getUptime();
        // The ticker's own listener is gone by now, so this tells the others without coming back
        // to onReport.
        resources->getOwner()->changed(resources);
    }

    static constexpr unsigned enoughReports = 5;

    RouterResources* const resources = resourcesObject();
    const Reference<EventListener> reportListener = bindMember(this, &UptimeTicker::onReport);
    const Reference<EventListener> tickListener = bindMember(this, &UptimeTicker::onTick);
    unsigned reports = 0;
    unsigned shown = 0, reported = 0;
    std::uint64_t reportedAt = monotonicMilliseconds();
};

} // namespace

static Reference<UptimeTicker> ticker;

void startUptimeTicker() {
    // A second call keeps the running ticker and its count.
    if (!ticker) ticker = new UptimeTicker;
}

unsigned getUptime() { return ticker ? ticker->getUptime() : 0; }
