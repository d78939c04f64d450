#include "demo/data/office.h"

Section::Command sample::setting(unsigned number, const Fields& fields) {
    const auto set = [fields](DemoRouter& router, Section& section, const Request& request) {
        router.set(section, request.id(), fields);
        return Answer{section.has(request.id()) ? ERROR_OK : ERROR_UNKNOWNID};
    };
    return {number, set, DemoRouter::writePolicy};
}

void sample::addOffice(DemoRouter& router) {
    for (auto add : {addInterfaces, addLte, addBridge, addSwitch, addMesh, addIp, addFirewall, addQueues,
                     addSystem, addLog, addFiles, addUsers, addTools, addQuickSet})
        add(router);
}
