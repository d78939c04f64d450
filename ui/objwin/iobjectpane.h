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

// The field editors of one object, and of further objects attached to it. Declarations fill the pane from top
// to bottom: rows are only ever appended. A window then loads, checks and stores all views through the pane.
//
// A view that has widgets becomes a row of label, widgets and unit; a view that has only a label takes the
// whole width. The pane keeps what it is given and what it makes until its window (cast to IWindow) is
// destroyed.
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
    virtual IView* findView(const char* name) = 0;         // or null; doesn't search decks and grids
    virtual ViewCondition* createCondition(bool hide) = 0; // true: hides its views; false: disables them

    // These two choose the object whose fields the next views show. Both answer the previous object, which
    // the caller sets again when it is done.
    virtual IObject* setObject(IObject* object) = 0;
    // The pane polls `object` from the path, by the id of the pane's own object if that is in a map. `object`
    // must have no other owner.
    virtual IObject* attachObject(IObject* object, const unsigned* path, unsigned command) = 0;

    virtual bool isModified() = 0;
    virtual void reload() = 0;               // all views
    virtual void update() = 0;               // reloads the views that the user has not changed
    virtual bool apply(bool showErrors) = 0; // stores all views, or none if any is invalid
    // After a failed apply: whether a view is still checking its text. The listener hears when all are done.
    virtual bool waitForValidation(EventListener* listener) = 0;
    virtual void cancelValidation() = 0;

    // newGridCell is only for a grid layout, the others only for the tabbed layout. Tabs are sorted by
    // ascending `order`.
    virtual void addTab(const string& title, IBase* page) = 0;
    virtual void newTab(const string& title, unsigned order) = 0;
    virtual void useTab(const string& title) = 0; // goes on with a page that `newTab` has made
    virtual void selectTab(int index) = 0;
    virtual void newGridCell() = 0;

    // A deck chooses its page by what the user picks in a view, or by a 4-byte field as the router reports
    // it. The tab made by addDeckTab is shown only while one of the deck's cases applies.
    virtual DeckView* addDeck(IView* selector) = 0;
    virtual DeckView* addDeck(IObject* object, const member& field) = 0;
    virtual DeckView* addDeckTab(const string& title, IView* selector) = 0;
    virtual DeckView* addDeckTab(const string& title, IObject* object, const member& field) = 0;
    virtual ObjectGrid* addGrid(const string& title, unsigned columns) = 0;
    // `expanded`: the field of the object that says whether the section is open, or null.
    virtual CollapsibleSection* addSection(const string& title, bool* expanded) = 0;
    virtual void setDeck(DeckView* deck) = 0; // until set to null, added views go to its newest case
};

// The pane holds itself until its window is destroyed. It also answers the cast to IPersistent.
IObjectPane* createObjectPane(IObject* object, int layout);
