#include "gen/type/csetup.h"

#include "api/owners/isetupmanager.h"
#include "gen/type/formcheck.h"
#include "gen/type/views.h"
#include "ui/objwin/windows.h"

CSetup& csetup(const char* name) { return declareType<CSetup>(name); }

CSetup::CSetup() = default;
CSetup::~CSetup() = default;

void CSetup::realize() {
    check(routerPath);
    titleAfterType();
    CType::realize();
    checkForm(FormWindow::wizard, {this});
    manager = createSetupManagerFor(create(), routerPath);
}

IObject* CSetup::getObject(bool) { return manager ? manager->getObject() : nullptr; }

void CSetup::fillTable(ITablePane* pane) { addOpenButton(pane); }

IBase* CSetup::open(bool embedded) { return createWindow(getObject(embedded), embedded); }

IBase* CSetup::createWindow(IObject* record, bool) {
    IObjectPane* window = createSetupWindow(manager.get());
    addViews(window, record, false);
    window->reload();
    return window;
}
