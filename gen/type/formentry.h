#pragma once

#include <functional>
#include <vector>

#include "gen/type/views.h"
#include "ui/view/fieldview.h"

class IMessageEvent;
class IObject;

// Enters values into the form of a settings item, as if the user had typed them there. The record is left
// alone until the form is saved, so what holds for the user's edits holds for these values too.
class FormEntry : public FieldView {
public:
    struct Value {
        Slot* slot;
        std::function<bool(IObject*)> write; // into a record as the form shows it; false: it doesn't fit
    };

    FormEntry(IObjectPane* pane, IObject* record, const Views& views); // of a form that can be edited
    ~FormEntry() override;
    static FormEntry* findFor(IObject* record); // in its open form, or null

    // Waits until the record has the router's values, and OK and Apply wait as well, even if the form is
    // closed meanwhile. If the router refuses to tell them, the user is told so, and nothing is entered.
    void enter(const std::vector<Value>& values);

    IWindow* createWidgets(IWindow*) override { return nullptr; }
    void load() override; // forgets what is not stored yet
    bool isModified() override { return isTouched(); }
    bool isValid() override { return !answer || isOverdue; }
    bool isValidating(EventListener* done) override;
    void cancelValidation() override;

private:
    struct Unseen { // it has no editor, and is stored with the next save
        Slot* slot;
        Reference<IObject> values;
    };

    void write(bool tentative) override;
    void proceed();
    void onAnswer(IMessageEvent* event);
    void onOverdue(IEvent*);
    void dropOldSave();
    void enterAwaited();
    IView* findEditor(const Slot* slot) const;
    void storeUnseen();

    const Reference<IObjectPane> pane; // releases its views when its window is destroyed
    IObject* const record;             // the form keeps it
    const Views views;
    std::vector<Value> awaited;
    vector<Unseen> unseen;
    Reference<EventListener> answer; // given to the record's owner; null: the record is up to date
    Reference<EventListener> saving; // a save that waits for the same
    EditNumber savedEdit = noEdit;   // counted when that save began
    bool isOverdue = false;
};

// The record's values, without its id and its owner. Edits that are given go into the copy only, and stay
// pending in their views.
Reference<IObject> copyOf(IObject* record, const vector<IView*>& edits = {});
