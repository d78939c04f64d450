#pragma once

#include "ui/view/iview.h"

class IObject;
class IObjectOwner;

// The views of one object in a form. The group listens to the object's owner: a change of the object reloads
// every view that the user has not touched. Suspended views (IView::suspend) are only loaded and updated.
class IViewGroup : public virtual IBase {
public:
    virtual void add(const char* name, IView* view) = 0; // the name may be null, and is not copied
    virtual IView* getView(const char* name) = 0;        // the first of that name, or null
    virtual IObject* getObject() = 0;

    // False when an active view is invalid; the first such view fills in the error's title and text. A view
    // that waits for a look-up counts as invalid. In that case isValidating answers true, and `done` is told
    // when the last look-up has ended.
    virtual bool validate(string& title, string& text) = 0;
    virtual bool isValidating(EventListener* done) = 0;
    virtual void cancelValidation() = 0;

    virtual bool isModified() = 0;
    virtual void load() = 0;
    virtual void store() = 0;
    virtual void storeTentatively() = 0;
    virtual void update() = 0;

    virtual void setNew(bool isNew) = 0; // IView::setNew for all views, also for those added later

    // As the operations of IView with these names, applied to all views.
    virtual EditNumber getLastEdit() = 0;
    virtual void loadOverEdits(EditNumber last) = 0;
};

IViewGroup* groupView(IObject* object, IObjectOwner* ownerOrNull);
