#pragma once

#include <functional>
#include <vector>

#include "gen/type/views.h"
#include "ui/view/fieldview.h"

class IObject;

// Enters values into the form of a settings item, as if the user had typed them there. The record is left
// alone until the form is saved, so what holds for the user's edits holds for these values too.
class FormEntry : public FieldView {
public:
    struct Value {
        Slot* slot;
        std::function<bool(IObject*)> write; // into a record as the form shows it; false: it doesn't fit
    };

    FormEntry(IObject* record, const Views& views); // of a form that can be edited
    ~FormEntry() override;
    static FormEntry* findFor(IObject* record); // in its open form, or null

    void enter(const std::vector<Value>& values); // the router must have told the record's own values

    IWindow* createWidgets(IWindow*) override { return nullptr; }
    void load() override; // forgets what is not stored yet
    bool isModified() override { return isTouched(); }

private:
    struct Unseen { // it has no editor, and is stored with the next save
        Slot* slot;
        Reference<IObject> values;
    };

    void write(bool tentative) override;
    IView* findEditor(const Slot* slot) const;
    void storeUnseen();

    IObject* const record; // the form keeps it
    const Views views;
    vector<Unseen> unseen;
};

// The record's values, without its id and its owner. Edits that are given go into the copy only, and stay
// pending in their views.
Reference<IObject> copyOf(IObject* record, const vector<IView*>& edits = {});
