#include "gen/slots/commands/toolbar.h"

#include "gen/slots/commands/linkbutton.h"
#include "gen/slots/kit/passiveview.h"
#include "gen/type/views.h"
#include "wtk/bars/toolbar.h"

namespace {

// A plain Toolbar asks for all the width that there is, which would make the form open as wide as the
// desktop.
class FormToolbar : public Toolbar {
public:
    FormToolbar() : Toolbar(false, 16) { setMargins({0, 0, 0, 0}); }

    Point computeSize(int width, int height) override {
        return Toolbar::computeSize(std::max(width, 0), height);
    }
};

} // namespace

SToolbar& stoolbar() { return declare<SToolbar>(); }

SToolbar& SToolbar::add(SContextMenu& entry) {
    entries.push_back(&entry);
    return *this;
}

void SToolbar::realize(SlotMaster* master) {
    formPart = FormPart::row;
    for (SContextMenu* entry : entries) master->addChild(this, entry);
}

IView* SToolbar::createView(IObjectPane* pane, void* record, bool, Views& views) {
    const Reference<Toolbar> toolbar = new FormToolbar;
    IView* view = new WideView(toolbar);
    views.add(this, view);
    for (int id = 0; id < int(entries.size()); ++id) {
        SContextMenu& entry = *entries[id];
        if (entry.noButton || entry.isOmitted(record)) continue;
        toolbar->addButton(id, entry.label(), nullptr, nullptr, "");
        toolbar->setButtonListener(id, createLinkListener(entry, record, views, nullptr));
        addButtonView(entry, pane, views,
                      {[=](bool enabled) { toolbar->setButtonEnabled(id, enabled); },
                       [=](bool visible) { toolbar->setButtonVisible(id, visible); }});
    }
    return view;
}
