#pragma once

#include "ui/view/iview.h"

class IObject;
class IObjectOwner;

// The views of one object in a form. It follows the object's owner: a change reloads every view that the user
// has not touched. Suspended views (IView::suspend) are only loaded and updated.
class IViewGroup : public virtual IBase {
public:
    virtual void add(const char* name, IView* view) = 0; // the name may be null, and is not copied
    virtual IView* getView(const char* name) = 0;        // the first of that name, or null
    virtual IObject* getObject() = 0;

    // False when an active view is invalid: the first of them gives the texts. Those that wait for a look-up
    // count as invalid until it ends; isValidating then answers true, and `done` hears when the last has.
    virtual bool validate(string& title, string& text) = 0;
    virtual bool isValidating(EventListener* done) = 0;
    virtual void cancelValidation() = 0;

    virtual bool isModified() = 0;
    virtual void load() = 0;
    virtual void store() = 0;
    virtual void storeTentatively() = 0;
    virtual void update() = 0;

    virtual void setNew(bool isNew) = 0; // IView::setNew for all views, also for those added later

    // As those of IView, for all views.
    virtual EditNumber getLastEdit() = 0;
    virtual void loadOverEdits(EditNumber last) = 0;
};

IViewGroup* groupView(IObject* object, IObjectOwner* ownerOrNull);
