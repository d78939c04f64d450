/*
 * Shows values of a record as text that the user can't edit. The text goes one way, from the
 * record through the convertor into a static box or, for heights above 1, a text edit; nothing
 * here writes the value back. The widget is filled by load, which also runs again when the
 * convertor reports a change. The derived classes replace the text by an empty one while the value
 * is not provided, and answer the matching cast.
 */
#include "ui/view/textview.h"
#include "ui/view/views.h"
#include "values/convertors/wrappers.h"
#include "wtk/edit/staticbox.h"
#include "wtk/widget/label.h"

namespace {

// Puts a return before each newline that lacks one: "a\nb\r\nc" becomes "a\r\nb\r\nc". A return
// without a newline stays as it is.
string withReturns(const string& text) {
    string lines;
    char previous = 0;
    for (char c : text) {
        if (c == '\n' && previous != '\r') lines += '\r';
        lines += previous = c;
    }
    return lines;
}

class TextAreaView : public FieldView {
public:
    TextAreaView(const string& name, void* value, IConvertor* convertor, unsigned width, unsigned height)
        : FieldView(name), value(value), convertor(maskedConvertor(convertor)), width(width), height(height) {
        // The member is followed, not the parameter of the same name, which is the convertor
        // before masking.
        follow(this->convertor->getEventSource(), on(&TextAreaView::onConvertorEvent));
    }

    void* cast(unsigned id) override {
        // Null until createWidgets has run, and for ids other than these two.
        return widget && (id == IWindow::castId || id == ITextEdit::castId) ? widget->cast(id) : nullptr;
    }

    IWindow* getLabel() override { return labelWindow = createLabel(name + ":"); }
    IWindow* createWidgets(IWindow*) override { return widget = height > 1 ? createArea() : createLine(); }
    void load() override {
        // The convertor is followed from the constructor on, so an event can arrive before there
        // is a widget.
        if (!widget) return;
        widget->setText(getText());
        tellValueListeners();
    }
    // Enabling has no effect, and isActive is true throughout, because there is no input to switch
    // off.
    void enable() override {}
    void disable() override {}
    bool isActive() override { return true; }
    void* getValue() override { return value; }
    void loadAsEdit() override {}

protected:
    virtual string getText() { return withReturns(convertor->toString(value)); }

    void* const value;
    const Reference<IConvertor> convertor;

private:
    IWindow* createLine() {
        StaticBox* const box = createStaticBox({}, width);
        box->setTooltipSource(createTextTooltip(convertor, box));
        return box;
    }
    IWindow* createArea() {
        ITextEdit* const edit = createTextEdit(true, false);
        edit->setEditable(false);
        edit->setTooltipSource(Reference(createTextTooltip(convertor, edit)));
        // A width of 0 leaves the number of columns as the edit has it.
        if (width) edit->setColumns(int(width));
        edit->setRows(int(height));
        return edit;
    }
    void onConvertorEvent(IEvent* event) {
        // A change may consist of several events; loading at the last one avoids showing the steps
        // between.
        if (isLastOfChange(event)) load();
    }

    const unsigned width, height;
};

// Shows nothing while the convertor says that the value is not set.
class SlotTextAreaView : public TextAreaView {
public:
    using TextAreaView::TextAreaView;

    void* cast(unsigned id) override {
        if (id != providedCastId) return TextAreaView::cast(id);
        provided = isProvided();
        return &provided;
    }

private:
    virtual bool isProvided() { return convertor->isSet(value); }
    // Slot views are made with height 0, so they use the static box, and the text goes in without
    // added returns.
    string getText() override { return isProvided() ? convertor->toString(value) : string(); }

    bool provided = false; // a copy, so that a section that closes changes nothing in the record
};

// Empty while a flag in the record is false.
class OptTextAreaView : public SlotTextAreaView {
public:
    OptTextAreaView(const string& name, bool* present, void* value, IConvertor* convertor)
        : SlotTextAreaView(name, value, convertor, 0, 0), present(present) {}

    void load() override { // unlike the base class, tells no value listener
        if (widget) widget->setText(*present ? convertor->toString(value) : string());
    }
    void* getValue() override { return present; } // conditions test whether the value is present

private:
    // Makes the inherited cast answer with the flag instead of the convertor's isSet.
    bool isProvided() override { return *present; }

    bool* const present;
};

} // namespace

IView* textAreaView(const string& name, void* value, IConvertor* convertor, unsigned width, unsigned height) {
    return new TextAreaView(name, value, convertor, width, height);
}

IView* textAreaViewOf(void* value, IBase* convertorSource) {
    return new TextAreaView({}, value, castTo<IConvertor>(convertorSource), 0, 0);
}

IView* slotTextAreaView(const string& name, void* value, IConvertor* convertor, unsigned width) {
    return new SlotTextAreaView(name, value, convertor, width, 0);
}

IView* optTextAreaView(const string& name, bool* present, void* value, IConvertor* convertor) {
    return new OptTextAreaView(name, present, value, convertor);
}
