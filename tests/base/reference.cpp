/*
 * Watches object lifetimes through Reference: a counter in the destructor shows when an object
 * dies, and getCount shows how many holders it has in between. The cases cover copies that share
 * one object, assignment of what is already held, and a destructor that reaches back into its
 * holder.
 */
#include "base/reference.h"

#include <gtest/gtest.h>

namespace {

struct Counted : virtual IBase {
    explicit Counted(int& destroyed) : destroyed(destroyed) {}
    ~Counted() override { ++destroyed; }
    int& destroyed;
};

// Lets go of the field that held it while it dies, as windows and their owners do.
struct Owner : IBase {
    Reference<Owner>* field = nullptr;
    ~Owner() override {
        // Runs in the middle of the assignment that dropped the last reference, so that holder is
        // assigned a second time. It must have let go of the old pointer by then, or the object
        // would be released twice.
        if (field) *field = nullptr;
    }
};

TEST(Reference, DestroysTheObjectWithItsLastHolder) {
    int destroyed = 0;
    auto* object = new Counted(destroyed);
    EXPECT_EQ(object->getCount(), 0);
    {
        Reference<Counted> first = object;
        Reference<Counted> second = first;
        EXPECT_EQ(object->getCount(), 2);
        first = nullptr;
        EXPECT_EQ(destroyed, 0);
    }
    EXPECT_EQ(destroyed, 1);
}

TEST(Reference, SurvivesAssignmentToItselfAndMoves) {
    int destroyed = 0;
    Reference<Counted> first = new Counted(destroyed);
    // If the old pointer were released before the new one is counted, the count would fall from 1
    // to 0 and destroy the object just assigned.
    first = first.get();
    EXPECT_EQ(destroyed, 0);
    Reference<Counted> second = std::move(first);
    EXPECT_FALSE(first);
    EXPECT_EQ(second->getCount(), 1);
}

TEST(Reference, LetsADyingObjectClearTheFieldThatHeldIt) {
    Reference<Owner> field = new Owner;
    field->field = &field;
    field = nullptr;
    EXPECT_FALSE(field);
}

} // namespace
