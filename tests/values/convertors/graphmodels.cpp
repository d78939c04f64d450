#include "values/convertors/graphmodels.h"

#include <gtest/gtest.h>

#include "base/reference.h"
#include "tests/print.h"

TEST(GraphModels, ShowTheirQuantity) {
    EXPECT_EQ(Reference(createSlidingGraphModel(2, " p/s"))->valueToText(5000000000), "5000000000 p/s");
    EXPECT_EQ(Reference(createDataRateGraphModel(2))->valueToText(2000), "2.0 kbps");
}
