#include "gen/type/cdoit.h"

#include "api/object/iobject.h"
#include "api/owners/isingleowner.h"
#include "gen/type/formcheck.h"
#include "gen/type/question.h"
#include "gen/type/views.h"
#include "ui/objwin/windows.h"

CDoit& cdoit(const char* name) { return declareType<CDoit>(name); }

CDoit::CDoit() = default;
CDoit::~CDoit() = default;

void CDoit::realize() {
    titleAfterType();
    CType::realize();
    checkForm(FormWindow::command, {this});
}

void CDoit::init() {
    check(routerPath);
    owner = createDoitOwner(create(), routerPath, command);
    if (errorTitle) owner->setTitle(errorTitle);
    if (question) owner->setLabel(question);
}

IObject* CDoit::getObject(bool) { return owner ? owner->getObject() : nullptr; }

string CDoit::getSubtype(IObject*) { return "doit" + toRaw(command); }

void CDoit::fillTable(ITablePane* pane) { addOpenButton(pane); }

void CDoit::run() {
    if (!owner) return;
    if (beforeRun) beforeRun();
    owner->run(nullptr);
}

IBase* CDoit::open(bool embedded) {
    IObject* arguments = getObject(embedded);
    if (!arguments) return nullptr;
    if (!slots.empty()) return createWindow(arguments, embedded);
    askFirst(arguments->getName(), textOf(question), [this](bool yes) {
        if (yes) run();
    });
    return nullptr;
}

IBase* CDoit::createWindow(IObject* record, bool) {
    if (resetOnOpen) record->setToDefaults();
    ObjectPaneWindow* window =
        createDoitWindow(record, textOf(typeName), paneColumns, textOf(buttonText), textOf(question));
    addViews(window, record, false);
    window->reload();
    return window;
}
