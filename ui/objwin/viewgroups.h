#pragma once

#include "base/reference.h"
#include "base/vector.h"
#include "ui/view/iviewgroup.h"

// Several groups of views that are checked and stored as one: those of a pane, of a grid's columns, of one
// case of a deck.
class ViewGroups {
public:
    IViewGroup* add(IObject* object, IObjectOwner* ownerOrNull);
    void clear();

    IViewGroup* find(IObject* object) const; // both: the first, or null
    IView* findView(const char* name) const;

    // The first group that fails gives the texts and keeps the focus. The look-ups of all start at once, and
    // `done` hears when the last has ended.
    bool validate(string& title, string& text) const;
    bool isValidating(EventListener* done) const;
    bool isModified() const;

    EditNumber getLastEdit() const { return getLastEditOf(groups); }
    void loadOverEdits(EditNumber last) const;
    void each(void (IViewGroup::*operation)()) const;
    void setNew(bool areNew); // also for those added later

private:
    using Groups = vector<Reference<IViewGroup>>;

    Groups groups;
    bool isNew = false;
};
