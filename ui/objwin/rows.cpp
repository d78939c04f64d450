#include "ui/objwin/rows.h"

#include "base/check.h"
#include "wtk/panes/fieldpane.h"
#include "wtk/widget/label.h"
#include "wtk/widget/separator.h"

FieldPane* createPage(int margin) {
    FieldPane* page = createFieldPane();
    page->setMargins({margin, margin, margin, margin});
    return page;
}

void addRow(FieldPane* page, IView* view, const string& unit) {
    const Reference<IWindow> label = view->getLabel();
    const Reference<IWindow> field = view->createWidgets(label);
    if (!label && !field) return;
    check(page);
    if (field)
        page->addRowAfter(label, field, unit.empty() ? nullptr : createLabel(unit), nullptr);
    else
        page->addWideRowAfter(label, nullptr);
}

void addSeparatorRow(FieldPane* page) {
    check(page);
    page->addWideRowAfter(createSeparator(false), nullptr);
}

void ShowCount::show(IWindow* window) {
    if (++count == 1) window->setVisible(true);
}

void ShowCount::hide(IWindow* window) {
    if (--count == 0) window->setVisible(false);
}
