#include "gen/slots/toolbar.h"

#include "gen/slots/linkbutton.h"
#include "gen/slots/passiveview.h"
#include "gen/type/views.h"
#include "wtk/bars/toolbar.h"

static constexpr unsigned cellSize = 16;

SToolbar& stoolbar() { return declare<SToolbar>(); }

SToolbar& SToolbar::add(SContextMenu& entry) {
    entries.push_back(&entry);
    return *this;
}

void SToolbar::realize(SlotMaster* master) {
    for (SContextMenu* entry : entries) master->addChild(this, entry);
}

IView* SToolbar::createView(IObjectPane* pane, void* record, bool, Views& views) {
    const Reference<Toolbar> toolbar = createToolbar(false, cellSize);
    toolbar->setMargins({0, 0, 0, 0});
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
