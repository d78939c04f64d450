// Queues: how the router shares out and limits its bandwidth.
#include "menus/queues/queues.h"

#include "menus/menus.h"
#include "menus/shared/details.h"
#include "menus/shared/marks.h"

static constexpr int lightIcon = 2330, busyIcon = 2331, fullIcon = 2332;
static constexpr unsigned getTotals = 3;

// clang-format off
CMap& limitingQueues(const char* name, const unsigned* served) {
    return cmap(name).path(served) | refresh(2000) | refreshFlags(statusDetails) | treeOn("Parent")
        | iconOn("Load") | icon(lightIcon, 0) | icon(busyIcon, 1) | icon(fullIcon, 2);
}

SMultiString& packetMarks() {
    return smultiString("Packet Marks").id(12_strings) | of(sstring() | values(flowMarkPath())) | maxEntries(256) | width(50);
}

SNumber& queuePriority() { return snumber("Priority").id(54_u32) | range(1, 8) | def(8); }
SNumber& queueLoad()     { return snumber("Load").id(190_u32) | hidden; }

SStatusBar& queuedInAll() {
    return sstatusBar().path(queueTreePath()).refresh(2000).track(getTotals) | with({
        sbytes().id(2_u32)   | unit(" queued"),
        sdecimal().id(1_u32) | unit(" packets queued"),
    });
}

IService* queuesService() {
    return CService("Queues", "Queue List", 130)
        .add(simpleQueues()).add(interfaceQueues()).add(queueTree()).add(queueTypes()).service();
}
// clang-format on
