// Disks, and the stores on them. No disk has the id of a store, because the target of a copy may be either.
#include "demo/data/office.h"

namespace sample {
namespace {

// Plays the disks of a router and the stores on them as plain records. addStores fills the
// sections for store types, disks and stores and attaches the handlers to them. The store handlers
// share one rule: the active store of a type turns to backup before another one takes its place.
// The disk commands come from keepingBusy, which marks a disk as busy until a timer marks it as
// ready.
const Path diskPath{79, 2};
enum : unsigned { systemDisk = 1, usbDisk, firstStore = 0x100 };

constexpr Text name{9};
constexpr Number type{2}, disk{3}, state{6};
constexpr Flag activates{4};
enum : unsigned { active, backup };

// One store of each type is active.
void activate(DemoRouter& router, Section& stores, unsigned id) {
    // The rival is looked up before the new store becomes active; afterwards two stores would
    // match. A store that is active already is its own rival: it turns to backup and back.
    const Fields rival{type(type.of(stores.get(id).fields)), state(active)};
    router.set(stores, stores.find(rival), state(backup));
    router.set(stores, id, state(active));
}

Answer acceptStore(DemoRouter& router, Section& stores, unsigned id, nv::message& store) {
    // An edit keeps the stored state, whatever state the client sends along.
    if (stores.has(id)) {
        state.set(store, state.of(stores.get(id).fields));
        return {};
    }
    if (activates.of(store))
        router.set(stores, stores.find(Fields{type(type.of(store)), state(active)}), state(backup));
    state.set(store, activates.of(store) ? active : backup);
    return {};
}

Answer activateStore(DemoRouter& router, Section& stores, const Request& request) {
    if (!stores.has(request.id())) return {ERROR_UNKNOWNID};
    activate(router, stores, request.id());
    return {};
}

Answer copyStore(DemoRouter& router, Section& stores, const Request& request) {
    constexpr Number to{1};
    const ObjectState source = stores.get(request.id());
    unsigned target = to.of(request.fields);
    if (!source.exists) return {ERROR_UNKNOWNID};
    // Disk ids are 1 and 2, store ids start at 0x100, so the id tells the case. Target 2 inserts
    // "web-proxy1-copy" on the USB disk, and `target` becomes the new store's id for the
    // activation below.
    if (router.objects.find(diskPath, false)->has(target))
        target = router.insert(
            stores, {source.fields, name(name.of(source.fields) + "-copy"), disk(target), state(backup)});
    else if (target == request.id() || type.of(stores.get(target).fields) != type.of(source.fields))
        return {ERROR_FAILED, "the target must be a disk, or another store of this type"};
    if (activates.of(request.fields)) activate(router, stores, target);
    return {};
}

constexpr Number diskState{7};
enum : unsigned { ready, checking = 2, formatting };

Section::Command keepingBusy(unsigned number, unsigned busyWith) {
    constexpr unsigned duration = 3000; // milliseconds
    const auto work = [=](DemoRouter& router, Section& disks, const Request& request) {
        const unsigned id = request.id();
        // Refusing a busy disk keeps it to one timer. Otherwise the timer of a format would end a
        // check that began a second later.
        if (diskState.of(disks.get(id).fields) != ready) return Answer{ERROR_BUSY};
        router.set(disks, id, diskState(busyWith));
        // Runs after the command has returned, so the id is copied, while router and disks must
        // outlive the timer.
        router.after(duration, [id, &router, &disks] { router.set(disks, id, diskState(ready)); });
        return Answer{};
    };
    return {number, work, DemoRouter::writePolicy};
}

} // namespace

// clang-format off
void addStores(DemoRouter& router) {
    enum : unsigned { webProxy = 1, accounts };
    router.add({.path = {79, 3}, .name = "store type", .access = Section::readOnly}, {
        {id(webProxy), listedName("web-proxy")}, {id(accounts), listedName("accounts")},
    });

    constexpr Text diskName{1};
    constexpr Number total{5}, free{6};
    enum : unsigned { check = 1, format, clean };
    router.add({.path = diskPath, .name = "disk", .access = Section::readOnly,
                .commands = {keepingBusy(check, checking), keepingBusy(format, formatting), keepingBusy(clean, formatting)}}, {
        {id(systemDisk), diskName("system"), total(286720),  free(262032),  diskState(ready)},
        {id(usbDisk),    diskName("usb1"),   total(7812500), free(6104200), diskState(ready)},
    });

    enum : unsigned { activateCommand = 2, copyCommand };
    constexpr unsigned write = DemoRouter::writePolicy;
    // The rows must start with one active store for each type, since the handlers only pass that
    // state on.
    router.add({.path = {79, 1}, .name = "store", .commands = {{activateCommand, activateStore, write}, {copyCommand, copyStore, write}},
                .accept = acceptStore}, {
        {id(firstStore), name("web-proxy1"), type(webProxy), disk(usbDisk), state(active)},
        {name("web-proxy2"), type(webProxy),    disk(systemDisk), state(backup)},
        {name("accounts1"),  type(accounts), disk(systemDisk), state(active)},
    });
}
// clang-format on

} // namespace sample
