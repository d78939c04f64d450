// The client's live objects against a router that really answers, over TCP.
#include "api/container/icontainer.h"
#include "api/container/mapevent.h"
#include "api/object/iobject.h"
#include "api/owners/iobjectaction.h"
#include "api/owners/iobjectholder.h"
#include "api/owners/iobjectquery.h"
#include "api/owners/isetupmanager.h"
#include "api/owners/isingleowner.h"
#include "demo/data/office.h"
#include "platform/testing.h"
#include "tests/demo/client.h"

namespace {

// An object with one text and two numbers of the router.
class Record : public IObject {
public:
    // Ties each member to a field number of the router's messages, so one class serves many
    // sections: Record(12, 99) reads its text from field 12. The members are tied by their place
    // in this object.
    Record(unsigned textField, unsigned numberField, unsigned wideField = 0x100fc) {
        packer->add(createStringField(memberOf(this, text), nv::string_id(textField)), 0);
        packer->add(createU32Field(memberOf(this, number), nv::u32_id(numberField)), 0);
        packer->add(createU64Field(memberOf(this, wide), nv::u64_id(wideField)), 0);
    }
    IPacker* getPacker() override { return packer; }

    string text;
    unsigned number = 0;
    unsigned long long wide = 0;

private:
    // Initialized before the constructor's body runs, which already adds fields to it.
    Reference<IPacker> packer = createPacker();
};

// Creates an object from a router's message for the maps. The field numbers are template arguments
// because a plain function pointer can carry no other data. What becomes the void* is an IObject*,
// so it has to be cast back to that type.
template<unsigned textField, unsigned numberField> void* make(const nv::message& message) {
    IObject* object = new Record(textField, numberField);
    object->unpack(message);
    return object;
}

// Unchecked, so it fits just the objects that are Records, such as those from make.
Record* asRecord(IObject* object) { return static_cast<Record*>(object); }

// The path is passed as a bare array, so noID has to mark its end.
constexpr unsigned interfaces[] = {20, 0, noID};
constexpr auto makeInterface = make<0x10006, 0x10064>; // name, MTU

// The client's maps, holders and queries run here over a real connection. The usual course is to
// call something with outcome(), then to wait in succeeds() or talkUntil() while messages go back
// and forth.
class ObjectsTest : public DemoTest {
protected:
    ObjectsTest() {
        connect();
        logIn();
    }
    ~ObjectsTest() override {
        // This runs before the base class is destroyed, so the maps close while the connection is
        // still there.
        for (const Reference<IObjectMap>& map : maps) map->close();
    }

    // The reference in maps keeps the map alive, so tests can work with the bare pointer. The
    // listener is added before the activation so that it misses no event.
    IObjectMap* live(IObjectMap* map) {
        maps.push_back(map);
        map->addMapListener(changes);
        map->activate();
        return map;
    }
    // Waits for the policies as well as the objects, because the questions about what is permitted
    // depend on them. The size has to match exactly.
    bool untilSize(IObjectMap* map, unsigned size) {
        return talkUntil([&] {
            vector<unsigned> ids;
            map->collectIDs(ids);
            return ids.size() == size && map->hasPolicies();
        });
    }
    // Clears result and returns a listener that fills it in. All requests share this one result,
    // so a test must finish with one request before it calls this for the next.
    Reference<EventListener> outcome() {
        result = 0;
        return bindFunction(
            [this](IEvent* event) { result = dynamic_cast<IObjectEvent*>(event)->isFailed() ? 2 : 1; });
    }
    // False covers a failed request as well as one whose outcome did not come in time.
    bool succeeds() {
        return talkUntil([&] { return result != 0; }) && result == 1;
    }
    // Oldest first, so tests can compare how a list begins or look at back() for the latest
    // command.
    vector<unsigned> commandsTo(const Path& path) const {
        vector<unsigned> commands;
        for (const DemoRouter::Asked& asked : router.asked)
            if (asked.path == path) commands.push_back(asked.command);
        return commands;
    }

    vector<Reference<IObjectMap>> maps;
    Reference<EventListener> changes = bindFunction([](IEvent*) {});
    int result = 0; // 0 not yet, 1 done, 2 failed
};

// Two programs' worth of lists: what one changes, the other sees.
TEST_F(ObjectsTest, AChangedInterfaceComesBackToEveryList) {
    IObjectMap* mine = live(createObjectMap(makeInterface, interfaces, true));
    IObjectMap* others = live(createObjectMap(makeInterface, interfaces, true));
    ASSERT_TRUE(untilSize(mine, sample::lastInterface) && untilSize(others, sample::lastInterface));
    const vector<unsigned> asked = commandsTo({20, 0});
    // Subscribing comes before listing, so that a change made between the two is not lost.
    EXPECT_TRUE(vector<unsigned>(asked.begin(), asked.begin() + 3) ==
                (vector<unsigned>{CMD_GETPOLICIES, CMD_SUBSCRIBE, CMD_GETALL}));
    EXPECT_TRUE(mine->isSetPermitted() && mine->isAddPermitted() && mine->isRemovePermitted());

    Record* ether2 = asRecord(mine->find(2));
    EXPECT_EQ(ether2->text, "ether2");
    ether2->text = "office";
    ether2->number = 1400;
    mine->save(ether2, outcome());
    EXPECT_TRUE(succeeds());
    // The second list was not told by the first: the change reaches it through the router's
    // notice.
    EXPECT_TRUE(talkUntil([&] { return asRecord(others->find(2))->text == "office"; }));
    EXPECT_EQ(asRecord(others->find(2))->number, 1400u);

    const Reference<Record> fresh = new Record(0x10006, 0x10064);
    fresh->text = "new";
    // The new object is not in the list yet, so it is given its owner by hand before it is saved.
    fresh->setOwner(mine);
    mine->save(fresh, outcome());
    EXPECT_TRUE(succeeds());
    ASSERT_TRUE(untilSize(others, sample::lastInterface + 1) && untilSize(mine, sample::lastInterface + 1));
    // The very same object has to be in the list. The router's notice about the new ID must not
    // make a second one.
    EXPECT_EQ(mine->find(fresh->getID()), fresh.get());
    mine->remove(fresh, outcome());
    EXPECT_TRUE(succeeds());
    EXPECT_TRUE(untilSize(others, sample::lastInterface));

    // The router refuses the next change, and the refusal has to reach the listener as a failed
    // event.
    router.refuseNext(CMD_SETOBJ, ERROR_NOTALLOWED);
    mine->save(ether2, outcome());
    EXPECT_FALSE(succeeds());
}

TEST_F(ObjectsTest, ListsArriveInPagesAndCountersInTime) {
    // Set before the list is activated, so that it comes in several replies, which the map has to
    // join.
    router.pageSize = 2;
    IObjectMap* map = createObjectMap(makeInterface, interfaces, true);
    map->setRefresh(1000, 0x102);
    live(map);
    ASSERT_TRUE(untilSize(map, sample::lastInterface));
    const unsigned long long before = asRecord(map->find(1))->wide;
    EXPECT_TRUE(talkUntil([&] {
        testdesk::advance(500);
        // Nothing is saved here, so the counter can rise only if the map asks again by itself as
        // the clock moves.
        return asRecord(map->find(1))->wide > before;
    }));
    // For one object the map sends CMD_GETOBJ and does not load the whole list again.
    map->refresh(map->find(1), 0);
    EXPECT_TRUE(talkUntil([&] { return commandsTo({20, 0}).back() == CMD_GETOBJ; }));
}

TEST_F(ObjectsTest, RulesKeepTheRoutersOrder) {
    constexpr unsigned path[] = {20, 3, noID};
    Section& rules = router.add({.path = {20, 3}, .name = "rule", .kind = Section::ordered});
    for (unsigned id = 1; id <= 3; ++id) rules.put(id, {true});
    IObjectMap* map = live(createOrderedObjectMap(make<1, 2>, path, true, true));
    ASSERT_TRUE(untilSize(map, 3));
    // Object 3 is placed before object 1.
    map->move(map->find(3), 1, outcome());
    EXPECT_TRUE(succeeds());
    const auto order = [&] {
        vector<unsigned> ids;
        const Reference<IObjectIterator> all = map->iterate();
        while (IObject* object = all->next()) ids.push_back(object->getID());
        return ids;
    };
    EXPECT_TRUE(order() == (vector<unsigned>{3, 1, 2}));
    // Announces object 3 with the state it already has, which must not disturb the order.
    router.change(rules, 3, rules.get(3)); // as the router has it now
    // The state names no place, so object 1 goes to the end: 3, 1, 2 becomes 3, 2, 1.
    router.change(rules, 1, {true});
    EXPECT_TRUE(talkUntil([&] { return order() == vector<unsigned>{3, 2, 1}; }));
}

TEST_F(ObjectsTest, APathCanNameTheParent) {
    constexpr unsigned path[] = {20, 60, noID};
    Section& ports = router.add({.path = {20, 60}, .name = "port"});
    ports.parentField = 2;
    const auto portOf = [](unsigned parent) {
        ObjectState port{true};
        port.fields.setU32(2, parent);
        return port;
    };
    // The remainder gives 1 and 3 the parent 1, and 2 and 4 the parent 0, so the map for parent 1
    // starts with two objects.
    for (unsigned id = 1; id <= 4; ++id) ports.put(id, portOf(id % 2));
    const Reference<IContainer> container = createContainerMap(make<1, 2>, path, true);
    container->start();
    IObjectMap* odd = live(container->getMap(1));
    ASSERT_TRUE(untilSize(odd, 2));
    // Port 5 has an odd ID but the parent 0, so it must stay out. Port 7 has the parent 1 and
    // makes the third.
    router.change(ports, 5, portOf(0));
    router.change(ports, 7, portOf(1));
    EXPECT_TRUE(untilSize(odd, 3));
    EXPECT_NE(odd->find(7), nullptr);
    container->stop();
}

TEST_F(ObjectsTest, SettingsFollowTheRouter) {
    constexpr unsigned path[] = {24, 1, noID};
    const Reference<Record> identity = new Record(12, 99);
    const Reference<IObjectHolder> holder = createObjectHolder(identity, path);
    // Fills the object from the router and keeps it up to date afterwards. The undo below thus
    // shows up without another request from the holder.
    holder->subscribe();
    EXPECT_TRUE(talkUntil([&] { return identity->text == "Demo"; }));
    identity->text = "Mine";
    holder->save(identity, outcome());
    EXPECT_TRUE(succeeds());
    ask(0x80001, {17}); // undone by the router
    EXPECT_TRUE(talkUntil([&] { return identity->text == "Demo"; }));
    holder->close();
}

TEST_F(ObjectsTest, PingsUntilEnoughHaveCome) {
    constexpr unsigned path[] = {22, noID};
    const Reference<Record> arguments = new Record(1000, 17), state = new Record(1000, 102);
    arguments->number = 3;
    // This map is not activated; it lends its factory to the query, which makes its rows with it.
    const Reference<IObjectMap> rows = createObjectMap(make<14, 15>, path, false);
    const Reference<IObjectQuery> query =
        createObjectQuery(arguments, rows->getFactory(), state, path, false, 0);
    query->setStartCommand(CMD_START, true);
    query->setCancelCommand(CMD_CANCEL, true);
    query->addResultListener(changes);
    query->start(outcome());
    EXPECT_TRUE(succeeds());
    EXPECT_TRUE(talkUntil([&] {
        // The pings go by the clock, so the query ends only if the test moves it.
        testdesk::advance(500);
        return !query->isRunning();
    }));
    // Row 3 exists and row 4 does not, so the run ended at the number asked for in field 17.
    EXPECT_EQ(query->getResultMap()->find(3)->getID(), 3u);
    EXPECT_EQ(query->getResultMap()->find(4), nullptr);
    EXPECT_EQ(state->number, 12u) << "the longest took 12 ms";
    // The cancel command may arrive after the query has stopped, so the test waits for it first.
    // The check below then shows the actual command if it did not come.
    talkUntil([&] { return commandsTo({22}).back() == CMD_CANCEL; });
    EXPECT_EQ(commandsTo({22}).back(), CMD_CANCEL);
    query->removeResultListener(changes);
    query->close();
    rows->close();
}

TEST_F(ObjectsTest, TestsTheBandwidthForAMinute) {
    constexpr unsigned path[] = {29, noID};
    // The third argument ties wide to field 62 in place of the default counter.
    const Reference<Record> arguments = new Record(33, 32), outcomeOfTest = new Record(1000, 20, 62);
    arguments->number = 256; // to receive
    const Reference<IObjectAction> action = createObjectAction(arguments, outcomeOfTest, path);
    action->setStartCommand(2, true);
    action->setPollCommand(1, true);
    action->setCancelCommand(3, true);
    action->start(outcome());
    EXPECT_TRUE(succeeds());
    // The clock is not moved here, so the running state is seen before the test can come to its
    // end.
    EXPECT_TRUE(talkUntil([&] { return outcomeOfTest->number == 5; })) << "running";
    EXPECT_TRUE(talkUntil([&] {
        testdesk::advance(10000);
        // The number comes from the router's replies to the poll command: 5 while it runs, 8 at
        // the end.
        return outcomeOfTest->number == 8;
    }));
    EXPECT_GT(outcomeOfTest->wide, 90000000u);
    action->close();
}

TEST_F(ObjectsTest, TheWizardAsksForANameFirst) {
    constexpr unsigned path[] = {250, noID};
    const Reference<Record> values = new Record(1, 2);
    const Reference<ISetupManager> setup = createSetupManagerFor(values, path);
    string said;
    bool closed = false;
    const Reference<EventListener> window = bindFunction([&](IEvent* event) {
        said = dynamic_cast<ISetupStepEvent*>(event)->getText();
        closed = dynamic_cast<ISetupStepEvent*>(event)->isClose();
    });
    setup->setStateListener(window);
    // The name is still empty, so the router answers with a text and the wizard stays open on its
    // step.
    setup->next(false);
    EXPECT_TRUE(talkUntil([&] { return said == "The router needs a name"; }));
    EXPECT_FALSE(closed);
    values->text = "Fresh";
    setup->next(false);
    EXPECT_TRUE(talkUntil([&] { return setup->getStep() == 2; }));
    EXPECT_EQ(setup->getStepTitle(), "Address");
    // The second step comes with an address from the router, already unpacked into values.
    // inet_addr gives it in network byte order, as the field holds it.
    EXPECT_EQ(values->number, inet_addr("192.0.2.1"));
    setup->next(false);
    EXPECT_TRUE(talkUntil([&] { return closed; }));
    EXPECT_EQ(said, "The router is set up");
    // Asked directly, to show that the name from the first step has reached the router's own
    // settings.
    EXPECT_EQ(ask(CMD_GET, {24, 1}).getString(12), "Fresh");
    setup->close();
}

TEST_F(ObjectsTest, CommandsReachOneObject) {
    // The number is tied to STD_ID, so setting it chooses the object that the command is for.
    // Interface 1 exists and 99 does not.
    const Reference<Record> interface = new Record(1000, STD_ID);
    const Reference<ISingleOwner> blink = createDoitOwner(interface, interfaces, 2);
    interface->number = 1;
    blink->save(interface, outcome());
    EXPECT_TRUE(succeeds());
    interface->number = 99;
    blink->save(interface, outcome());
    EXPECT_FALSE(succeeds());
    blink->close();
}

} // namespace
