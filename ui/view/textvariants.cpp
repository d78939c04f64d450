#include "base/client.h"
#include "ui/view/textview.h"
#include "ui/view/views.h"
#include "values/convertors/text.h"
#include "wtk/panes/surroundedpane.h"
#include "wtk/widget/label.h"

namespace {

constexpr char mask = '*';

IConvertor* anyText() { return textConvertor(0, 0xFFFFFFFF); }

class PasswordView : public TextView {
public:
    PasswordView(const string& name, void* value) : TextView(name, value, anyText(), 0, 1) {}

private:
    ITextEdit* createEdit(bool multiLine) override {
        ITextEdit* const made = TextView::createEdit(multiLine);
        made->setPasswordChar(mask);
        return made;
    }
};

class SecretView : public TextView {
public:
    SecretView(const string& name, void* value, IConvertor* convertor, bool readOnly)
        : TextView(name, value, convertor, 0, 1), readOnly(readOnly) {}
    ~SecretView() override { stopFollowing(nullptr); }

    IWindow* createWidgets(IWindow* label) override {
        TextView::createWidgets(label);
        edit->setEditable(!readOnly);
        edit->addDestroyListener(on(&SecretView::stopFollowing));
        notifier = getHidePasswordsNotifier();
        if (notifier) notifier->addListener(hideListener);
        showMask(nullptr);
        return widget;
    }
    void load() override {
        TextView::load();
        if (readOnly) setState(Clean);
    }

private:
    void write(bool tentative) override {
        if (!readOnly) TextView::write(tentative);
    }
    void onTextChanged(IEvent* event) override {
        if (!readOnly) TextView::onTextChanged(event);
    }
    void showMask(IEvent*) { edit->setPasswordChar(isHidingPasswords() ? mask : 0); }
    void stopFollowing(IEvent*) {
        if (notifier) notifier->removeListener(hideListener);
        notifier = nullptr;
    }

    const bool readOnly;
    const Reference<EventListener> hideListener = on(&SecretView::showMask);
    Reference<IEventSource> notifier; // while there is an edit
};

class NotifyingTextView : public TextView {
public:
    using TextView::TextView;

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
    void valueChanged() override { tellValueListeners(); }

    string current;
};

// Under its label, across the whole form.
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
        return pane ? nullptr : TextView::createWidgets(label); // inside a view that has a label of its own
    }

private:
    void visibleChanged(bool visible) override {
        TextView::visibleChanged(visible);
        if (pane) pane->setVisible(visible);
    }

    Reference<SurroundedPane> pane;
};

} // namespace

IView* passwordView(const string& name, void* value) { return new PasswordView(name, value); }

IView* secretView(const string& name, void* value, IConvertor* convertor, bool readOnly) {
    return new SecretView(name, value, convertor, readOnly);
}

IView* notifyingTextView(const string& name, void* value, IConvertor* convertor, unsigned width) {
    return new NotifyingTextView(name, value, convertor, width, 1);
}

IView* scriptView(const string& name, void* value) { return new ScriptView(name, value); }
