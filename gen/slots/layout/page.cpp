#include "gen/slots/layout/page.h"

#include "gen/slots/kit/passiveview.h"
#include "gen/type/ctype.h"
#include "ui/objwin/iobjectpane.h"
#include "wtk/panes/framedpane.h"
#include "wtk/tabs/tabpane.h"
#include "wtk/widget/header.h"
#include "wtk/widget/separator.h"

STab& stab(const char* name) { return declareSlot<STab>(name); }

void STab::realize(SlotMaster* master) {
    formPart = heading ? FormPart::row : reuse ? FormPart::innerTab : FormPart::tab;
    if (!heading) master->getType()->paneColumns = IObjectPane::tabbedLayout;
}

IView* STab::createView(void*, bool) { return heading ? new WideView(createFramedPane(label())) : nullptr; }

void STab::addView(IObjectPane* pane, void* record, bool readOnly, Views& views) {
    if (heading) return Slot::addView(pane, record, readOnly, views);
    ITabPane* const tabs = castTo<ITabPane>(pane);
    if (reuse && tabs && tabs->getPage(label())) // a condition may have left the earlier tab out
        pane->useTab(label());
    else
        pane->newTab(label(), order);
}

namespace {

class SGridCell : public Slot {
public:
    void realize(SlotMaster* master) override {
        constexpr int fewestColumns = 2;
        int& layout = master->getType()->paneColumns;
        layout = std::max(layout, fewestColumns);
        formPart = FormPart::cell;
    }
    void addView(IObjectPane* pane, void*, bool, Views&) override {
        pane->newGridCell();
        if (name) pane->addWide(createHeader(name));
    }
    bool isAlias() override { return true; }
};

class SSeparator : public ASlot {
public:
    SSeparator() { formPart = FormPart::row; }
    using ASlot::createView;
    IView* createView(void*, bool) override { return new WideView(createSeparator(false)); }
};

} // namespace

Slot& sgridCell(const char* header) { return declareSlot<SGridCell>(header); }
ASlot& sseparator() { return declare<SSeparator>(); }
