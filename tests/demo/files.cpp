/*
 * Drives the demo router's file store through the client's requests and checks the answers against
 * what the store then holds. The fixture connects and logs in before a test body runs. Seeding and
 * checking go straight to router.files, while moves, uploads and removals travel as messages.
 */
#include "tests/demo/client.h"
#include "tests/print.h"

namespace {

using namespace sample;
constexpr Text name{1};
constexpr Number container{5};

class DemoFiles : public DemoTest {
protected:
    DemoFiles() {
        connect();
        logIn();
    }
    bool moves(const string& file, unsigned folder) {
        return !isError(ask(CMD_SETOBJ, {72}, Fields{id(router.files->find(file)), container(folder)}));
    }
};

TEST_F(DemoFiles, AFolderTakesItsFilesAlong) {
    router.files->put("a/b/file", "1");
    router.files->put("file", "2");
    // A folder can't go into its own subfolder, which would cut the branch off from the root.
    EXPECT_FALSE(moves("a", router.files->find("a/b")));
    EXPECT_FALSE(moves("a/b/file", noID)) << "the name is taken";
    EXPECT_TRUE(moves("a", router.files->find("scripts")));
    EXPECT_TRUE(router.files->read("scripts/a/b/file"));
    ask(CMD_REMOVEOBJ, {72}, id(router.files->find("scripts")));
    EXPECT_EQ(router.files->find("scripts/a/b/file"), noID);
}

TEST_F(DemoFiles, RefusesWhatIsNoNameAndWhatDoesntFit) {
    for (const char* bad : {"", "/a", "a//b", "../a", "scripts", "admin.pub/a"})
        EXPECT_TRUE(isError(ask(1, {2, 2}, name(bad)))) << bad;
    const unsigned transfer = ask(1, {2, 2}, name("new")).getU32(STD_ID);
    router.files->capacity = 10;
    // Eleven bytes exceed the capacity of 10 set above, so the data is refused and no file "new"
    // appears.
    EXPECT_TRUE(isError(ask(2, {2, 2}, Fields{id(transfer), Bytes{3}(nv::bytes(11)), Flag{4}})));
    EXPECT_FALSE(router.files->read("new"));
    EXPECT_TRUE(isError(ask(2, {67}, name("admin.pub")))) << "it is no backup";
}

TEST_F(DemoFiles, WhoMayOnlyReadChangesNothing) {
    router.policy &= ~DemoRouter::writePolicy;
    EXPECT_FALSE(isError(ask(3, {2, 2}, name("admin.pub"))));
    EXPECT_TRUE(isError(ask(1, {2, 2}, name("new"))));
    EXPECT_FALSE(moves("admin.pub", router.files->find("scripts")));
}

} // namespace
