// The program as people start it.
#include "tests/program.h"

#include "tests/client.h"
#include "tests/demo/client.h"

namespace {

TEST_F(DemoTest, TheProgramWritesItsPortAndAnswersThere) {
    Program program(DEMO_ROUTER);
    // The first line the program writes is its port, which must be known before connecting.
    setRunOption("rport", program.waitForLine().c_str());
    getConnection()->connect("127.0.0.1");
    EXPECT_TRUE(logIn());
    // The fixture's own router runs too, so it must have been asked nothing.
    EXPECT_TRUE(router.asked.empty()) << "it was the program that answered";
    program.askToEnd();
    EXPECT_EQ(program.waitForEnd(), 0);
    EXPECT_TRUE(talkUntil([&] { return linkState == 0; }));
    EXPECT_EQ(linkText, "peer closed connection");
}

} // namespace
