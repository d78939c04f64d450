/*
 * Shows a long text in a fixed-pitch font under its label. The view wraps an ordinary text area,
 * to which it forwards loading, enabling and the question whether it is active, and adds just the
 * layout and the font.
 */
#include "gen/slots/single/fixedfont.h"

#include "gen/slots/kit/passiveview.h"
#include "ui/view/views.h"
#include "values/convertors/text.h"
#include "wtk/drawing/drawingobjects.h"
#include "wtk/edit/itextedit.h"
#include "wtk/panes/surroundedpane.h"
#include "wtk/widget/label.h"

namespace {

constexpr unsigned columns = 76, lines = 20;

// The label stands above the text.
class FixedFontView : public PassiveView {
public:
    FixedFontView(const string& name, void* value, IConvertor* convertor)
        : name(name), text(textAreaView(name, value, convertor, columns, lines)) {}

    // The label comes first because the text area's createWidgets takes it as its given label. One
    // is made from the name only if the caller brings none.
    IWindow* createWidgets(IWindow* givenLabel) override {
        IWindow* label = givenLabel ? givenLabel : createLabel(name + ":");
        pane->setTop(label);
        pane->setCenter(text->createWidgets(label));
        castTo<ITextEdit>(text)->setFont(getAnsiFixedFont());
        return pane;
    }

    void load() override { text->load(); }
    void enable() override { text->enable(); }
    void disable() override { text->disable(); }
    bool isActive() override { return text->isActive(); }

private:
    // Hiding the pane alone would leave the text area, which answers isActive, uninformed.
    void setShown(bool shown) override {
        pane->setVisible(shown);
        shown ? text->show() : text->hide();
    }

    const string name;
    const Reference<IView> text;
    const Reference<SurroundedPane> pane = createSurroundedPane(6, 0);
};

class SFixedFontString : public SString {
public:
    IConvertor* createConvertor() override { return textConvertor(0, 0xFFFFFFFF); }
    using SString::createView;
    // The window's read-only flag is ignored, as the view is the same either way. A hidden slot
    // gives null here, not a HiddenView, so callers must expect null.
    IView* createView(void* record, bool) override {
        return hidden ? nullptr : new FixedFontView(label(), memberIn(record), getConvertor());
    }
};

} // namespace

SString& sfixedFontString(const char* name) { return declareSlot<SFixedFontString>(name); }
