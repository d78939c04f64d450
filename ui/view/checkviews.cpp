/*
 * Provides check boxes that show or edit flags stored elsewhere: a read-only one, plain and "Not"
 * boxes, a "Not" box joined to another editor, and an On/Off pair for one bit. Loading copies the
 * stored value into the box, a click only marks the view as edited, and write copies the box back.
 * The views keep bare pointers to the values, which must therefore outlive them. Changes made
 * while loading are muted, so that they don't pass for the user's edits.
 */
#include "base/numberpair.h"
#include "ui/view/fieldview.h"
#include "ui/view/views.h"
#include "wtk/panes/flowpane.h"
#include "wtk/widget/checkbox.h"
#include "wtk/window/events.h"

namespace {

constexpr int notMark = 2130, disabledNotMark = 2131;

// Shows a flag without ever changing it: the box refuses editing and the value is reached through
// a pointer to const. getValue answers the copy made by the last load, so it agrees with what the
// box shows even if the flag has changed since.
class CheckBoxView : public FieldView {
public:
    CheckBoxView(const string& name, const bool* value) : FieldView(name), value(value) {}

    IWindow* getLabel() override { return nullptr; }
    IWindow* createWidgets(IWindow*) override {
        box = createCheckBox(name);
        box->setEditable(false);
        return widget = box.get();
    }
    void load() override {
        box->setChecked(shown = *value);
        tellValueListeners();
    }
    void* getValue() override { return &shown; }
    // Nothing can be edited here, so there is no edit to pretend.
    void loadAsEdit() override {}

private:
    void enabledChanged(bool) override { tellValueListeners(); } // the box is always grey

    const bool* const value;
    bool shown = false;
    Reference<CheckBox> box;
};

// A bool and the box that edits it.
class FlagView : public FieldView {
public:
    FlagView(const string& name, bool* value) : FieldView(name), value(value), box(createCheckBox(name)) {
        box->addListener(on(&FlagView::onClick));
    }

    IWindow* getLabel() override { return nullptr; }
    void load() override {
        showFlag();
        tellValueListeners();
    }
    // The address stays the same for the view's life, but what it holds is refreshed from the box
    // only by this call. getRecordValue answers the stored flag instead, which a click doesn't
    // touch until write.
    void* getValue() override {
        current = box->isChecked();
        return &current;
    }
    void* getRecordValue() override { return value; }
    // Takes over the box of another view of the same kind; a twin of a different type is ignored.
    // The muting ends before onClick is called, so this call is what marks the edit and tells the
    // listeners.
    void takeEdit(IView* twin) override {
        auto* const edited = dynamic_cast<FlagView*>(twin);
        if (!edited) return;
        {
            const Muted muted(this);
            box->setChecked(edited->box->isChecked());
        }
        onClick(nullptr);
    }

protected:
    void showFlag() {
        const Muted muted(this);
        box->setChecked(*value);
        setState(Clean);
    }
    // A tentative write may store the flag but leaves the state alone, so the view still counts as
    // edited until a final write.
    void storeFlag(bool tentative) {
        if (mustStore()) *value = box->isChecked();
        if (!tentative) setState(Clean);
    }
    void enabledChanged(bool enabled) override {
        box->setEnabled(enabled);
        tellValueListeners();
    }

    bool* const value;
    const Reference<CheckBox> box;

private:
    void onClick(IEvent*) {
        setEdited();
        tellValueListeners();
    }

    bool current = false;
};

class NotifyingCheckBoxView : public FlagView {
public:
    using FlagView::FlagView;

    IWindow* createWidgets(IWindow*) override {
        joinLabel(box);
        return widget = box.get();
    }
    // While inactive, the view drops an unsaved click: load sets the box back to the stored flag
    // and tells the listeners.
    void write(bool tentative) override { isActive() ? storeFlag(tentative) : load(); }
    bool isModified() override { return isTouched(); }
};

// A "Not" box that stands alone, with a text beside it.
class NotView : public FlagView {
public:
    using FlagView::FlagView;

    IWindow* createWidgets(IWindow* label) override {
        box->setIcons(getBitmapIcon(notMark), getBitmapIcon(disabledNotMark));
        box->setTooltip("Not");
        // Without a label of its own, the box itself serves as the label to join.
        joinLabel(label ? label : box.get());
        widget = createFlowPane(2, true);
        widget->add(box);
        return widget;
    }
    void write(bool tentative) override {
        if (isActive()) return storeFlag(tentative);
        *value = false; // a view that is switched off never negates
        // Brings the box in line with the flag just cleared and marks the view clean, even when
        // the write is only tentative.
        showFlag();
    }
    bool isActive() override { return isEnabled(); }
};

// A "Not" box in front of the editor of the value that it negates.
class NegatedView : public NotView {
public:
    // The box gets no text, since the label comes from the inner view. inner must not be null, as
    // the methods here use it unchecked; notView sees to that.
    NegatedView(bool* value, IView* inner) : NotView({}, value), inner(inner) {}

    IWindow* getLabel() override { return inner->getLabel(); }
    IWindow* createWidgets(IWindow* label) override {
        // Must come first: it creates the pane to which the editor is added. If the inner view has
        // no widget, the box stands in the pane alone.
        NotView::createWidgets(label);
        if (IWindow* editor = inner->createWidgets(label)) widget->add(editor);
        return widget;
    }

    void load() override {
        // The inner view goes first, because NotView::load tells the value listeners, who should
        // then find both parts loaded.
        inner->load();
        NotView::load();
    }
    void write(bool tentative) override {
        NotView::write(tentative);
        writePart(inner, tentative);
    }
    EditNumber getLastEdit() override { return std::max(NotView::getLastEdit(), inner->getLastEdit()); }
    void loadOverEdits(EditNumber last) override {
        inner->loadOverEdits(last);
        // Each part decides for itself. A box last edited at 7 is kept when last is 5 and reloaded
        // when it is 7. The NotView version is called on purpose: this class's own answer includes
        // the inner view's edits, and a newer edit there would keep the box from being reloaded.
        if (NotView::getLastEdit() <= last) NotView::load();
    }
    bool isModified() override { return NotView::isModified() || isPartModified(inner); }

    void enable() override {
        inner->enable();
        NotView::enable();
    }
    void disable() override {
        inner->disable();
        NotView::disable();
    }

    // Bad input in an inactive editor doesn't count. The box can't be invalid, so errors and
    // validation concern the inner view alone.
    bool isValid() override { return !inner->isActive() || inner->isValid(); }
    void reportError(string& title, string& text) override { inner->reportError(title, text); }
    bool isValidating(EventListener* done) override { return inner->isValidating(done); }
    void cancelValidation() override { inner->cancelValidation(); }
    void setNew(bool isNew) override {
        NotView::setNew(isNew);
        inner->setNew(isNew);
    }
    void collectParts(vector<IView*>& parts) override { parts.push_back(inner); }
    void loadAsEdit() override {
        NotView::loadAsEdit();
        inner->loadAsEdit();
    }

private:
    void visibleChanged(bool visible) override {
        // The inner view is a view of its own, not just a widget in the pane, so it has to be told
        // separately.
        visible ? inner->show() : inner->hide();
        NotView::visibleChanged(visible);
    }

    const Reference<IView> inner;
};

// One bit that is required to be on, required to be off, or neither.
class OffView : public FieldView {
public:
    OffView(const string& name, NumberPair* masks, unsigned bit)
        : FieldView(name), masks(masks), bit(1u << bit % 32) {}

    IWindow* createWidgets(IWindow* label) override {
        joinLabel(label);
        FlowPane* const pane = createFlowPane(6, false); // spare width goes behind "Off"
        pane->setMargins({6, 0, 0, 0});
        for (CheckBox* box : {onBox, offBox}) {
            pane->add(box);
            box->addListener(on(&OffView::onClick));
        }
        return widget = pane;
    }
    void load() override {
        const Muted muted(this);
        onBox->setChecked(masks->first & bit);
        // If both masks contain the bit, On wins, so the two boxes are never loaded as ticked
        // together.
        offBox->setChecked(masks->second & bit & ~masks->first);
        setState(Clean);
    }
    void write(bool tentative) override {
        if (!mustStore()) return;
        // Replaces this one bit and keeps the others, so several views can share a pair of masks.
        // With mask 8 and a first of 5, ticking On stores 13, and unticking it gives 5 again.
        masks->first = (masks->first & ~bit) | (onBox->isChecked() ? bit : 0);
        masks->second = (masks->second & ~bit) | (offBox->isChecked() ? bit : 0);
        if (!tentative) setState(Clean);
    }
    bool isActive() override { return isEnabled(); }

private:
    void enabledChanged(bool enabled) override {
        onBox->setEnabled(enabled);
        offBox->setEnabled(enabled);
    }
    void onClick(WidgetEvent* event) {
        setEdited();
        auto* clicked = castTo<CheckBox>(event->getSource());
        // Ticking one box unticks the other, while unticking leaves both empty, which means that
        // neither is required. If the other box reports its change, it arrives here unticked and
        // the chain ends.
        if (clicked->isChecked()) (clicked == onBox ? offBox : onBox)->setChecked(false);
    }

    NumberPair* const masks;
    const unsigned bit;
    const Reference<CheckBox> onBox = createCheckBox("On"), offBox = createCheckBox("Off");
};

} // namespace

IView* checkBoxView(const string& name, bool* value) { return new CheckBoxView(name, value); }

IView* notifyingCheckBoxView(const string& name, bool* value) {
    return new NotifyingCheckBoxView(name, value);
}

IView* notView(const string& text, bool* value) { return new NotView(text, value); }

// With no inner view to negate, the answer is a "Not" box without text that stands alone.
IView* notView(bool* value, IView* inner) {
    return inner ? new NegatedView(value, inner) : new NotView({}, value);
}

IView* offView(const string& name, NumberPair* masks, unsigned bit) { return new OffView(name, masks, bit); }
