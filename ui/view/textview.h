#pragma once

#include "base/iconvertor.h"
#include "ui/view/fieldview.h"
#include "wtk/edit/itextedit.h"

// A value in its text form. The convertor judges and reads what people type without the blanks at its ends. A
// text doesn't hold everything of every value, so only one that the user has changed is read back.
class TextView : public FieldView {
public:
    TextView(const string& name, void* value, IConvertor* convertor, unsigned width, unsigned height);

    IWindow* createWidgets(IWindow* label) override;
    void load() override;
    void reportError(string& title, string& text) override;

protected:
    void write(bool tentative) override;
    virtual void valueChanged() {} // by the user, or by what the convertor makes of the text
    virtual ITextEdit* createEdit(bool multiLine) { return createTextEdit(multiLine, false); }
    virtual void writeValue();
    virtual void onTextChanged(IEvent*);

    virtual bool isAccepted() { return convertor->isValid(widget->getTrimmedText()); }
    void judge(bool touched);

    void* const value;
    const Reference<IConvertor> convertor;
    const unsigned width, height;
    Reference<ITextEdit> edit;

private:
    void onConvertorEvent(IEvent* event);
};

// What the convertor says about the text of a widget, which holds the result.
ITooltipSource* createTextTooltip(IConvertor* convertor, IWindow* widget);
