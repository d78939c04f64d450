#include "gen/slots/layout/label.h"

#include "gen/slots/kit/passiveview.h"
#include "wtk/widget/label.h"

namespace {

class LabelView : public WideView {
public:
    explicit LabelView(const string& text) : WideView(createLabel(text)) {}

    IWindow* getLabel() override { return nullptr; }
    bool isActive() override { return false; }
};

class SLabel : public Slot {
public:
    SLabel() { formPart = FormPart::row; }
    using Slot::createView;
    IView* createView(void*, bool) override { return hidden ? nullptr : new LabelView(label()); }
};

} // namespace

Slot& slabel(const char* text) { return declareSlot<SLabel>(text); }
Slot& sfile(const char* name) { return declareSlot<Slot>(name); }
