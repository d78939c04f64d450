#include "ui/view/fieldview.h"
#include "ui/view/validation.h"
#include "ui/view/views.h"
#include "wtk/panes/balancedpane.h"
#include "wtk/panes/flowpane.h"
#include "wtk/widget/label.h"

namespace {

constexpr int gap = 2;

// Two views on one line. The tuple has no value and no row in the label: each part has its own.
class TupleView : public FieldView {
public:
    TupleView(const string& name, IView* first, IView* second, const string& separator, IWindow* pane)
        : FieldView(name), parts{first, second}, separator(separator) {
        widget = pane;
    }

    IWindow* getLabel() override {
        if (name.empty()) return parts[0]->getLabel();
        return labelWindow = FieldView::getLabel();
    }
    IWindow* createWidgets(IWindow* label) override {
        for (IWindow* child : {parts[0]->createWidgets(label), static_cast<IWindow*>(createLabel(separator)),
                               parts[1]->createWidgets(label)})
            if (child) widget->add(child);
        return widget;
    }

    void load() override { toBoth(&IView::load); }
    void write(bool tentative) override {
        for (IView* part : parts) writePart(part, tentative);
    }
    void update() override { toBoth(&IView::update); }
    EditNumber getLastEdit() override { return getLastEditOf(parts); }
    void loadOverEdits(EditNumber last) override {
        for (IView* part : parts) part->loadOverEdits(last);
    }
    bool isModified() override { return isPartModified(parts[0]) || isPartModified(parts[1]); }

    void enable() override {
        FieldView::enable();
        toBoth(&IView::enable);
    }
    void disable() override {
        FieldView::disable();
        toBoth(&IView::disable);
    }
    // The tuple is active while either part is, so that switching one part off doesn't let the text in the
    // other part pass unchecked.
    bool isActive() override {
        return FieldView::isActive() && (parts[0]->isActive() || parts[1]->isActive());
    }
    void show() override {
        FieldView::show();
        toBoth(&IView::show);
    }
    void hide() override {
        FieldView::hide();
        toBoth(&IView::hide);
    }

    bool isValid() override { return !findInvalid(parts); }
    void reportError(string& title, string& text) override {
        if (IView* invalid = findInvalid(parts)) invalid->reportError(title, text);
        nameReport(title, text);
    }
    bool isValidating(EventListener* done) override { return isAnyValidating(parts, done); }
    void cancelValidation() override { toBoth(&IView::cancelValidation); }
    void setNew(bool isNew) override {
        for (IView* part : parts) part->setNew(isNew);
    }
    void collectParts(vector<IView*>& all) override {
        for (IView* part : parts) all.push_back(part);
    }
    void loadAsEdit() override { toBoth(&IView::loadAsEdit); }

private:
    void enabledChanged(bool) override {}
    void toBoth(void (IView::*operation)()) {
        for (IView* part : parts) (part->*operation)();
    }

    const ViewList parts;
    const string separator;
};

} // namespace

IView* tupleView(const string& name, IView* first, IView* second, const string& separator) {
    return new TupleView(name, first, second, separator, createBalancedPane(gap));
}

IView* tupleView(const string& name, IView* first, IView* second, const string& separator, bool firstGrows) {
    return new TupleView(name, first, second, separator, createFlowPane(gap, firstGrows));
}
