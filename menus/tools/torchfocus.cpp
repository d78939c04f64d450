#include "menus/tools/torchfocus.h"

#include "api/object/iobject.h"
#include "api/owners/iobjectquery.h"
#include "gen/menu.h"
#include "gen/type/views.h"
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

// Notes the editors of the newest form, for the table that is filled right after it.
class FormSlot : public Slot {
public:
    void addView(IObjectPane*, void*, bool, Views& views) override { newest = views; }

    static inline Views& newest = *new Views;
};

// The arguments of one window, in their record and in the form. What the user has typed but not yet started
// is only in the form.
struct Arguments {
    IView* editorOf(const char* slotName) const {
        return editors.find(ASlotRef(slotName).lookupSlot(record));
    }
    bool collects(const Collector& collector) const {
        return *static_cast<bool*>(editorOf(collector.switchName)->getValue());
    }
    template<class T> void set(const char* slotName, T value) const {
        valueOf<T>(record, slotName) = value;
        editorOf(slotName)->load();
    }
    template<class T> void collect(const Collector& collector, T filter) const {
        set(collector.switchName, true);
        set(collector.name, filter);
    }

    const Reference<IObject> record;
    const Views editors;
};

// The IPv4 address at one end of the flow. Null for a flow of IPv6, or without addresses.
const unsigned* findIP4Address(IObject* flow, const Collector& end) {
    const auto* either = static_cast<SUnion*>(ASlotRef(end.name).lookupSlot(flow));
    const bool isIP4 = either->valueIn<unsigned>(flow) == either->choiceValues[0];
    return isIP4 ? &either->alternatives[0]->valueIn<unsigned>(flow) : nullptr;
}

// Narrows the filter of one end to the flow's address. Then lets Torch collect the next finer detail: the
// other end, or the ports if the other end is collected already.
void fixEnd(const Arguments& arguments, IObject* flow, const Collector& end, const Collector& otherEnd) {
    if (const unsigned* address = findIP4Address(flow, end))
        arguments.set(end.name, NumberPair{*address, oneHost});
    if (!arguments.collects(otherEnd))
        arguments.collect(otherEnd, anyAddress);
    else if (!arguments.collects(port))
        arguments.collect(port, anyPort);
}

void narrow(const Arguments& arguments, IObject* flow, int column) {
    switch (column) {
    case protocolColumn:
        if (const unsigned protocol = valueOf<unsigned>(flow, "Protocol")) arguments.set("Protocol", protocol);
        break;
    case sourceColumn:
        fixEnd(arguments, flow, source, destination);
        break;
    case destinationColumn:
        fixEnd(arguments, flow, destination, source);
        break;
    case vlanColumn:
        if (const unsigned id = valueOf<unsigned>(flow, vlan.name)) arguments.collect(vlan, id);
        break;
    case besideColumns:
        arguments.collect(source, anyAddress);
        arguments.collect(destination, anyAddress);
        arguments.collect(port, anyPort);
        break;
    }
}

} // namespace

Slot& torchForm() { return declare<FormSlot>(); }

void narrowTorchOnDoubleClick(ITablePane* flows) {
    const Reference<IObjectQuery> query = findQueryOf(flows->getMap());
    const Arguments arguments{query->getArguments(), std::exchange(FormSlot::newest, Views())};
    flows->getTable()->setActivateListener(bindFunction([query, arguments](IEvent* event) {
        const IRowEvent* click = binding::expect<IRowEvent>(event);
        if (!click->getItem()) return;
        query->stop();
        narrow(arguments, click->getItem(), click->getColumn());
        query->changed(arguments.record);
    }));
}
