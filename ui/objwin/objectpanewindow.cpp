#include "ui/objwin/objectpanewindow.h"

#include "base/eventlistener.h"
#include "base/iconvertor.h"
#include "values/convertors/text.h"

// What a window has no room for comes with a count of 0, and goes here.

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
