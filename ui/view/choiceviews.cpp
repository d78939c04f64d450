#include <optional>

#include "ui/view/finalchoice.h"
#include "ui/view/textview.h"
#include "ui/view/views.h"
#include "values/convertors/enums.h"
#include "values/kit/valueconvertor.h"
#include "wtk/edit/choices.h"
#include "wtk/edit/icombobox.h"
#include "wtk/panes/flowpane.h"
#include "wtk/panes/framedpane.h"
#include "wtk/widget/checkbox.h"
#include "wtk/window/events.h"
#include "wtk/window/timer.h"

namespace {

// The combo box never falls back to its first entry: the view decides what to show for a value that the list
// lacks.
IComboBox* createChoiceBox(IEnum* names, bool editable, bool sorted) {
    IComboBox* const combo = createComboBox(names, editable);
    combo->setFallbackToFirst(false);
    combo->setSorted(sorted);
    return combo;
}

// One value out of a list. The view remembers the value's number, so a change of its name doesn't matter.
class ChoiceView : public FieldView {
public:
    ChoiceView(const string& name, unsigned* value, IEnum* names)
        : FieldView(name), value(value), names(names) {}

    void load() override {
        wanted = *value;
        setState(Clean);
        showChoice();
        tellValueListeners();
    }
    void write(bool tentative) override {
        if (!isActive()) return load();
        if (mustStore()) *value = wanted = current;
        if (!tentative) setState(Clean);
    }
    void* getValue() override {
        reported = current;
        return &reported;
    }
    void* getRecordValue() override { return value; }
    void takeEdit(IView* twin) override {
        auto* const edited = dynamic_cast<ChoiceView*>(twin);
        if (!edited) return;
        pick(edited->current);
        const Muted muted(this);
        showInWidget(current);
    }

protected:
    virtual bool canShow(unsigned choice) = 0;
    virtual void showInWidget(unsigned choice) = 0;

    // In a new object, a default that the list lacks is shown as the list's first entry, until the list gains
    // the default. Nothing stands in for what the user has picked.
    void showChoice() {
        current = wanted;
        if (isNew() && !isTouched() && !canShow(wanted)) {
            const vector<unsigned> all = getChoices(names, false);
            if (!all.empty()) current = all[0];
        }
        const Muted muted(this);
        showInWidget(current);
    }
    void pick(unsigned choice) {
        if (choice == current && choice == wanted && (isTouched() || choice == *value)) return;
        current = wanted = choice;
        setEdited();
        tellValueListeners();
    }
    unsigned getCurrent() const { return current; }

    unsigned* const value;
    const Reference<IEnum> names;

private:
    unsigned wanted = noChoice;   // as loaded or picked
    unsigned current = noChoice;  // as shown
    unsigned reported = noChoice; // a copy of `current`: the caller of getValue may write to it
};

class EnumView : public ChoiceView, public IFinalChoice {
public:
    EnumView(const string& name, unsigned* value, IEnum* names, bool sorted)
        : ChoiceView(name, value, names), sorted(sorted) {
        follow(names ? names->getEventSource() : nullptr, on(&EnumView::onListChanged));
    }
    ~EnumView() override { removeTimerByID(timer); }

    IWindow* createWidgets(IWindow* label) override {
        joinLabel(label);
        combo = createChoiceBox(names, false, sorted);
        combo->setChoiceFinal(isFinal);
        combo->addChangeListener(on(&EnumView::onPick));
        combo->addCloseListener(on(&EnumView::onListClosed));
        return widget = combo.get();
    }
    // While the list is dropped down the load is put off, so that nothing changes as the user chooses.
    void load() override {
        if (!combo->isDroppedDown()) return ChoiceView::load();
        loadsOver = getLastEdit();
    }
    void takeOnlyFinalChoices() override {
        isFinal = true;
        if (combo) combo->setChoiceFinal(true);
    }

private:
    bool canShow(unsigned choice) override {
        string text;
        return findName(names, choice, &text) || hasValue(names, choice);
    }
    void showInWidget(unsigned choice) override {
        if (std::exchange(shown, choice) != choice) combo->setValue(choice);
    }
    void enabledChanged(bool enabled) override {
        combo->setEnabled(enabled);
        tellValueListeners();
    }
    void onPick(IEvent*) {
        unsigned choice;
        if (!combo->getValue(&choice)) return;
        shown = choice;
        if (!isFinal || !combo->isDroppedDown()) pick(choice);
    }
    void onListClosed(IEvent*) {
        unsigned chosen;
        const bool isChosen = isFinal && combo->getValue(&chosen) && chosen != getCurrent();
        if (const auto last = std::exchange(loadsOver, std::nullopt)) loadOverEdits(*last);
        if (isChosen) combo->setValue(chosen);
    }

    // The combo box updates its names by itself. The substitute for a value that the list lacks is chosen
    // from a timer, when the list has finished changing.
    void onListChanged(IEvent*) {
        if (isNew() && shown && timer == noTimer) timer = addTimer(0, on(&EnumView::onTimer), nullptr, false);
    }
    void onTimer(IEvent*) {
        timer = noTimer;
        const unsigned before = getCurrent();
        showChoice();
        if (getCurrent() != before) tellValueListeners();
    }

    const bool sorted;
    bool isFinal = false;
    Reference<IComboBox> combo;
    std::optional<unsigned> shown; // the value last set in the combo box, or picked there
    // Set while a load waits for the list to close: the last edit that this load may overwrite.
    std::optional<EditNumber> loadsOver;
    unsigned timer = noTimer;
};

class RadioView : public ChoiceView {
public:
    RadioView(const string& name, unsigned* value, IEnum* names, bool framed)
        : ChoiceView(name, value, names), framed(framed) {}

    IWindow* getLabel() override { return framed ? createFramedPane(name) : ChoiceView::getLabel(); }
    IWindow* createWidgets(IWindow* label) override {
        joinLabel(label);
        widget = createFlowPane(10, false); // spare width goes behind the last button
        for (unsigned choice : getChoices(names, false)) addButton(choice);
        auto* frame = castTo<IFramedPane>(label);
        if (!frame) return widget;
        frame->setMargins({12, 4, 11, 5});
        frame->setCenter(widget);
        return nullptr;
    }
    bool isActive() override { return isEnabled(); }

private:
    struct Button {
        unsigned choice;
        Reference<CheckBox> box;
    };

    void addButton(unsigned choice) {
        CheckBox* const box = createRadioButton(enumValueName(names, choice), band);
        buttons.push_back({choice, box});
        widget->add(box);
        box->addListener(guard(bindFunction([this, box, choice](IEvent*) {
            if (box->isChecked()) pick(choice);
        })));
    }
    CheckBox* findButton(unsigned choice) {
        for (const Button& button : buttons)
            if (button.choice == choice) return button.box;
        return nullptr;
    }

    bool canShow(unsigned choice) override { return findButton(choice); }
    void showInWidget(unsigned choice) override { band->select(findButton(choice)); }
    void enabledChanged(bool enabled) override {
        for (const Button& button : buttons) button.box->setEnabled(enabled);
        tellValueListeners();
    }

    const bool framed;
    const Reference<IRadioBand> band = createRadioBand();
    vector<Button> buttons;
};

// A text, with a list of suggestions.
class ComboView : public TextView {
public:
    ComboView(const string& name, void* value, IConvertor* convertor, IEnum* names, bool sorted,
              unsigned width, IConvertor* nameReader = nullptr)
        : TextView(name, value, convertor, width, 1), names(names), sorted(sorted), nameReader(nameReader) {}

    IWindow* createWidgets(IWindow* label) override {
        joinLabel(label);
        combo = createChoiceBox(names, true, sorted);
        if (width) combo->setColumns(int(width));
        combo->addChangeListener(on(&ComboView::onPick));
        edit = combo->getTextEdit();
        edit->addChangeListener(on(&ComboView::onTextChanged));
        maskSecret();
        return widget = combo.get();
    }

    void load() override {
        picked.clear();
        TextView::load();
    }

    // A value whose name has not arrived yet, or has gone, is marked as wrong. Unless the user edits it, it
    // still counts as valid and is sent back unchanged.
    bool isValid() override {
        return TextView::isValid() || (!mustStore() && Reference(convertor->getEventSource()));
    }

protected:
    virtual void onPick(IEvent* event) {
        picked = widget->getText();
        onTextChanged(event);
    }
    bool isAccepted() override {
        return showsPicked() ? nameReader->isValid(picked) : TextView::isAccepted();
    }
    void writeValue() override {
        if (!showsPicked()) return TextView::writeValue();
        convertor->setNoValue(value);
        nameReader->parse(value, picked);
    }

    const Reference<IEnum> names;
    Reference<IComboBox> combo;

private:
    bool showsPicked() { return nameReader && !picked.empty() && widget->getText() == picked; }

    const bool sorted;
    const Reference<IConvertor> nameReader; // or null
    string picked;                          // from the list, since the last load
};

// A ComboView whose value is a number. Several numbers may have the same name, so a text that was loaded or
// picked is not parsed: it stands for the number that it came with.
class NumberComboView : public ComboView {
public:
    using ComboView::ComboView;

    void load() override {
        ComboView::load();
        remember(valueAt<unsigned>(value));
        isExact = !isNew() || hasValue(names, known);
        tellValueListeners();
    }
    void* getValue() override {
        current = known;
        if (widget && !showsKnown()) convertor->parse(&current, widget->getTrimmedText());
        return &current;
    }
    void* getRecordValue() override { return value; }

private:
    void remember(unsigned number) {
        known = number;
        knownText = widget->getText();
        isExact = true;
    }
    bool showsKnown() { return isExact && widget->getText() == knownText; }

    void writeValue() override {
        if (showsKnown())
            setValueAt(value, known);
        else
            ComboView::writeValue();
        remember(valueAt<unsigned>(value));
    }
    void onPick(IEvent* event) override {
        if (unsigned picked; combo->getValue(&picked)) remember(picked);
        ComboView::onPick(event);
    }
    void valueChanged() override { tellValueListeners(); }
    void enabledChanged(bool enabled) override {
        combo->setEnabled(enabled);
        tellValueListeners();
    }

    unsigned known = 0, current = 0;
    string knownText;
    // Whether `knownText` stands for `known`. In a new object, a number that the list lacks may be shown as
    // the text of another number.
    bool isExact = false;
};

} // namespace

IView* enumView(const string& name, unsigned* value, IEnum* names, bool sorted) {
    return new EnumView(name, value, names, sorted);
}

IView* radioView(const string& name, unsigned* value, IEnum* names, bool framed) {
    return new RadioView(name, value, names, framed);
}

IView* comboView(const string& name, void* value, IConvertor* convertor, IEnum* names, bool sorted,
                 unsigned width, IConvertor* nameReader) {
    return new ComboView(name, value, convertor, names, sorted, width, nameReader);
}

IView* numberComboView(const string& name, void* value, IConvertor* convertor, IEnum* names, bool sorted,
                       unsigned width) {
    return new NumberComboView(name, value, convertor, names, sorted, width);
}
