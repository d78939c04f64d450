#include "menus/tools/torchfocus.h"

#include "api/object/iobject.h"
#include "api/owners/iobjectquery.h"
#include "gen/menu.h"
#include "ui/table/itable.h"
#include "ui/tablepane/itablepane.h"

namespace {

enum Column { besideColumns = -1, protocolColumn = 1, sourceColumn, destinationColumn, vlanColumn };

// Something that Torch can tell flows apart by. `switchName` is its check box under "Collect"; `name` is its
// filter among the arguments, and also the slot that holds its value in a flow.
struct Collector {
    const char *switchName, *name;
};
constexpr Collector source{"Src. Address ", "Src. Address"}, destination{"Dst. Address ", "Dst. Address"},
    port{"Port ", "Port"}, vlan{"VLAN Id ", "VLAN Id"};

constexpr NumberPair anyAddress{0, 0};
constexpr unsigned oneHost = 0xFFFFFFFF;

template<class T> T& valueOf(IObject* object, const char* slotName) {
    return ASlotRef(slotName).lookupSlot(object)->valueIn<T>(object);
}

template<class T> void collect(IObject* arguments, const Collector& collector, T filter) {
    valueOf<bool>(arguments, collector.switchName) = true;
    valueOf<T>(arguments, collector.name) = filter;
}

// The IPv4 address at one end of the flow. Null for a flow of IPv6, or without addresses.
const unsigned* findIP4Address(IObject* flow, const Collector& end) {
    const auto* either = static_cast<SUnion*>(ASlotRef(end.name).lookupSlot(flow));
    const bool isIP4 = either->valueIn<unsigned>(flow) == either->choiceValues[0];
    return isIP4 ? &either->alternatives[0]->valueIn<unsigned>(flow) : nullptr;
}

// Narrows the filter of one end to the flow's address. Then lets Torch collect the next finer detail: the
// other end, or the ports if the other end is collected already.
void fixEnd(IObject* arguments, IObject* flow, const Collector& end, const Collector& otherEnd) {
    if (const unsigned* address = findIP4Address(flow, end))
        valueOf<NumberPair>(arguments, end.name) = {*address, oneHost};
    if (!valueOf<bool>(arguments, otherEnd.switchName))
        collect(arguments, otherEnd, anyAddress);
    else if (!valueOf<bool>(arguments, port.switchName))
        collect(arguments, port, anyPort);
}

void narrow(IObject* arguments, IObject* flow, int column) {
    switch (column) {
    case protocolColumn:
        valueOf<unsigned>(arguments, "Protocol") = valueOf<unsigned>(flow, "Protocol");
        break;
    case sourceColumn:
        fixEnd(arguments, flow, source, destination);
        break;
    case destinationColumn:
        fixEnd(arguments, flow, destination, source);
        break;
    case vlanColumn:
        if (const unsigned id = valueOf<unsigned>(flow, vlan.name)) collect(arguments, vlan, id);
        break;
    case besideColumns:
        collect(arguments, source, anyAddress);
        collect(arguments, destination, anyAddress);
        collect(arguments, port, anyPort);
        break;
    }
}

} // namespace

void narrowTorchOnDoubleClick(ITablePane* flows) {
    const Reference<IObjectQuery> query = findQueryOf(flows->getMap());
    flows->getTable()->setActivateListener(bindFunction([query](IEvent* event) {
        const IRowEvent* click = binding::expect<IRowEvent>(event);
        if (!click->getItem()) return;
        query->stop();
        narrow(query->getArguments(), click->getItem(), click->getColumn());
        query->changed(query->getArguments());
    }));
}
