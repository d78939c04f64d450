/*
 * Checks that table data numbers its objects by place, counted from 0, and that it tells listeners
 * of additions and of clearing after they have happened. The same object is used through its
 * ITableData and IRowSource interfaces.
 */
#include "ui/tabledata/tabledata.h"

#include <gtest/gtest.h>

#include "api/object/iobject.h"
#include "base/ienum.h"

namespace {

class Plain : public IObject {
public:
    IPacker* getPacker() override { return nullptr; }
    Color getColor() override { return {1, 2, 3}; }
};

TEST(TableData, ListsObjectsUnderTheirPlaces) {
    const Reference<ITableData> data = createTableData();
    IObject *first = new Plain, *second = new Plain;
    // An ID of the object's own must not matter: the rows still know it as 0.
    first->setID(77);
    data->add(first);
    data->add(second);

    auto* rows = castTo<IRowSource>(data);
    EXPECT_EQ(rows->getRowCount(), 2u);
    EXPECT_EQ(rows->getID(first), 0u);
    EXPECT_EQ(rows->find(1), second);
    EXPECT_FALSE(rows->find(2) || rows->find(noID));
    EXPECT_EQ(rows->getNextID(first), 1u);
    EXPECT_EQ(rows->getNextID(second), noID);
    const Reference<IObject> stranger = new Plain;
    // An object that isn't in the table ends the walk just as the last one does.
    EXPECT_EQ(rows->getNextID(stranger), noID);

    const Reference<IObjectIterator> all = rows->iterate();
    // The null stands for the end of the iteration, after which reset() starts again at the first.
    for (IObject* expected : {first, second, static_cast<IObject*>(nullptr)})
        EXPECT_EQ(all->next(), expected);
    all->reset();
    EXPECT_EQ(all->next(), first);

    RowLook look;
    rows->describeRow(first, look);
    EXPECT_EQ(look.color, Color(1, 2, 3));
}

TEST(TableData, TellsOfEachObjectAndOfClearing) {
    const Reference<ITableData> data = createTableData();
    std::vector<std::pair<unsigned, unsigned>> heard;
    const Reference<EventListener> listener = bindFunction([&](IEvent* event) {
        auto* change = dynamic_cast<IEnumEvent*>(event);
        heard.push_back({change->getType(), change->getValue()});
        // For an addition the value is the new place, so the count is one more. For clearing it is
        // noID, and noID + 1 wraps round to 0.
        EXPECT_EQ(data->getRowCount(), change->getValue() + 1); // it has happened already
    });
    data->add(new Plain);
    data->addRowListener(listener);
    data->add(new Plain);
    data->clear();
    data->add(new Plain);
    data->removeRowListener(listener);
    data->add(new Plain);
    // The objects added before the listener came and after it went are not heard of, and places
    // begin at 0 again after clear().
    EXPECT_EQ(heard,
              (decltype(heard){{IEnumEvent::Added, 1}, {IEnumEvent::Settled, noID}, {IEnumEvent::Added, 0}}));
}

} // namespace
