#pragma once

#include "base/ibase.h"
#include "base/string.h"
#include "base/vector.h"
#include "ui/view/editnumber.h"

class EventListener;
class IWindow;

// Binds one field of a record to the widgets that show it. Its owner calls getLabel, then createWidgets with
// that label, each once and before anything but setNew; then load. To apply a form it asks every active view
// isValid, and stores all of them when all are.
//
// Every view keeps two promises. The record changes only in store, and a field that the user has not touched
// stays exactly as it came. And where a value did not come from the router (setNew), what is shown is stored.
class IView : public virtual IBase {
public:
    // Views of a value that may be missing answer this cast with a bool*: whether the record has one.
    static constexpr unsigned providedCastId = 211;

    virtual IWindow* getLabel() = 0;                    // null: the widget carries the name itself
    virtual IWindow* createWidgets(IWindow* label) = 0; // null: the label holds everything

    virtual void load() = 0;
    virtual void store() = 0;
    // For a save that the router may refuse: the edit stays, and the next store writes it again.
    virtual void storeTentatively() { store(); }
    virtual void update() { // the record has changed; what the user has entered stays
        if (!isModified()) load();
    }
    virtual bool isModified() = 0;

    // Both pairs nest.
    virtual void enable() = 0;
    virtual void disable() = 0;
    virtual bool isActive() = 0; // whether it takes part in validating and storing
    virtual void show() {}
    virtual void hide() {}

    virtual bool isValid() = 0;
    virtual void reportError(string& title, string& text) = 0;  // takes the focus; the caller shows the texts
    virtual bool isValidating(EventListener*) { return false; } // true: the listener hears when that ends
    virtual void cancelValidation() {}

    // What the widgets show, in the view's own form; null when it offers none. The listeners hear of each
    // load and of each change by the user.
    virtual void* getValue() { return nullptr; }
    virtual void addValueListener(EventListener*) {}
    virtual void removeValueListener(EventListener*) {}

    // True for the values of an object that the router doesn't have yet, and for the arguments of a query,
    // action or command: from the next load on, a choice that its list lacks shows the first entry, and store
    // writes whatever is shown. Views that hold views or groups pass it on.
    virtual void setNew(bool) {}

    // The newest edit that the view holds, also in a part and also while it is switched off; or noEdit.
    virtual EditNumber getLastEdit();
    // Loads all but what the user has edited after that edit.
    virtual void loadOverEdits(EditNumber last);

    virtual void* getRecordValue() { return getValue(); } // what getValue would be without the user's edits
    virtual void collectParts(vector<IView*>&) {} // adds the views that it enables and shows with itself

    // For the views of a hidden section. The group of a suspended view neither validates nor stores it, and
    // doesn't count it as modified: its value goes back as it came, also where hiding alone would clear it.
    // The calls nest, and hide nothing.
    void suspend() { ++suspensions; }
    void resume() { --suspensions; }
    bool isSuspended() const { return suspensions > 0; }

private:
    int suspensions = 0;
    EditNumber noticedEdit = noEdit; // of a view that doesn't number its edits itself
};

// The colour of a field's label. Each view that shares the label has a row in it: one wrong row makes it red,
// else one changed row blue, and it is grey when the views of all rows are disabled.
class IViewLabel : public virtual IBase {
public:
    static constexpr unsigned castId = 208;

    enum State : int {
        Clean,
        Changed,
        ChangedInvalid,
        LoadedInvalid, // the record's value doesn't read back
    };

    virtual void enable() = 0;
    virtual void disable() = 0;
    virtual bool isEnabled() = 0;

    virtual int addRow() = 0; // clean and enabled
    virtual void setState(int row, State state) = 0;
    virtual bool isModified(int row) = 0; // never while the label is disabled
    virtual bool isInvalid(int row) = 0;
};

IWindow* createViewLabel(const string& text);
// That of the window, or a new one that colours a plain label, check box or frame; null for other windows.
IViewLabel* getViewLabel(IWindow* label);
