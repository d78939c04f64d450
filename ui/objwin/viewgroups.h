#pragma once

#include "base/reference.h"
#include "base/vector.h"
#include "ui/view/iviewgroup.h"

// Several groups of views that are checked and stored together: the groups of a pane, of a grid's columns, or
// of one case of a deck.
class ViewGroups {
public:
    IViewGroup* add(IObject* object, IObjectOwner* ownerOrNull);
    void clear();

    IViewGroup* find(IObject* object) const; // this and findView answer the first match, or null
    IView* findView(const char* name) const;

    // The first group that fails gives the error's title and text, and keeps the focus. The look-ups of all
    // groups start at once, and `done` is told when the last look-up has ended.
    bool validate(string& title, string& text) const;
    bool isValidating(EventListener* done) const;
    bool isModified() const;

    EditNumber getLastEdit() const { return getLastEditOf(groups); }
    void loadOverEdits(EditNumber last) const;
    void each(void (IViewGroup::*operation)()) const;
    void setNew(bool areNew); // also for groups added later

private:
    using Groups = vector<Reference<IViewGroup>>;

    Groups groups;
    bool isNew = false;
};
