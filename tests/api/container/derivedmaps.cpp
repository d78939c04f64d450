/*
 * Checks maps that are built on other object maps, and the factory that makes objects by kind. The
 * fixture fills two plain maps without asking the router; a test then wraps one or both, changes
 * the sources and reads what the derived map shows through content(), or what it tells through the
 * diary. Deeds done on a derived map must reach the source map that owns the object, which shows
 * in the owner or in the path of the request that the router gets.
 */
#include "api/container/derivedmaps.h"

#include <gtest/gtest.h>

#include "api/container/functionfactory.h"
#include "api/container/icontainer.h"
#include "api/container/irowsource.h"
#include "base/predicate.h"
#include "tests/api/thing.h"
#include "tests/print.h"

// The paths differ only in their second number, so a request shows which map has sent it.
static const unsigned path[] = {20, 0, noID}, otherPath[] = {20, 1, noID};

namespace {

struct IsFast : Predicate {
    bool test(const void* object) override { return static_cast<const Thing*>(object)->speed > 100; }
};

class DerivedMapTest : public testing::Test {
protected:
    DerivedMapTest() {
        add(first, "slow", 1, 10);
        add(first, "fast", 2, 1000);
        add(second, "other", 2, 5);
    }
    // Runs before any member is destroyed, so the maps close while the diary and the predicate,
    // which go before them, still exist.
    ~DerivedMapTest() override {
        first->close();
        second->close();
    }
    // Calls added() with the chosen id instead of saving, so a row needs no answer from the
    // router.
    static Reference<IObject> add(IObjectMap* map, const string& name, unsigned id, unsigned speed) {
        nv::message message = thing(name);
        message.setU32(speedField.tag(), speed);
        const Reference<IObject> object = map->create(message, noID);
        map->added(id, object);
        return object;
    }
    // Walks the row source instead of looking ids up, so the order of the rows and duplicates show
    // in the string.
    static string content(IGenericMap* map) {
        string names;
        auto* rows = static_cast<IRowSource*>(map->cast(IRowSource::castId));
        const Reference<IObjectIterator> objects = rows->iterate();
        while (IObject* object = objects->next()) names += object->toString() + " ";
        return names;
    }

    Router router;
    Reference<IObjectMap> first = createObjectMap(Thing::make, path, true);
    Reference<IObjectMap> second = createObjectMap(Thing::make, otherPath, true);
    Diary diary;
    IsFast isFast;
};

} // namespace

TEST_F(DerivedMapTest, CombinesTwoMaps) {
    Reference<IGenericMap> both = createCombinedMap(first, second);
    EXPECT_EQ(content(both), "slow fast fast "); // an id that both have is found in the first one
    EXPECT_EQ(both->cast(IGenericMap::castId), nullptr);
    both->addListener(nullptr, diary.listener);
    const Reference<IObject> object = add(second, "new", 3, 1);
    both->changed(object);
    EXPECT_EQ(diary.take(), "+3 ~3 ");
    // The object belongs to second, so the request must carry the path 20, 1.
    both->save(object, nullptr);
    router.take(CMD_SETOBJ, {20, 1});
    // Neither map has 9, so obtain() makes the object, in second. The listener is still on and
    // hears "+9 ".
    EXPECT_EQ(both->obtain(9)->getOwner(), second);
    both->removeListener(nullptr, diary.listener);
    add(second, "unheard", 4, 1);
    EXPECT_EQ(diary.take(), "+9 ");
}

TEST_F(DerivedMapTest, CombinesAnOrderedMapInItsOrder) {
    const unsigned orderedPath[] = {20, 2, noID};
    const Reference<IObjectMap> ordered = createOrderedObjectMap(Thing::make, orderedPath, true, true);
    for (unsigned id : {5, 6, 7}) add(ordered, "rule" + string(1, char('0' + id)), id, 0);
    // The second argument is the id of the row to stand before: 5, 6, 7 becomes 7, 5, 6.
    ordered->place(ordered->find(7), 5);
    const Reference<IGenericMap> both = createCombinedMap(first, ordered);
    EXPECT_EQ(content(both), "slow fast rule7 rule5 rule6 ");
    auto* rows = static_cast<IRowSource*>(both->cast(IRowSource::castId));
    // 2 is the last row of first, so the ordered map's first row, 7, comes next.
    EXPECT_EQ(rows->getNextID(both->find(2)), 7u);
    EXPECT_EQ(rows->getNextID(both->find(7)), 5u);
    EXPECT_EQ(rows->getNextID(both->find(6)), noID);

    both->move(both->find(6), 1, nullptr); // among the first map's rows
    // 1 is no row of the ordered map, so the request names that map's own first row instead.
    EXPECT_EQ(router.take(CMD_MOVEOBJ, {20, 2}).getU32(STD_NEXTID), 7u);
    ordered->close();
}

TEST_F(DerivedMapTest, ShowsOnlyWhatPasses) {
    Reference<IGenericMap> fast =
        createFilteredMap(first, &isFast, createFunctionFactory(Thing::make), false);
    EXPECT_EQ(content(fast), "fast ");
    EXPECT_EQ(fast->find(1), nullptr);
    // The filtered map passes this cast on to its source, where a combined map answers null.
    EXPECT_EQ(fast->cast(IGenericMap::castId), first->cast(IGenericMap::castId));
    EXPECT_TRUE(first->canAdd() && !fast->canAdd());
    fast->addListener(nullptr, diary.listener);
    add(first, "slower", 3, 1);
    add(first, "faster", 4, 2000);
    asThing(first->find(4))->speed = 1;
    first->changed(first->find(4)); // it has stopped passing
    first->removeAll();
    EXPECT_EQ(diary.take(), "+4 = ");
    const Reference<IObject> object = fast->create(thing("new"), noID);
    EXPECT_EQ(object->getOwner(), first);
    fast = nullptr; // it listens no more
    add(first, "unheard", 5, 2000);
    EXPECT_EQ(diary.take(), "");
}

TEST_F(DerivedMapTest, KeepsAMapForEachKey) {
    Reference<IContainer> container = createOrderedContainerMap(Thing::make, path, true);
    container->setRefreshFlags(9);
    IObjectMap* seventh = container->getMap(7);
    EXPECT_EQ(container->getMap(7), seventh);
    EXPECT_TRUE(seventh->isOrdered() && seventh->canMove());
    seventh->addMapListener(diary.listener);
    // A listener alone sends nothing. Only start() brings the requests, with the key 7 behind the
    // container's path.
    EXPECT_EQ(router.count(), 0u);
    container->start();
    router.take(CMD_GETPOLICIES, {20, 0, 7});
    router.take(CMD_SUBSCRIBE, {20, 0, 7});
    EXPECT_EQ(router.take(CMD_GETALL, {20, 0, 7}).getU32(STD_DETAILS), 9u);
    seventh->close();
}

// The pointer travels as void*, so it must be an IObject* on both sides. The id of 3 is there to
// show that create() returns an object without one.
static void* makeSpecial(const nv::message&) {
    auto* object = static_cast<Thing*>(static_cast<IObject*>(Thing::make(thing("special"))));
    object->setID(3);
    return static_cast<IObject*>(object);
}

TEST(ObjectFactory, MakesEachKindItsOwnWay) {
    Reference<IObjectFactory> factory = createFunctionFactory(Thing::make, kindField.number);
    factory->addKind(2, "Special", makeSpecial, true);
    // Kind 2 is taken already, so the first maker keeps serving it and this one is not listed.
    factory->addKind(2, "Shadowed", Thing::make, false);
    nv::message special = thing("plain");
    const Reference<IObject> plain = factory->create(special);
    special.setU32(kindField.tag(), 2);
    const Reference<IObject> second = factory->create(special), third = factory->createKind(2);
    EXPECT_EQ(plain->toString() + second->toString() + third->toString(), "plainspecialspecial");
    EXPECT_FALSE(second->hasID());
    vector<KindName> kinds;
    factory->listKinds(kinds);
    ASSERT_EQ(kinds.size(), 1u);
    EXPECT_EQ(kinds[0].name, "Special");
    factory->setDefaultMaker(nullptr);
    // Kind 1 has no maker of its own, and without a default one there is no object.
    EXPECT_EQ(factory->createKind(1), nullptr);
    EXPECT_EQ(factory->getPacker(), nullptr);
}
