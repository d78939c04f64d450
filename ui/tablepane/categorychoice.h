#pragma once

#include "ui/tablepane/itablepane.h"
#include "ui/tablepane/selector.h"

// Narrows a table to the category that the user has chosen. Before `start` there is no selector, and all
// objects are shown.
class CategoryChoice {
public:
    void start(ITable* table, ICategoryListener* listener, IEnum* categories);
    void close();

    Selector* getSelector() const { return selector; } // null until it is started
    void adopt(IObject* newObject);                    // puts it into the chosen category

private:
    static bool belongs(IObject* object, void* choice, void*);
    void onChosen(IEvent*);

    ITable* table = nullptr; // owned by the same pane as this object
    Reference<ICategoryListener> listener;
    Reference<Selector> selector;
};

ICategoryListener* createCategoryListener(bool (*test)(IObject*, IEnum*, const unsigned&),
                                          void (*apply)(IObject*, IEnum*, const unsigned&));
