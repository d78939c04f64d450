/*
 * Adds a mark at the router to each of four firewall lists after login and reads it back from the
 * client's object maps, with no window open.
 */
#include "api/container/iobjectmap.h"
#include "base/ienum.h"
#include "gen/holders/path.h"
#include "tests/menus/menutest.h"

namespace {

using Marks = MenuTest;

TEST_F(Marks, EachListIsCurrentThoughNoWindowShowsIt) {
    const Path paths[] = {{20, 13}, {20, 14}, {44, 11}, {20, 36}};
    for (const Path& path : paths) router.add({.path = path, .name = "mark"}, {{sample::listedName("old")}});
    logIn();
    for (const Path& path : paths) {
        // insert returns the new id, under which the client must know the row; the mark registered
        // before login has id 1.
        const unsigned added = router.insert(*router.objects.find(path, false), {sample::listedName("new")});
        talk();
        IEnum* names = ObjectMapRef(path[0], path[1]).getObjectMap()->getEnum();
        string first, second;
        EXPECT_TRUE(names->name(1, &first) && names->name(added, &second));
        EXPECT_EQ(first + " " + second, "old new") << path[0] << "," << path[1];
    }
    EXPECT_EQ(takeRequests(), "");
}

} // namespace
