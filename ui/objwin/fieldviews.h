#pragma once

#include <type_traits>

#include "base/vector.h"
#include "ui/view/iview.h"

class IConvertor;
class IObject;
class Predicate;

// What an object pane makes to arrange other views. The pane keeps them all: a declaration fills one right
// after it was made, and then forgets it.

// Enables and disables, or shows and hides, some views according to what the user has entered in others. It
// holds while all its triggers do, or all those of one of its alternatives.
class ViewCondition : public virtual IBase {
public:
    // Holds while the view is active and has no value or one that passes. The predicate outlives the pane.
    virtual void addTrigger(IView* view, Predicate* predicate) = 0;
    virtual ViewCondition* orElse() = 0; // the next alternative, made at the first call
    virtual void addView(IView* view) = 0;
    virtual void keepValues() = 0; // before the first view: those that it switches off are suspended too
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

// Shows the page of the first case that accepts a value. Only that page is checked and stored.
class DeckView : public IView {
public:
    // Each begins a page.
    virtual void addCase(const vector<unsigned>& values) = 0;
    template<class... Values>
    requires((std::is_integral_v<Values> || std::is_enum_v<Values>)&&...) void addCase(Values... values) {
        addCase(vector<unsigned>{unsigned(values)...});
    }
    virtual void addCase(bool (*accepts)(const void* value)) = 0;
    virtual void addCase(bool (*accepts)(const void* value, void* context), void* context) = 0;

    // On the newest page.
    virtual ObjectGrid* addGrid(const string& title, unsigned columns) = 0;
    virtual void addView(IView* view, const string& unit) = 0;
    virtual void addConditionalView(IView* view, ViewCondition* condition, const string& unit) = 0;
    virtual void addSeparator() = 0;
    virtual IObject* setObject(IObject* object) = 0; // as that of the pane

    virtual void select() = 0; // looks at the value again
};

// Rows under a header that opens and closes them; without a title they are always open. A section that the
// user has closed, or that is closed in a new object, leaves its options and triggers unset when it is
// stored.
class CollapsibleSection : public IView {
public:
    virtual void addView(IView* view, const string& unit) = 0;
    virtual void addOptionalView(bool* provided, IView* inner, const string& unit) = 0;
    virtual void addConditionalView(IView* view, ViewCondition* condition, const string& unit) = 0;
    virtual void addOptionalConditionalView(bool* provided, IView* inner, ViewCondition* condition,
                                            const string& unit) = 0;
    virtual void addTrigger(IConvertor* convertor, void* value) = 0; // opens the section when it is set
    virtual void addSeparator() = 0;
    virtual void setEnabled(bool enabled) = 0; // whether the user may open and close it
};
