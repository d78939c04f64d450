#pragma once

#include "base/iconvertor.h"
#include "ui/view/fieldview.h"
#include "wtk/edit/itextedit.h"

// Edits a value as text. Blanks at the ends are trimmed before the convertor checks and parses the text. The
// text of some values loses detail, so a text is parsed back into the record only if the user has changed it,
// or the object is new.
class TextView : public FieldView {
public:
    TextView(const string& name, void* value, IConvertor* convertor, unsigned width, unsigned height);
    ~TextView() override { stopMasking(nullptr); }

    IWindow* createWidgets(IWindow* label) override;
    void load() override;
    void reportError(string& title, string& text) override;
    void takeEdit(IView* twin) override;

protected:
    void write(bool tentative) override;
    virtual void valueChanged() {} // the user has typed, or the convertor's names have changed
    virtual ITextEdit* createEdit(bool multiLine) { return createTextEdit(multiLine, false); }
    virtual void writeValue();
    virtual void onTextChanged(IEvent*);

    virtual Secrecy getSecrecy() { return convertor->getSecrecy(); }
    void maskSecret(); // call when `edit` has been made

    virtual bool isAccepted() { return convertor->isValid(widget->getTrimmedText()); }
    void judge(bool touched);

    void* const value;
    const Reference<IConvertor> convertor;
    const unsigned width, height;
    Reference<ITextEdit> edit;

private:
    void showMask(IEvent*);
    void stopMasking(IEvent*);
    void onConvertorEvent(IEvent* event);

    Reference<EventListener> maskListener;
    Reference<IEventSource> passwordsNotifier; // set while a secret's edit box exists
};

// A tooltip with what the convertor says about the widget's text. The widget must hold the result.
ITooltipSource* createTextTooltip(IConvertor* convertor, IWindow* widget);
