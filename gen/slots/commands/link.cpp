#include "gen/slots/commands/link.h"

#include "api/object/iobject.h"
#include "api/routing/refusals.h"
#include "gen/slots/commands/linkbutton.h"
#include "gen/slots/commands/linktarget.h"
#include "gen/slots/commands/rowcommand.h"
#include "ui/objwin/objectpanewindow.h"
#include "wtk/window/iwindow.h"

namespace {

class RowsLink : public RowCommand {
public:
    // `isButton`: closeSource applies only to a table's button, not to its menu entry.
    RowsLink(SContextMenu& entry, ITablePane* table, bool isButton)
        : RowCommand(table, entry.cond), entry(entry), isButton(isButton) {}

private:
    unsigned getMostRows() override { return fillsOneForAll(entry) ? 1 : noID; }
    void run(const Rows& rows) override {
        const CommandOnRows command(entry.label());
        for (IObject* row : rows) entry.activate(row, nullptr, isButton ? castTo<IWindow>(pane) : nullptr);
    }

    SContextMenu& entry;
    const bool isButton;
};

} // namespace

SContextMenu& scontextMenu(const char* name) { return declareSlot<SContextMenu>(name); }

SContextMenu& SContextMenu::open(const char* ofGroup, const char* ofService, const char* ofType) {
    group = ofGroup;
    service = ofService;
    type = ofType;
    return *this;
}

SContextMenu& SContextMenu::link(const char* from, const char* to, LinkConverter convert, bool edited) {
    links.push_back({from, to, convert ? convert : conv_default, edited});
    useEdited |= edited;
    return *this;
}

void SContextMenu::addView(IObjectPane* pane, void* record, bool, Views& views) {
    auto* window = castTo<ObjectPaneWindow>(pane); // outlives the button's view, which its pane keeps
    if (noButton || !window) return;
    const int id =
        window->addButton(createLinkListener(*this, record, views, castTo<IWindow>(window)), label(), 0);
    addButtonView(*this, pane, views,
                  {[=](bool enabled) { window->setButtonEnabled(id, enabled); },
                   [=](bool visible) { window->setButtonVisible(id, visible); }});
}

void SContextMenu::addColumn(ITablePane* pane) {
    if (isOmitted(nullptr)) return;
    (new RowsLink(*this, pane, false))->addMenuItem(label());
    if (tableButton) (new RowsLink(*this, pane, true))->addButton(label(), nullptr);
}

void SContextMenu::activate(void* record, const Views* views, IWindow* window) {
    const Reference<IObject> source = static_cast<IObject*>(record);
    const Reference<IWindow> asking = window;
    if (followLink(*this, source, views) && closeSource && asking && asking->isRealized())
        asking->getTopParent()->destroy();
}
