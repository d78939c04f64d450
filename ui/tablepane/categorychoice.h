#pragma once

#include "ui/tablepane/itablepane.h"
#include "ui/tablepane/selector.h"

// Narrows a table to the category that the user has chosen. Until it is started there is no choice, and all
// objects belong.
class CategoryChoice {
public:
    void start(ITable* table, ICategoryListener* listener, IEnum* categories);
    void close();

    Selector* getSelector() const { return selector; } // null until it is started
    void adopt(IObject* newObject);                    // puts it into the chosen category

private:
    static bool belongs(IObject* object, void* choice, void*);
    void onChosen(IEvent*);

    ITable* table = nullptr; // the pane's, as this is
    Reference<ICategoryListener> listener;
    Reference<Selector> selector;
};

ICategoryListener* createCategoryListener(bool (*test)(IObject*, IEnum*, const unsigned&),
                                          void (*apply)(IObject*, IEnum*, const unsigned&));
