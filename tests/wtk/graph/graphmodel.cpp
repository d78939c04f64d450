/*
 * Checks the two models that a graph can read, without a window. The sliding model is written
 * second by second and keeps a limited stretch of time, while the array model reads rows that
 * belong to its caller. Both give their extent as a rectangle whose left and right are the first
 * step and the one past the last. The texts for times are compared with the real clock, counted
 * back from a fixed uptime.
 */
#include "wtk/graph/graphmodel.h"

#include <ctime>
#include <set>

#include "base/client.h"
#include "tests/print.h"
#include "tests/wtk/convertor.h"
#include "tests/wtk/windowtest.h"

// Fixed, so that a time t in a model stands for 5000 - t seconds before now.
unsigned getUptime() { return 5000; }

namespace {

using Values = std::vector<unsigned long long>;

// Reads a curve over the whole range; the right end is excluded, and seconds without a value come
// out as noValue.
Values valuesOf(IGraphModel* model, unsigned curve) {
    Values values;
    const Rect range = model->getRange();
    for (int time = range.left; time < range.right; ++time) values.push_back(model->getValue(curve, time));
    return values;
}

class SlidingModel : public testing::Test {
protected:
    const Reference<IWritableGraphModel> model =
        createSlidingGraphModel(2, new NumberText<unsigned long long>);

    void fill(unsigned from, unsigned to) {
        for (unsigned time = from; time < to; ++time) model->setValue(0, time, time);
    }
    Rect range() { return model->getRange(); }
};

TEST_F(SlidingModel, HasAPlaceForEverySecondSinceItsFirstValue) {
    EXPECT_EQ(range(), Rect());
    EXPECT_EQ(model->getMaxValue(), 0u);
    model->setValue(0, 1000, 5);
    model->setValue(1, 1003, 7);
    // A second value for the same second replaces the first, so the largest value below is 6 and
    // no longer 7.
    model->setValue(1, 1003, 6);
    EXPECT_EQ(range(), Rect(1000, 0, 1004, 0));
    EXPECT_EQ(valuesOf(model, 0), (Values{5, noValue, noValue, noValue}));
    EXPECT_EQ(valuesOf(model, 1), (Values{noValue, noValue, noValue, 6}));
    EXPECT_EQ(model->getMaxValue(), 6u);
}

TEST_F(SlidingModel, MovesOnByTheSecond) {
    fill(1000, 1300);
    EXPECT_EQ(range(), Rect(1000, 0, 1300, 0));
    // The model has 300 places by default, and seconds 1000 to 1299 fill them. One more second
    // pushes out the oldest.
    fill(1300, 1301);
    EXPECT_EQ(range(), Rect(1001, 0, 1301, 0));
    EXPECT_EQ(model->getValue(0, 1001), 1001u);
    EXPECT_EQ(model->getValue(0, 1300), 1300u);
}

TEST_F(SlidingModel, BeginsAnewAfterALeap) {
    // Each case starts with a value at 1000. Second 1299 still fits beside it in 300 places; 1300
    // is a full length later, so nothing old remains. An earlier time also begins anew, even if it
    // is one second back.
    const struct {
        unsigned next;
        Rect range;
    } cases[] = {
        {1299, {1000, 0, 1300, 0}}, {1300, {1300, 0, 1301, 0}}, {999, {999, 0, 1000, 0}}, {0, {0, 0, 1, 0}}};
    for (const auto& [next, expected] : cases) {
        const Reference<IWritableGraphModel> fresh = createSlidingGraphModel(1, nullptr);
        fresh->setValue(0, 1000, 1);
        fresh->setValue(0, next, 2);
        EXPECT_EQ(fresh->getRange(), expected);
        EXPECT_EQ(fresh->getValue(0, next), 2u);
    }
}

TEST_F(SlidingModel, KeepsWhatItsViewerShowsAndNeverLessThanFiveMinutes) {
    model->setSpan(600);
    fill(0, 1000);
    EXPECT_EQ(range(), Rect(400, 0, 1000, 0));
    // A smaller span drops the oldest values at once, without waiting for the next one.
    model->setSpan(400);
    EXPECT_EQ(range(), Rect(600, 0, 1000, 0));
    EXPECT_EQ(model->getValue(0, 700), 700u);
    // The span asked for is 100, but 300 seconds stay.
    model->setSpan(100);
    EXPECT_EQ(range(), Rect(700, 0, 1000, 0));
}

TEST_F(SlidingModel, TellsTheTimeOfDay) {
    const auto clock = [](std::time_t time) {
        char text[20];
        std::strftime(text, sizeof text, "%H:%M:%S", std::localtime(&time));
        return string(text);
    };
    const std::time_t before = std::time(nullptr);
    const string shown = model->timeToText(getUptime() - 3600);
    // The second may change between the two readings of the clock, so a text that fits either is
    // accepted.
    EXPECT_TRUE(shown == clock(before - 3600) || shown == clock(std::time(nullptr) - 3600)) << shown;
}

TEST_F(SlidingModel, FollowsTheUserToAnotherTimeZone) {
    const auto hourIn = [this](const char* zone) {
        setenv("TZ", zone, true);
        return model->timeToText(getUptime()).substr(0, 2);
    };
    std::set<string> hours;
    // In this notation a minus means east, so the zones are 0, 3, 6 and 9 hours ahead and their
    // hours must all differ. The same model is asked each time, so it must not hold on to the
    // first zone.
    for (const char* zone : {"WET0", "EAT-3", "BST-6", "JST-9"}) hours.insert(hourIn(zone));
    EXPECT_EQ(hours.size(), 4u);
}

TEST(ArrayModel, ReadsTheRowsOfItsOwner) {
    // A row is a time followed by a value for each curve, so three numbers here; seven numbers
    // make two whole rows.
    vector<unsigned> rows = {100, 5, 7, 101, 9, 2, 102}; // the last row is cut
    const Reference<IGraphModel> model = createArrayGraphModel(&rows, 2, new NumberText<int>, 0, 0);
    EXPECT_EQ(model->getRange(), Rect(0, 0, 2, 0));
    EXPECT_EQ(valuesOf(model, 0), (Values{5, 9}));
    EXPECT_EQ(valuesOf(model, 1), (Values{7, 2}));
    EXPECT_EQ(model->getMaxValue(), 9u);
    // The change is made behind the model's back: it has to read the rows anew and not remember a
    // maximum.
    rows[1] = 50;
    EXPECT_EQ(model->getMaxValue(), 50u);
    // A last argument other than 0 is the maximum itself, even though the rows hold 50 by now.
    EXPECT_EQ(Reference(createArrayGraphModel(&rows, 2, nullptr, 0, 20))->getMaxValue(), 20u);
}

TEST(ArrayModel, ASampleFromBeforeTheLastBootLiesInThePast) {
    constexpr int age = 30 * 24 * 3600;
    const auto date = [](std::time_t time) {
        char text[20];
        std::strftime(text, sizeof text, "%b/%d/%Y", std::localtime(&time));
        return string(text);
    };
    // The subtraction wraps around in unsigned numbers. The model has to take the distance from
    // the uptime the same way, which gives 30 days again and not a time in the future.
    const vector<unsigned> rows = {getUptime() - age, 1};
    const std::time_t before = std::time(nullptr);
    const string shown =
        Reference(createArrayGraphModel(&rows, 1, nullptr, 0, 0))->timeToText(0).substr(0, 11);
    EXPECT_TRUE(shown == date(before - age) || shown == date(std::time(nullptr) - age)) << shown;
}

TEST(ArrayModel, LiftsNegativeValuesAndShowsThemAsTheyAre) {
    const vector<unsigned> rows = {100, unsigned(-70)};
    const Reference<IGraphModel> model = createArrayGraphModel(&rows, 1, new NumberText<int>, 120, 0);
    // The lift is added before the value is read as unsigned: -70 + 120 = 50. The text takes it
    // off again.
    EXPECT_EQ(model->getValue(0, 0), 50u);
    EXPECT_EQ(model->getMaxValue(), 50u);
    EXPECT_EQ(model->valueToText(50), "-70");
}

} // namespace
