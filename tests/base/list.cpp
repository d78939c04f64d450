#include "base/list.h"

#include <gmock/gmock.h>

#include "base/reference.h"

namespace {

using testing::ElementsAre;

TEST(List, KeepsPositionsWhileOthersComeAndGo) {
    list<int> numbers = {2, 4};
    const auto four = std::next(numbers.begin());
    numbers.insert(numbers.begin(), 1);
    numbers.insert(four, 3);
    numbers.push_back(5);
    EXPECT_THAT(numbers, ElementsAre(1, 2, 3, 4, 5));
    EXPECT_EQ(numbers.erase(numbers.begin(), four), four);
    EXPECT_THAT(numbers, ElementsAre(4, 5));
    EXPECT_EQ(numbers.erase(std::next(four)), numbers.end());
    EXPECT_EQ(numbers.size(), 1u);
}

TEST(List, RemovesEveryEqualReference) {
    const Reference<IBase> object = new IBase, other = new IBase;
    list<Reference<IBase>> objects = {object, other, object};
    const list<Reference<IBase>> copy = objects;
    objects.remove(*objects.begin());
    EXPECT_THAT(objects, ElementsAre(other));
    EXPECT_EQ(object->getCount(), 3);
    EXPECT_EQ(copy.size(), 3u);
}

TEST(List, MovesAndTurnsItsElements) {
    list<int> numbers = {1, 2, 3, 4, 5}, others = {8, 9};
    numbers.splice(numbers.begin(), std::next(numbers.begin(), 3), numbers.end());
    EXPECT_THAT(numbers, ElementsAre(4, 5, 1, 2, 3));
    numbers.splice(numbers.end(), numbers.begin(), numbers.end());
    numbers.splice(numbers.end(), others.begin(), others.end());
    EXPECT_TRUE(others.empty());
    numbers.reverse();
    EXPECT_THAT(numbers, ElementsAre(9, 8, 3, 2, 1, 5, 4));
    others.reverse();
    others.swap(numbers);
    EXPECT_TRUE(numbers.empty());
}

TEST(List, AnswersTheStepsItCouldNotTake) {
    list<int> numbers = {1, 2, 3, 4, 5};
    for (auto [steps, left, value] : {std::tuple{2u, 0u, 3}, {7u, 2u, 0}}) {
        const auto position = numbers.advance(steps);
        EXPECT_EQ(steps, left);
        EXPECT_EQ(position == numbers.end() ? 0 : *position, value);
    }
}

} // namespace
