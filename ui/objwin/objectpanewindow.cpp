#include "ui/objwin/objectpanewindow.h"

#include "base/eventlistener.h"
#include "base/iconvertor.h"
#include "values/convertors/text.h"

// The defaults, for windows that have no place for these things. A convertor or listener arrives with a count
// of 0, so it is taken into a Reference here to free it.

void ObjectPaneWindow::setTitleView(const char*, IView*, const string&) {}

void ObjectPaneWindow::addStatusText(void* value) {
    constexpr unsigned anyLength = 0xFFFFFFFF;
    addStatusField(value, textConvertor(0, anyLength), false, 0);
}

void ObjectPaneWindow::addStatusField(void*, IConvertor* convertor, bool, int) {
    const Reference<IConvertor> dropped = convertor;
}

int ObjectPaneWindow::addButton(EventListener* listener, const string&, int) {
    const Reference<EventListener> dropped = listener;
    return 0;
}

void ObjectPaneWindow::setButtonEnabled(int, bool) {}

void ObjectPaneWindow::setButtonVisible(int, bool) {}
