/*
 * Drives one owner of a router object at a time with steps read from the fuzz input. The first
 * byte picks the kind of owner and its flags, and play then mixes replies, notifications, passing
 * time and calls to the owner until the input is over. The overloads of use turn a step and a
 * number into a call, so play is the same for each kind. Listeners read from the same input as the
 * main loop, so what they take shifts all later steps. The router outlives an input, so its
 * requests are answered before the next.
 */
#include "api/owners/iobjectaction.h"
#include "api/owners/iobjectholder.h"
#include "api/owners/iobjectquery.h"
#include "api/owners/isetupmanager.h"
#include "api/owners/isingleowner.h"
#include "api/routing/showerror.h"
#include "platform/testing.h"
#include "tests/api/thing.h"
#include "tests/fuzz/hostilerouter.h"
#include "tests/fuzz/quiet.h"

// An item, a query, an action, a setup or a command, between a user, a router and listeners who all do
// anything at any time. The input is a list of steps, as for the map.

static const unsigned path[] = {24, 1, noID};

// Step 0 does nothing here or in the other overloads. An input that is over yields only zeros, so
// listeners that call back into the owner come to rest.
static void use(IObjectHolder* holder, unsigned step, unsigned number, EventListener* listener) {
    switch (step % 8) {
    case 1:
        holder->subscribe();
        break;
    case 2:
        holder->unsubscribe();
        break;
    case 3:
        holder->fetch(number);
        break;
    case 4:
        holder->store(listener);
        break;
    case 5:
        holder->setRefresh(number * 100, number);
        break;
    case 6:
        holder->setKey(STD_ID, number ? number : noID);
        break;
    case 7:
        // Only number 0 closes, so that few inputs end early. The owner is still held afterwards,
        // and later steps go on using it closed.
        if (number == 0) holder->close();
        break;
    }
}

static void use(IObjectQuery* query, unsigned step, unsigned number, EventListener* listener) {
    switch (step % 8) {
    case 1:
    case 2:
        query->start(listener);
        break;
    case 3:
        query->stop();
        break;
    case 4:
        query->setStartCommand(number ? CMD_START : noID, true);
        break;
    }
}

static void use(IObjectAction* action, unsigned step, unsigned number, EventListener* listener) {
    switch (step % 8) {
    case 1:
    case 2:
        action->start(listener);
        break;
    case 3:
        action->stop(listener);
        break;
    case 4:
        action->setObjectID(number);
        break;
    case 5:
        action->fetchPolicies();
        break;
    }
}

static void use(ISetupManager* setup, unsigned step, unsigned number, EventListener*) {
    switch (step % 8) {
    case 1:
    case 2:
        setup->next(number & 1);
        break;
    case 3:
        setup->back();
        break;
    case 4:
        setup->restart();
        break;
    }
}

// Odd steps run and even ones cancel, except multiples of 8: 9 runs, 10 cancels, 16 does nothing.
static void use(ISingleOwner* command, unsigned step, unsigned number, EventListener* listener) {
    if (step % 2)
        command->run(number ? listener : nullptr);
    else if (step % 8)
        command->cancel(listener);
}

static HostileRouter router;

// The listener may use the owner as well, and let it go.
template<class Owner>
static void play(Reference<Owner> owner, IObject* edited, IObject* shown, bool isRestless, Input& input) {
    // Declared ahead of useNext, which passes it on, and filled in below, because the listener
    // itself calls useNext.
    Reference<EventListener> listener;
    auto useNext = [&] {
        const unsigned step = input.takeByte(), number = input.takeByte();
        // The variable is emptied before close is called, so a listener that close wakes finds no
        // owner. This can also happen while a method of the owner is still running.
        if (step == 15 && owner) std::exchange(owner, nullptr)->close();
        if (owner) use(owner.get(), step, number, listener);
    };
    listener = bindFunction([&](IEvent*) {
        if (isRestless) useNext();
    });
    for (IObject* object : {edited, shown}) owner->addListener(object, listener);
    if constexpr (requires { owner->setStateListener(listener); }) owner->setStateListener(listener);
    while (!input.isOver()) {
        const unsigned step = input.takeByte() % 4;
        // No number is read here, as useNext takes its own two bytes: with a holder, the bytes 3,
        // 3, 5 end in fetch(5).
        if (step == 3) {
            useNext();
            continue;
        }
        const unsigned number = input.takeByte();
        if (step == 0)
            router.reply(number, input.takeMessage());
        else if (step == 1)
            router.notify(number, input.takeMessage());
        else
            testdesk::advance(number * 100);
    }
    // Closing comes before the last answers, so replies also reach an owner that has been let go.
    if (owner) std::exchange(owner, nullptr)->close();
    router.answerAll();
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    [[maybe_unused]] static const bool hasClock = (testdesk::start(), true);
    static const Reference<IObjectMap> map = createObjectMap(Thing::make, path, false); // for its factory
    silenceLog();
    getLooper()->setProxy(&router);
    setErrorBox([](const string&, const string&) {});

    const Reference<IObject> edited = new Thing, shown = new Thing;
    Input input(data, size);
    // The low three bits pick the owner, 8 makes the listeners restless, and 16 is a flag for the
    // query alone. So 25 is a restless query with the flag set; 5 to 7 in the low bits play
    // nothing.
    const unsigned kind = input.takeByte();
    const bool isRestless = kind & 8;
    switch (kind % 8) {
    case 0:
        play<IObjectHolder>(createObjectHolder(edited, path), edited, shown, isRestless, input);
        break;
    case 1: {
        Reference<IObjectQuery> query =
            createObjectQuery(edited, map->getFactory(), shown, path, kind & 16, 2);
        query->setStartCommand(CMD_START, true);
        query->setCancelCommand(CMD_CANCEL, true);
        play(std::move(query), edited, shown, isRestless, input);
        break;
    }
    case 2:
        play<IObjectAction>(createObjectAction(edited, shown, path), edited, shown, isRestless, input);
        break;
    case 3:
        play<ISetupManager>(createSetupManagerFor(edited, path), edited, shown, isRestless, input);
        break;
    case 4:
        play<ISingleOwner>(createDoitOwner(edited, path, 77), edited, shown, isRestless, input);
        break;
    }
    testdesk::advance(10000); // the handlers' numbers rest no more
    return 0;
}
