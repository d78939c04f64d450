#include "api/message/member.h"
#include "base/iconvertor.h"
#include "ui/view/editorkeys.h"
#include "ui/view/fieldview.h"
#include "ui/view/focuskeeper.h"
#include "ui/view/viewlabel.h"
#include "ui/view/views.h"
#include "wtk/edit/staticbox.h"
#include "wtk/panes/deckpane.h"
#include "wtk/panes/flowpane.h"
#include "wtk/widget/compactbuttons.h"
#include "wtk/widget/label.h"
#include "wtk/window/navigation.h"
#include "wtk/window/strayclicks.h"

namespace {

constexpr int downPicture = 325, upPicture = 326, disabledDownPicture = 327, disabledUpPicture = 328;

// Has two faces: an empty box while the field is unset, and the field's editor once a value is provided. The
// subclasses differ in how the record says that the field is set.
class DefaultView : public FieldView {
public:
    DefaultView(const string& name, IView* inner, const string& suffix)
        : FieldView(name), inner(inner), suffix(suffix) {}

    IWindow* getLabel() override { return name.empty() ? inner->getLabel() : FieldView::getLabel(); }
    IWindow* createWidgets(IWindow* label) override;

    void load() override;
    void write(bool tentative) override;
    EditNumber getLastEdit() override { return std::max(switched, inner->getLastEdit()); }
    void loadOverEdits(EditNumber last) override;
    bool isModified() override { return isEnabled() && (switched || isPartModified(inner)); }

    void enable() override {
        inner->enable();
        FieldView::enable();
    }
    void disable() override {
        inner->disable();
        FieldView::disable();
    }

    bool isValid() override { return !provided || !inner->isActive() || inner->isValid(); }
    void reportError(string& title, string& text) override {
        inner->reportError(title, text);
        nameReport(title, text);
    }
    bool isValidating(EventListener* done) override { return provided && inner->isValidating(done); }
    void cancelValidation() override { inner->cancelValidation(); }

    void addValueListener(EventListener* listener) override {
        FieldView::addValueListener(listener);
        inner->addValueListener(listener);
    }
    void removeValueListener(EventListener* listener) override {
        inner->removeValueListener(listener);
        FieldView::removeValueListener(listener);
    }
    void setNew(bool isNew) override {
        FieldView::setNew(isNew);
        inner->setNew(isNew || (switched && provided && !isProvided())); // a value just provided is new
    }
    void collectParts(vector<IView*>& parts) override { parts.push_back(inner); }
    void loadAsEdit() override;

protected:
    virtual bool isProvided() = 0; // whether the field is set in the record
    virtual void setProvided(bool isProvided) = 0;
    virtual void loadFirstValue() { inner->load(); } // when the user opens an unset field

    const Reference<IView> inner;
    bool provided = true; // whether the editor is shown

private:
    IWindow* createEditorFace();
    IWindow* createDefaultFace();
    void showFace(bool editorFace);
    void showState(IEvent* = nullptr);
    void provide(IEvent*);
    void setToDefault(IEvent*);
    void enabledChanged(bool enabled) override;
    void visibleChanged(bool visible) override;

    const string suffix;
    Reference<InnerLabel> innerLabel;
    Reference<DeckPane> deck;
    Reference<IWindow> innerWidget;      // null when the inner view's label holds everything
    Reference<IWindow> editor;           // null when the inner view has no edit or combo box
    vector<Reference<IWindow>> controls; // the empty box and both buttons, not the editor
    EditNumber switched = noEdit;        // the edit with which the user last changed the face
};

// Widgets

IWindow* DefaultView::createWidgets(IWindow* label) {
    joinLabel(label);
    innerLabel = new InnerLabel(label, on(&DefaultView::showState));
    innerWidget = inner->createWidgets(label ? innerLabel.get() : nullptr);
    deck = createDeckPane();
    deck->add(createDefaultFace());
    deck->add(createEditorFace());
    showFace(true);
    return widget = deck.get();
}

IWindow* DefaultView::createDefaultFace() {
    IWindow* const face = createFlowPane(1, true);
    if (innerWidget) {
        controls.push_back(createPlaceholder(on(&DefaultView::provide)));
        face->add(controls.back());
    }
    CompactButtons* const button = createLineButtons(downPicture, disabledDownPicture, 1);
    button->addButtonListener(0, on(&DefaultView::provide));
    button->setButtonTooltip(0, "Provide new value");
    controls.push_back(button);
    face->add(button);
    face->setVisible(false);
    return face;
}

IWindow* DefaultView::createEditorFace() {
    IWindow* const face = createFlowPane(1, true);
    if (innerWidget) face->add(innerWidget);
    if (!suffix.empty()) face->add(createLabel(" " + suffix));
    editor = findEditor(innerWidget);
    if (editor) addEditorKeys(editor, on(&DefaultView::setToDefault), nullptr);
    CompactButtons* const button = createLineButtons(upPicture, disabledUpPicture, 1);
    button->addButtonListener(0, on(&DefaultView::setToDefault));
    button->setButtonTooltip(0, "Set to default");
    controls.push_back(button);
    face->add(button);
    return face;
}

void DefaultView::showFace(bool editorFace) {
    provided = editorFace;
    deck->setCurrent(provided ? 1 : 0);
    showState();
}

// The state of the editor colours the label only while the editor is shown.
void DefaultView::showState(IEvent*) {
    setState(std::max(switched ? Changed : Clean, provided ? innerLabel->getWorstState() : Clean));
}

void DefaultView::enabledChanged(bool enabled) {
    for (IWindow* control : controls) control->setEnabled(enabled);
}

void DefaultView::visibleChanged(bool visible) {
    visible ? inner->show() : inner->hide();
    FieldView::visibleChanged(visible);
}

// The record

void DefaultView::load() {
    if (provided != isProvided() && waitsForList(deck)) return;
    const FocusKeeper keeper(deck);
    switched = noEdit;
    showFace(isProvided());
    inner->setNew(fresh);
    inner->load();
    tellValueListeners();
}

// While the user changes one part of the inner editor, its other parts still follow the router.
void DefaultView::loadOverEdits(EditNumber last) {
    if (getLastEdit() <= last) return load();
    if (provided && isProvided()) inner->loadOverEdits(last);
}

void DefaultView::loadAsEdit() {
    load();
    if (provided) inner->loadAsEdit();
    switched = countEdit();
    showState();
}

// A value that only looks unset, such as a choice that its list lacks, stays in the record until the user
// changes it.
void DefaultView::write(bool tentative) {
    if (!isActive()) {
        setProvided(false);
        return load();
    }
    if (!provided) {
        if (switched || isNew()) setProvided(false);
        if (!tentative) load();
        return;
    }
    if (!isProvided() && (isModified() || isNew())) {
        inner->setNew(true);
        setProvided(true);
    }
    writePart(inner, tentative);
    if (tentative) return;
    inner->setNew(fresh);
    switched = noEdit;
    showState();
}

// The user

void DefaultView::provide(IEvent*) {
    if (!isEnabled()) return;
    replacePressed(editor ? editor : innerWidget); // but neither "Not" nor "Set to default" beside it
    switched = countEdit();
    showFace(true);
    if (isProvided()) {
        inner->update();
    } else {
        inner->setNew(true);
        if (!inner->isModified()) loadFirstValue();
    }
    if (editor)
        editor->requestFocus();
    else
        focusFirstChild(deck);
    tellValueListeners();
}

void DefaultView::setToDefault(IEvent*) {
    switched = countEdit();
    showFace(false);
    inner->cancelValidation();
    if (!inner->isValid()) inner->load();
    focusFirstChild(deck);
    tellValueListeners();
}

// The value itself says whether it is set.
class ConvertorDefaultView : public DefaultView {
public:
    ConvertorDefaultView(const string& name, void* value, IConvertor* convertor, IView* inner,
                         member_type* type)
        : DefaultView(name, inner, {}), value(value), convertor(convertor), field(0, type) {
        follow(convertor->getEventSource(), on(&ConvertorDefaultView::onConvertorEvent));
    }

    void* getValue() override {
        void* const shown = inner->getValue();
        if (shown && shown != value && !provided) convertor->setNoValue(shown);
        return shown;
    }
    void* getRecordValue() override { return inner->getRecordValue(); }

private:
    bool isProvided() override { return convertor->isSet(value); }
    void setProvided(bool isSet) override {
        if (!isSet)
            convertor->setNoValue(value);
        else if (!isProvided())
            convertor->clear(value);
    }

    // The editor is to start from the cleared value, but can load only from the record. Other code reads and
    // saves the record, so the cleared value is put there just for the load and then taken out again.
    void loadFirstValue() override {
        const string before = field.type ? field.type->toRaw(field.type, value) : string();
        convertor->clear(value);
        inner->load();
        if (field.type) field.type->fromRaw(field.type, value, before);
        if (isProvided()) convertor->setNoValue(value);
    }

    // A choice counts as set as soon as its list has that entry, so the view then loads it. A choice whose
    // entry leaves the list stays on show.
    void onConvertorEvent(IEvent* event) {
        if (widget && !provided && getLastEdit() == noEdit && isLastOfChange(event) && isProvided()) load();
    }

    void* const value;
    const Reference<IConvertor> convertor;
    const member field;
};

// A flag in the record says whether the value is set.
class OptionalView : public DefaultView {
public:
    OptionalView(bool* flag, const string& name, IView* inner, const string& suffix)
        : DefaultView(name, inner, suffix), flag(flag) {}

    void* cast(unsigned id) override { return id == providedCastId ? flag : nullptr; }
    void* getValue() override { return &provided; }
    void* getRecordValue() override { return flag; }

private:
    bool isProvided() override { return *flag; }
    void setProvided(bool isSet) override { *flag = isSet; }

    bool* const flag;
};

} // namespace

IView* defaultView(const string& name, void* value, IConvertor* convertor, IView* inner, member_type* type) {
    return new ConvertorDefaultView(name, value, convertor, inner, type);
}

IView* ipAddressDefaultView(const string& name, void* value, IConvertor* convertor, member_type* type) {
    return defaultView(name, value, convertor, ipAddressView(name, value, convertor), type);
}

IView* optionalView(bool* flag, const string& name, IView* inner, const string& suffix) {
    return new OptionalView(flag, name, inner, suffix);
}
