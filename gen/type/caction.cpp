#include "gen/type/caction.h"

#include "api/object/iobject.h"
#include "api/owners/iobjectaction.h"
#include "base/client.h"
#include "gen/type/formcheck.h"
#include "gen/type/views.h"
#include "ui/objwin/windows.h"

CAction& caction(const char* name) { return declareType<CAction>(name); }

CAction::CAction() : replyType(&ctype()) {}
CAction::~CAction() = default;

void CAction::realize() {
    titleAfterType();
    CType::realize();
    replyType->readOnly = true;
    replyType->routerPath = routerPath;
    replyType->realize();
    checkForm(FormWindow::action, {this, replyType});
    if (!stampSlotName) return;
    stampSlot = replyType->slot(stampSlotName);
    check(stampSlot && stampSlot->size == sizeof(unsigned));
}

void CAction::init() { action = createAction(); }

IObjectAction* CAction::createAction() {
    check(routerPath);
    IObjectAction* made = createObjectAction(create(), replyType->create(), routerPath);
    made->setPollPeriod(pollPeriod);
    made->setStartCommand(startCommand, true);
    made->setPollCommand(pollCommand, true);
    made->setCancelCommand(cancelCommand, true);
    return made;
}

IObject* CAction::getObject(bool) { return action ? action->getArguments() : nullptr; }

void CAction::fillTable(ITablePane* pane) { addOpenButton(pane); }

IBase* CAction::open(bool) { return createWindow(action); }

IBase* CAction::createWindow(IObject*, bool) { return createWindow(action); }

IBase* CAction::createWindow(IObjectAction* shown) {
    if (!shown) return nullptr;
    const Reference<IObject> answer = shown->getObject();
    auto stamp = [answer, slot = stampSlot](IEvent* event) {
        if (!binding::expect<IObjectEvent>(event)->isFailed())
            slot->valueIn<unsigned>(answer.get()) = getUptime();
    };
    auto forget = [answer](IEvent*) { answer->setToDefaults(); };
    ObjectPaneWindow* window =
        createActionWindow(shown, IObjectPane::plainLayout, true, stampSlot ? bindFunction(stamp) : nullptr,
                           bindFunction(forget), windowFlag);
    addViews(window, shown->getArguments(), false);

    answer->setToDefaults();
    window->setObject(answer);
    replyType->addViews(window, answer, true);
    window->reload();
    return window;
}
