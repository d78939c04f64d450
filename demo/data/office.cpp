/*
 * Fills one DemoRouter by running the area functions in a fixed order, and gives those areas
 * shared helpers. Command handlers look up and change objects through the router when a request
 * arrives, not when the command is built. The order in addOffice counts: the firewall needs the
 * bridge and the routes, and Quick Set needs the identity.
 */
#include "demo/data/office.h"

Section::Command sample::setting(unsigned number, const Fields& fields) {
    const auto set = [fields](DemoRouter& router, Section& section, const Request& request) {
        router.set(section, request.id(), fields);
        return Answer{section.has(request.id()) ? ERROR_OK : ERROR_UNKNOWNID};
    };
    return {number, set, DemoRouter::writePolicy};
}

Section::Command sample::emptying(unsigned number, const Path& list) {
    const auto empty = [list](DemoRouter& router, Section&, const Request&) {
        // The list is looked up when the command runs, so it may be added after the command that
        // empties it, but it must exist by then: the result is dereferenced.
        removeAll(router, *router.objects.find(list, false));
        return Answer{};
    };
    return {number, empty, DemoRouter::writePolicy};
}

vector<sample::Fields> sample::objectsIn(Section& list, unsigned uptime) {
    vector<Fields> all;
    list.visit(noID, uptime, [&](unsigned, const nv::message& object) {
        all.push_back(object);
        return true;
    });
    return all;
}

void sample::removeAll(DemoRouter& router, Section& list) {
    // objectsIn returns a copy, so removing objects doesn't disturb the loop. The empty state
    // stands for an object that is gone.
    for (const Fields& object : objectsIn(list)) router.change(list, id.of(object), {});
}

SectionPlan::Accept sample::keepingOneFamily(const vector<EitherAddress>& addresses) {
    return [addresses](DemoRouter&, Section& section, unsigned id, nv::message& fields) {
        for (const auto& [v4, v6] : addresses) {
            // With one family present there is nothing to choose. With both, the section still
            // holds the object from before the change, and the family found there is the older
            // one. If IPv6 was stored and IPv4 arrives, the old object has no v4 field, so the v6
            // field goes.
            if (!fields.hasU32(v4.number) || !fields.hasField(nv::addr6Type | v6.number)) continue;
            if (section.get(id).fields.hasU32(v4.number))
                fields.eraseU32(v4.number);
            else
                fields.eraseField(nv::addr6Type | v6.number);
        }
        return Answer{};
    };
}

// No menu of the client shows these. They are there for the add-on that the README builds.
static void addBeacons(DemoRouter& router) {
    constexpr sample::Text name{1};
    constexpr sample::Number period{2};
    router.add({.path = {210, 1}, .name = "beacon"},
               {{name("north"), period(5)}, {name("south"), period(30)}});
}

void sample::addOffice(DemoRouter& router) {
    for (auto add : {addInterfaces, addLte, addBridge, addSwitch, addMesh, addIp, addFirewall, addQueues,
                     addSystem, addLog, addFiles, addUsers, addTools, addQuickSet, addBeacons})
        add(router);
}
