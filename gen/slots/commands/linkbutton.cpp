#include "gen/slots/commands/linkbutton.h"

#include "api/object/iobject.h"
#include "gen/slots/kit/neighbours.h"
#include "gen/slots/kit/passiveview.h"
#include "gen/type/views.h"
#include "ui/objwin/iobjectpane.h"

namespace {

class ButtonView : public PassiveView {
public:
    explicit ButtonView(const ButtonSwitches& button) : button(button) {}

    void enable() override {
        if (++enablings == 0) button.setEnabled(true);
    }
    void disable() override {
        if (--enablings == -1) button.setEnabled(false);
    }
    bool isActive() override { return enablings >= 0; }

private:
    void setShown(bool shown) override { button.setVisible(shown); }

    const ButtonSwitches button;
    int enablings = 0;
};

// Only the views whose edits the links read. With all views, a toolbar's button would hold the toolbar's own
// view, and the toolbar would never be freed.
Views editedViewsOf(SContextMenu& entry, const Views& all) {
    Views edited(unsigned(all.end() - all.begin()));
    for (const SContextMenu::Link& link : entry.links) {
        if (!link.useEdited) continue;
        const Slot* from = &slotNamed(entry.master, link.from, "scontextMenu");
        edited.add(from, all.find(from));
    }
    return edited;
}

} // namespace

EventListener* createLinkListener(SContextMenu& entry, void* record, const Views& views, IWindow* window) {
    const Reference<IObject> object = static_cast<IObject*>(record);
    return bindFunction([&entry, object, edited = editedViewsOf(entry, views), window](IEvent*) {
        const Views kept = edited; // the link may close this very window
        entry.activate(object, &kept, window);
    });
}

void addButtonView(SContextMenu& entry, IObjectPane* pane, Views& views, const ButtonSwitches& button) {
    IView* view = new ButtonView(button);
    views.add(&entry, view);
    pane->addView(entry.name, view, "");
}
