/*
 * Filters a table by the category chosen in a selector. On start the table gets a filter function
 * with this object as its argument; a new choice reloads the table, and the filter asks the
 * listener whether an object belongs to the current value.
 */
#include "ui/tablepane/categorychoice.h"

#include "ui/table/itable.h"

void CategoryChoice::start(ITable* narrowed, ICategoryListener* newListener, IEnum* categories) {
    table = narrowed;
    listener = newListener;
    selector = new Selector(categories, bindMember(this, &CategoryChoice::onChosen));
    // The filter reads the selector, so the selector must exist by now. The table gets a bare
    // pointer to this object, which has to stay valid until close takes the filter away.
    table->setRowFilter(belongs, this, nullptr);
    selector->selectFirst();
    if (!selector->hasNamedValue()) table->reload();
}

void CategoryChoice::close() {
    if (!selector) return;
    selector->close();
    table->setRowFilter(nullptr, nullptr, nullptr);
}

void CategoryChoice::adopt(IObject* newObject) {
    if (selector) listener->apply(newObject, selector->getChoices(), selector->getValue());
}

bool CategoryChoice::belongs(IObject* object, void* choice, void*) {
    const auto& self = *static_cast<CategoryChoice*>(choice);
    return self.listener->test(object, self.selector->getChoices(), self.selector->getValue());
}

void CategoryChoice::onChosen(IEvent*) { table->reload(); }

namespace {

class CategoryFunctions : public ICategoryListener {
public:
    using Test = bool (*)(IObject*, IEnum*, const unsigned&);
    using Apply = void (*)(IObject*, IEnum*, const unsigned&);

    CategoryFunctions(Test belongs, Apply assign) : belongs(belongs), assign(assign) {}

    bool test(IObject* object, IEnum* categories, unsigned value) override {
        return belongs(object, categories, value);
    }
    void apply(IObject* object, IEnum* categories, unsigned value) override {
        // Without an assign function a new object is left as it is; the test function is called
        // unchecked and must be given.
        if (assign) assign(object, categories, value);
    }

private:
    const Test belongs;
    const Apply assign;
};

} // namespace

ICategoryListener* createCategoryListener(CategoryFunctions::Test test, CategoryFunctions::Apply apply) {
    return new CategoryFunctions(test, apply);
}
