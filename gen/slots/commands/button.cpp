#include "gen/slots/commands/button.h"

#include "base/eventlistener.h"
#include "ui/objwin/objectpanewindow.h"
#include "ui/tablepane/itablepane.h"

static EventListener* listenerOf(void (*function)(void*)) {
    return function ? bindFunction([=](IEvent* event) { function(event); }) : nullptr;
}

SButton& sbutton(const char* name, void (*function)(void*)) {
    auto& button = declareSlot<SButton>(name);
    button.function = function;
    return button;
}

void SButton::addView(IObjectPane* pane, void*, bool, Views&) {
    if (inTable) return;
    auto* window = castTo<ObjectPaneWindow>(pane);
    if (!window) return; // see checkForm
    window->addButton(listenerOf(function), label(), buttonId);
}

void SButton::addColumn(ITablePane* pane) {
    if (inTable && function) pane->addButton(listenerOf(function), label(), nullptr);
}

namespace {

class SCustom : public Slot {
public:
    explicit SCustom(void (*hook)(ITablePane*)) : hook(hook) {}

    void addColumn(ITablePane* pane) override {
        if (hook) hook(pane);
    }

private:
    void (*const hook)(ITablePane*);
};

} // namespace

Slot& scustom(void (*hook)(ITablePane*)) { return declare<SCustom>(hook); }
