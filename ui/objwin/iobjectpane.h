#pragma once

#include "base/ibase.h"
#include "base/string.h"
#include "ui/objwin/fieldviews.h"

class EventListener;
class IObject;
class IPersistent;
class IWindow;
struct Insets;
struct member;

// The field editors of one object, and of the objects that hang on it. Declarations fill it from top to
// bottom: rows are only ever appended. A window then loads, checks and stores all views through it.
//
// A view that has widgets becomes a row of label, widgets and unit; one that has only a label takes the whole
// width. The pane keeps what it is given and what it makes until its window (cast to IWindow) is destroyed.
class IObjectPane : public virtual IBase {
public:
    static constexpr unsigned castId = 1007;

    // Any number above `tabbedLayout` is a grid of that many columns.
    static constexpr int plainLayout = 0, tabbedLayout = 1;

    // Rows of the current page or cell. A name may be null, and must outlive the pane.
    virtual void setMargins(const Insets& margins) = 0;
    virtual void addView(const char* name, IView* view, const string& unit) = 0;
    virtual void addConditionalView(IView* view, ViewCondition* condition, const string& unit) = 0;
    virtual void registerView(const char* name, IView* view) = 0; // loaded, checked and stored, without a row
    virtual void addSeparator() = 0;
    virtual void addWide(IWindow* widget) = 0;
    virtual void addPersistent(IPersistent* part) = 0;     // saved and restored with the window
    virtual IView* findView(const char* name) = 0;         // or null; not those inside decks and grids
    virtual ViewCondition* createCondition(bool hide) = 0; // it hides its views, or else disables them

    // Whose fields the next views show. Both answer the object before, which the caller puts back.
    virtual IObject* setObject(IObject* object) = 0;
    // The pane polls this one from the path, for the row that it shows. It must have no other owner.
    virtual IObject* attachObject(IObject* object, const unsigned* path, unsigned command) = 0;

    virtual bool isModified() = 0;
    virtual void reload() = 0;               // all views
    virtual void update() = 0;               // those that the user has not changed
    virtual bool apply(bool showErrors) = 0; // stores all views, or none when one is wrong
    // After a failed apply: whether a view is still checking its text. The listener hears when all are done.
    virtual bool waitForValidation(EventListener* listener) = 0;
    virtual void cancelValidation() = 0;

    // Only in the tabbed layout, but `newGridCell`, which is for grids. Pages stand in ascending order.
    virtual void addTab(const string& title, IBase* page) = 0;
    virtual void newTab(const string& title, unsigned order) = 0;
    virtual void useTab(const string& title) = 0; // goes on with a page that `newTab` has made
    virtual void selectTab(int index) = 0;
    virtual void newGridCell() = 0;

    // A deck follows what the user picks in a view, or a field of 4 bytes as the router tells it. A deck on a
    // tab of its own has that tab only while one of its cases applies.
    virtual DeckView* addDeck(IView* selector) = 0;
    virtual DeckView* addDeck(IObject* object, const member& field) = 0;
    virtual DeckView* addDeckTab(const string& title, IView* selector) = 0;
    virtual DeckView* addDeckTab(const string& title, IObject* object, const member& field) = 0;
    virtual ObjectGrid* addGrid(const string& title, unsigned columns) = 0;
    // `expanded`: the field of the object that says whether the section is open, or null.
    virtual CollapsibleSection* addSection(const string& title, bool* expanded) = 0;
    virtual void setDeck(DeckView* deck) = 0; // until null: what is added goes to the deck's newest case
};

// The pane holds itself until its window is destroyed. It also answers the cast to IPersistent.
IObjectPane* createObjectPane(IObject* object, int layout);
