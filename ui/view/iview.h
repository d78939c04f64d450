#pragma once

#include "base/ibase.h"
#include "base/string.h"
#include "base/vector.h"
#include "ui/view/editnumber.h"

class EventListener;
class IWindow;

// Binds one field of a record to the widgets that show it. Its owner first calls getLabel, then createWidgets
// with that label, each once; only setNew may come earlier. Then it calls load. To apply a form, the owner
// asks every active view isValid, and stores the views only if all are valid.
//
// Every view keeps two promises. First, the record changes only in store, and a field that the user has not
// touched stays exactly as it came. Second, if the value did not come from the router (see setNew), store
// writes what the view shows, touched or not.
class IView : public virtual IBase {
public:
    // A view of a value that may be unset answers this cast with a bool*: whether the record has a value.
    static constexpr unsigned providedCastId = 211;

    virtual IWindow* getLabel() = 0;                    // null: the widget carries the name itself
    virtual IWindow* createWidgets(IWindow* label) = 0; // null: the label holds everything

    virtual void load() = 0;
    virtual void store() = 0;
    // Stores for a save that the router may refuse: the view stays modified, so the next store writes the
    // edit again.
    virtual void storeTentatively() { store(); }
    virtual void update() { // the record has changed; what the user has entered stays
        if (!isModified()) load();
    }
    virtual bool isModified() = 0;

    // Calls of enable and disable are counted and so may nest; the same goes for show and hide.
    virtual void enable() = 0;
    virtual void disable() = 0;
    virtual bool isActive() = 0; // whether it takes part in validating and storing
    virtual void show() {}
    virtual void hide() {}

    virtual bool isValid() = 0;
    virtual void reportError(string& title, string& text) = 0; // takes the focus; the caller shows the texts
    // True while the view is still checking its text, as with a look-up; the listener hears when that ends.
    virtual bool isValidating(EventListener*) { return false; }
    virtual void cancelValidation() {}

    // The value that the widgets show, in a type that depends on the kind of view (see views.h); null if the
    // view offers none. The value listeners hear of each load and of each change by the user.
    virtual void* getValue() { return nullptr; }
    virtual void addValueListener(EventListener*) {}
    virtual void removeValueListener(EventListener*) {}

    // Set for the values of an object that the router doesn't have yet, and for the arguments of a query,
    // action or command; but not for a copy, whose values the router has told. From the next load on, a
    // choice that its list lacks shows the first entry, and store writes whatever is shown. A view that holds
    // other views or groups passes the call on to them.
    virtual void setNew(bool) {}

    // The number of the newest unsaved edit in the view or its parts, even while it is switched off; or
    // noEdit.
    virtual EditNumber getLastEdit();
    // Loads from the record, but keeps what the user has edited after the edit `last`.
    virtual void loadOverEdits(EditNumber last);

    virtual void* getRecordValue() { return getValue(); } // what getValue would be without the user's edits
    virtual void collectParts(vector<IView*>&) {}         // appends the inner views, which follow its state

    // Loads from the record, as if the user had just entered what stands there. Does nothing if the view
    // takes no input.
    virtual void loadAsEdit() {}

    // Set while the field is in the form only because of an edit of the user: what the record holds there was
    // never shown. The view then stores what it shows, as in a new object. The view of a secret doesn't, as
    // the router may keep a secret that it hasn't told, but the text there must be valid. The calls nest; a
    // view that holds others leaves them to the caller (collectParts).
    virtual void setRevealed(bool) {}
    // Shows, as an edit of its own, what the user has entered in a view of the same kind.
    virtual void takeEdit(IView*) {}

    // For the views of a hidden section. A group neither validates nor stores a suspended view, and doesn't
    // count it as modified. So the view's value is sent back unchanged, even for a kind of view that clears
    // its value when stored while hidden. The calls nest, and don't hide the view.
    void suspend() { ++suspensions; }
    void resume() { --suspensions; }
    bool isSuspended() const { return suspensions > 0; }

    // Twins are views that show the same value in the same form window, as a field and its alias do. A view
    // of a new object, or one that is revealed, stores what it shows, so an untouched twin would overwrite
    // the user's edit. A group therefore updates a view's twins right after it has stored an edit of that
    // view.
    void addTwin(IView* twin);
    void updateTwins();
    void followTwins(); // when the view comes into the form: shows what the user has last entered in a twin
    ~IView() override;

private:
    vector<IView*> twins; // a twin removes itself from here when it dies
    int suspensions = 0;
    EditNumber noticedEdit = noEdit; // used only by the default getLastEdit
};

// The colour of a field's label. Each view that shares the label has a row in it, which holds that view's
// state. The label is red if any row is wrong, else blue if any is changed, and grey when the views of all
// rows are disabled.
class IViewLabel : public virtual IBase {
public:
    static constexpr unsigned castId = 208;

    enum State : int {
        Clean,
        Changed,
        ChangedInvalid,
        LoadedInvalid, // the view refuses the text of the record's own value
    };

    virtual void enable() = 0;
    virtual void disable() = 0;
    virtual bool isEnabled() = 0;

    virtual int addRow() = 0; // answers the new row, which is clean and enabled
    virtual void setState(int row, State state) = 0;
    virtual bool isModified(int row) = 0; // never while the label is disabled
    virtual bool isInvalid(int row) = 0;
};

IWindow* createViewLabel(const string& text);
// The window's own IViewLabel, or else a new adapter that colours a plain label, check box or frame; null for
// other windows.
IViewLabel* getViewLabel(IWindow* label);
