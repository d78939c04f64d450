#include "demo/data/office.h"

void sample::addOffice(DemoRouter& router) {
    for (auto add : {addInterfaces, addLte, addBridge, addSwitch, addMesh, addIp, addFirewall, addQueues,
                     addSystem, addLog, addFiles, addUsers, addTools, addQuickSet})
        add(router);
}
