#include "api/object/savechange.h"
#include "platform/codepage.h"
#include "ui/view/finalchoice.h"
#include "ui/view/textview.h"
#include "ui/view/views.h"
#include "values/convertors/text.h"
#include "wtk/edit/icombobox.h"
#include "wtk/edit/textedit.h"
#include "wtk/panes/surroundedpane.h"
#include "wtk/widget/label.h"

namespace {

IConvertor* anyText() { return textConvertor(0, 0xFFFFFFFF); }

// Stores exactly the text that was entered, including blanks at its ends, or refuses it.
class VerbatimView : public TextView {
public:
    VerbatimView(const string& name, void* value, IConvertor* convertor, bool* edited)
        : TextView(name, value, convertor, 0, 1), edited(edited) {}

    void reportError(string& title, string& text) override {
        if (!lacksLetters()) return TextView::reportError(title, text);
        reportExpected("text with Western European characters only", title, text);
    }
    // Who has brought the field into the form answers for its text, also if the router keeps one that it
    // hasn't told.
    void setRevealed(bool isRevealed) override { demands += isRevealed ? 1 : -1; }
    void load() override {
        TextView::load();
        if (demands > 0 && !isAccepted()) setState(LoadedInvalid);
    }

protected:
    ITextEdit* createEdit(bool) override {
        auto* const made = new TextEdit;
        made->markMissingLetters();
        return made;
    }

private:
    bool isAccepted() override { return !lacksLetters() && convertor->isValid(widget->getText()); }
    void writeValue() override {
        convertor->parse(value, widget->getText());
        if (edited) *edited = true;
    }

    // Whether the user has entered a letter that the code page lacks. An unchanged text never counts: the
    // router's text may hold any byte, even the mark for a missing letter.
    bool lacksLetters() {
        const string entered = widget->getText();
        return std::ranges::count(entered, missingLetter) && entered != convertor->toString(value);
    }

    bool* const edited; // in the record, or null
    int demands = 0;    // the nested calls of setRevealed
};

class PasswordView : public VerbatimView {
public:
    PasswordView(const string& name, void* value, bool* edited)
        : VerbatimView(name, value, anyText(), edited) {}

private:
    Secrecy getSecrecy() override { return Secrecy::Full; }
};

// A save that follows the add would be accepted, and would leave the password as it was.
class FirstPasswordView : public PasswordView {
public:
    FirstPasswordView(const string& name, void* value, bool* edited, IObject* object)
        : PasswordView(name, value, edited), object(object) {}

    bool isValid() override { return !comesTooLate() && PasswordView::isValid(); }
    void reportError(string& title, string& text) override {
        PasswordView::reportError(title, text);
        if (comesTooLate()) text = name + " has been sent already. Change it when the router has answered!";
    }

private:
    bool comesTooLate() { return isBeingSaved(object) && widget->getText() != convertor->toString(value); }

    IObject* const object; // the record, which outlives the view
};

class SecretView : public VerbatimView {
public:
    SecretView(const string& name, void* value, IConvertor* convertor, bool readOnly, bool* edited)
        : VerbatimView(name, value, convertor, edited), readOnly(readOnly) {}

    IWindow* createWidgets(IWindow* label) override {
        TextView::createWidgets(label);
        edit->setEditable(!readOnly);
        return widget;
    }
    void load() override {
        VerbatimView::load();
        if (readOnly) setState(Clean);
    }
    void loadAsEdit() override {
        if (!readOnly) TextView::loadAsEdit();
    }

private:
    Secrecy getSecrecy() override { return std::max(Secrecy::Hideable, TextView::getSecrecy()); }
    void write(bool tentative) override {
        if (!readOnly) TextView::write(tentative);
    }
    void onTextChanged(IEvent* event) override {
        if (!readOnly) TextView::onTextChanged(event);
    }

    const bool readOnly;
};

class NotifyingTextView : public TextView, public IFinalChoice {
public:
    using TextView::TextView;

    void takeOnlyFinalChoices() override {
        isFinal = true;
        edit->addFocusLostListener(on(&NotifyingTextView::onFocusLost));
    }

    void load() override {
        TextView::load();
        tellValueListeners();
    }
    void* getValue() override {
        current = widget ? widget->getText() : string();
        return &current;
    }
    void* getRecordValue() override {
        current = convertor->toString(value);
        return &current;
    }

private:
    void valueChanged() override {
        if (!isFinal || !widget->hasFocus()) tellValueListeners();
    }
    // The user has not left by himself when a message box appears or the form closes.
    void onFocusLost(IEvent*) {
        if (isTouched() && widget->isShown() && !isBoxWaiting()) tellValueListeners();
    }

    string current;
    bool isFinal = false;
};

// A multi-line editor that stands under its label and spans the whole form.
class ScriptView : public TextView {
public:
    ScriptView(const string& name, void* value) : TextView(name, value, anyText(), 20, 10) {}

    IWindow* getLabel() override {
        IWindow* const title = createLabel(name + ":");
        pane = createSurroundedPane(6, 0);
        pane->setTop(title);
        pane->setCenter(TextView::createWidgets(title));
        return pane;
    }
    IWindow* createWidgets(IWindow* label) override {
        return pane ? nullptr : TextView::createWidgets(label); // no pane: an outer view supplies the label
    }

private:
    void visibleChanged(bool visible) override {
        TextView::visibleChanged(visible);
        if (pane) pane->setVisible(visible);
    }

    Reference<SurroundedPane> pane;
};

} // namespace

IView* passwordView(const string& name, void* value) { return passwordView(name, value, nullptr); }

IView* passwordView(const string& name, void* value, bool* edited) {
    return new PasswordView(name, value, edited);
}

IView* firstPasswordView(const string& name, void* value, bool* edited, IObject* object) {
    return new FirstPasswordView(name, value, edited, object);
}

IView* secretView(const string& name, void* value, IConvertor* convertor, bool readOnly) {
    return secretView(name, value, convertor, readOnly, nullptr);
}

IView* secretView(const string& name, void* value, IConvertor* convertor, bool readOnly, bool* edited) {
    return new SecretView(name, value, convertor, readOnly, edited);
}

IView* notifyingTextView(const string& name, void* value, IConvertor* convertor, unsigned width) {
    return new NotifyingTextView(name, value, convertor, width, 1);
}

IView* scriptView(const string& name, void* value) { return new ScriptView(name, value); }
