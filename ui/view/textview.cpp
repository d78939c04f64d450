#include "ui/view/textview.h"

#include "base/client.h"
#include "ui/view/views.h"

namespace {

class TextTooltip : public ITooltipSource {
public:
    TextTooltip(IConvertor* convertor, IWindow* widget) : convertor(convertor), widget(widget) {}

    string getTooltip() override { return convertor->getTooltip(widget->getText()); }

private:
    const Reference<IConvertor> convertor;
    IWindow* const widget; // holds this tooltip source, and so outlives it
};

} // namespace

ITooltipSource* createTextTooltip(IConvertor* convertor, IWindow* widget) {
    return new TextTooltip(convertor, widget);
}

IView* textView(const string& name, void* value, IConvertor* convertor, unsigned width, unsigned height) {
    return new TextView(name, value, convertor, width, height);
}

TextView::TextView(const string& name, void* value, IConvertor* convertor, unsigned width, unsigned height)
    : FieldView(name), value(value), convertor(convertor), width(width), height(height) {
    follow(convertor->getEventSource(), on(&TextView::onConvertorEvent));
}

IWindow* TextView::createWidgets(IWindow* label) {
    joinLabel(label);
    edit = createEdit(height > 1);
    widget = edit.get();
    edit->setTooltipSource(Reference(createTextTooltip(convertor, edit)));
    if (width) edit->setColumns(int(width));
    edit->setRows(int(height));
    edit->addChangeListener(on(&TextView::onTextChanged));
    maskSecret();
    return widget;
}

void TextView::maskSecret() {
    if (getSecrecy() == Secrecy::None) return;
    maskListener = on(&TextView::showMask);
    passwordsNotifier = getHidePasswordsNotifier();
    if (passwordsNotifier) passwordsNotifier->addListener(maskListener);
    edit->addDestroyListener(on(&TextView::stopMasking));
    showMask(nullptr);
}

void TextView::showMask(IEvent*) {
    edit->setPasswordChar(getSecrecy() == Secrecy::Full || isHidingPasswords() ? '*' : 0);
}

void TextView::stopMasking(IEvent*) {
    if (passwordsNotifier) passwordsNotifier->removeListener(maskListener);
    passwordsNotifier = nullptr;
}

void TextView::load() {
    const string text = convertor->toString(value);
    if (text != widget->getText()) {
        const Muted muted(this);
        widget->setText(text);
    }
    judge(false);
}

void TextView::takeEdit(IView* twin) {
    auto* const edited = dynamic_cast<TextView*>(twin);
    if (!edited) return;
    {
        const Muted muted(this);
        widget->setText(edited->widget->getText());
    }
    setEdited(isAccepted() ? Changed : ChangedInvalid);
    valueChanged();
}

void TextView::write(bool tentative) {
    if (!isActive()) return load();
    if (!mustStore() || !isValid()) return;
    writeValue();
    if (!tentative) setState(Clean);
}

void TextView::writeValue() {
    const string shown = widget->getText();
    if (shown != convertor->toString(value)) {
        convertor->parse(value, widget->getTrimmedText());
    } else if (isNew() || !convertor->hasTypedForm(value)) {
        // In a new object even an unchanged text is parsed: a value that nobody has set may be shown as the
        // nearest value that people can type, and so may one that the user has now typed. Parsing without
        // trimming lets a copied password keep its blanks.
        convertor->parse(value, convertor->isValid(shown) ? shown : widget->getTrimmedText());
    }
}

void TextView::reportError(string& title, string& text) {
    reportExpected(convertor->describe(), title, text);
}

void TextView::judge(bool touched) {
    const bool cameUntypable = !touched && !isNew() && !convertor->hasTypedForm(value);
    if (cameUntypable || isAccepted())
        setState(touched ? Changed : Clean);
    else
        setState(touched ? ChangedInvalid : LoadedInvalid);
}

void TextView::onTextChanged(IEvent*) {
    if (!isActive()) return;
    setEdited(isAccepted() ? Changed : ChangedInvalid);
    valueChanged();
}

// The convertor's names have changed. An untouched view reloads, except for an optional field that was just
// switched on: it shows a value that the record doesn't have, which a load would wipe out.
void TextView::onConvertorEvent(IEvent* event) {
    if (!widget || !isLastOfChange(event)) return;
    if (!isTouched() && (!isNew() || convertor->isSet(value))) return load();
    if (widget->getTrimmedText().empty()) return;
    judge(isTouched());
    valueChanged();
}
