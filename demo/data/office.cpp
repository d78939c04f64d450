#include "demo/data/office.h"

void sample::addOffice(DemoRouter& router) {
    for (auto add :
         {addInterfaces, addIp, addFirewall, addQueues, addSystem, addLog, addFiles, addUsers, addTools})
        add(router);
}
