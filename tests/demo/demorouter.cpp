#include "api/login.h"
#include "tests/demo/client.h"

namespace {

using DemoRouterTest = DemoTest;

TEST_F(DemoRouterTest, ALoginOverTcp) {
    connect();
    EXPECT_TRUE(logIn());
    EXPECT_EQ(boardFamily, "series 700");
}

} // namespace
