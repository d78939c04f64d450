// Virtual machines, and how they reach the network.
#include <algorithm>

#include "demo/data/office.h"

namespace sample {
namespace {

const Path machinePath{109, 1};
constexpr Number memory{1}, state{2}, diskSize{3}, usedDisk{4}, reads{5}, writes{6};
enum : unsigned { off, stopped, booting, running, rebooting, shuttingDown };

void moveMachine(unsigned id, nv::message& machine, unsigned uptime) {
    if (state.of(machine) == running) machine.merge(Fields{reads(uptime * 3 + id), writes(uptime / 2)});
}

Answer acceptMachine(DemoRouter&, Section& machines, unsigned id, nv::message& machine) {
    const unsigned before = state.of(machines.get(id).fields);
    state.set(machine, disabled.of(machine) ? off : before == off ? stopped : before);
    return {};
}

// A command that takes a machine in the state `from` to `through` at once, and to `to` a little later.
Section::Command leading(unsigned number, unsigned from, unsigned through, unsigned to) {
    constexpr unsigned duration = 2000; // milliseconds
    const auto lead = [=](DemoRouter& router, Section& machines, const Request& request) {
        const auto isIn = [&machines, id = request.id()](unsigned wanted) {
            return state.of(machines.get(id).fields) == wanted;
        };
        if (!isIn(from))
            return Answer{ERROR_FAILED, from == running ? "it is not running" : "it is not stopped"};
        router.set(machines, request.id(), state(through));
        router.after(duration, [=, id = request.id(), &router, &machines] {
            if (isIn(through)) router.set(machines, id, state(to));
        });
        return Answer{};
    };
    return {number, lead, DemoRouter::writePolicy};
}

// The machine is named for its image.
void importImage(DemoRouter& router, const nv::message& arguments, unsigned seconds, nv::message& fields) {
    constexpr Text fileName{1};
    constexpr Number imported{2};
    imported.set(fields, std::min(seconds * 20, 100u));
    if (imported.of(fields) < 100) return;
    fields.setBool(STD_FINISHED, true);
    Section& machines = *router.objects.find(machinePath, false);
    const Fields name = listedName(fileName.of(arguments));
    const bool isOff = disabled.of(arguments);
    if (!fileName.of(arguments).empty() && machines.find(name) == noID)
        router.insert(machines,
                      {name, memory(memory.of(arguments)), disabled(isOff), state(isOff ? off : stopped)});
}

} // namespace

// clang-format off
void addNestivo(DemoRouter& router) {
    enum : unsigned { reboot = 1, shutDown, start, startImport, cancelImport, pollImport };
    enum : unsigned { guests = 1, lab };
    router.add({.path = machinePath, .name = "virtual machine", .commands = {
        leading(start, stopped, booting, running), leading(shutDown, running, shuttingDown, stopped),
        leading(reboot, running, rebooting, running),
    }, .update = moveMachine, .accept = acceptMachine}, {
        {id(guests), listedName("guests"), memory(32), diskSize(16384), usedDisk(5210), state(running)},
        {id(lab),    listedName("lab"),    memory(16), usedDisk(280), state(stopped)},
    });
    router.tools.push_back({machinePath, startImport, pollImport, cancelImport,
                            [&router](const nv::message& arguments, unsigned seconds, nv::message& fields) {
                                importImage(router, arguments, seconds, fields);
                            }});

    constexpr Number machine{1}, kind{2}, staticInterface{3}, bridge{6};
    constexpr Mac dynamicMac{4}, machineMac{5};
    enum : unsigned { madeAtStart, lasting };
    router.add({.path = {109, 3}, .name = "virtual machine's interface"}, {
        {machine(guests), kind(madeAtStart), staticInterface(noID), dynamicMac("02:00:00:00:09:01"), bridge(bridge1),
         machineMac("02:00:00:00:09:02")},
        {machine(lab), kind(lasting), staticInterface(vif1), bridge(noID), machineMac("02:00:00:00:09:03"), disabled},
    });
}
// clang-format on

} // namespace sample
