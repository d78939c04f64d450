#pragma once

#include <type_traits>

#include "base/vector.h"
#include "ui/view/iview.h"

class IConvertor;
class IObject;
class Predicate;

// The helpers that an object pane makes to arrange other views. The pane keeps them alive: a declaration
// fills a helper right after making it, and need not hold it.

// Enables and disables, or shows and hides, some views according to what the user has entered in other views,
// its triggers. The condition holds while all its triggers hold, or all the triggers of one of its
// alternatives.
class ViewCondition : public virtual IBase {
public:
    // The trigger holds while its view is active and either offers no value or has a value that the predicate
    // accepts. The predicate must outlive the pane.
    virtual void addTrigger(IView* view, Predicate* predicate) = 0;
    virtual ViewCondition* orElse() = 0; // the next alternative, made at the first call
    virtual void addView(IView* view) = 0;
    // Also suspends the views that it switches off, so that they keep their values. Call before addView.
    virtual void keepValues() = 0;
};

// Fields of one object in columns side by side, framed when there is a title.
class ObjectGrid : public IView {
public:
    virtual void nextCell() = 0; // after the last column comes the first again
    virtual void addView(IView* view, const string& unit) = 0;
    virtual void addConditionalView(IView* view, ViewCondition* condition, const string& unit) = 0;
    virtual void addSeparator() = 0;
};

ObjectGrid* createObjectGrid(IObject* object, const string& title, unsigned columns);

// Several pages of views, of which it shows the first whose case accepts the current value of a selector.
// Only that page is checked and stored.
class DeckView : public IView {
public:
    // Each addCase begins a new page.
    virtual void addCase(const vector<unsigned>& values) = 0;
    template<class... Values>
    requires((std::is_integral_v<Values> || std::is_enum_v<Values>)&&...) void addCase(Values... values) {
        addCase(vector<unsigned>{unsigned(values)...});
    }
    virtual void addCase(bool (*accepts)(const void* value)) = 0;
    virtual void addCase(bool (*accepts)(const void* value, void* context), void* context) = 0;

    // These add to the newest page.
    virtual ObjectGrid* addGrid(const string& title, unsigned columns) = 0;
    virtual void addView(IView* view, const string& unit) = 0;
    virtual void addConditionalView(IView* view, ViewCondition* condition, const string& unit) = 0;
    virtual void addSeparator() = 0;
    virtual IObject* setObject(IObject* object) = 0; // as IObjectPane::setObject

    virtual void select() = 0; // chooses the page again from the current value
};

// Rows under a header that opens and closes them; without a title they are always open. When a section is
// stored that the user has closed, or that is closed in a new object, it unsets its optional values and the
// values of its triggers.
class CollapsibleSection : public IView {
public:
    virtual void addView(IView* view, const string& unit) = 0;
    virtual void addOptionalView(bool* provided, IView* inner, const string& unit) = 0;
    virtual void addConditionalView(IView* view, ViewCondition* condition, const string& unit) = 0;
    virtual void addOptionalConditionalView(bool* provided, IView* inner, ViewCondition* condition,
                                            const string& unit) = 0;
    virtual void addTrigger(IConvertor* convertor, void* value) = 0; // a set value opens the section
    virtual void addSeparator() = 0;
    virtual void setEnabled(bool enabled) = 0; // whether the user may open and close it
};
