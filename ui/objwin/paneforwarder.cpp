#include "ui/objwin/paneforwarder.h"

void PaneForwarder::setMargins(const Insets& margins) { getInnerPane()->setMargins(margins); }
void PaneForwarder::addView(const char* name, IView* view, const string& unit) {
    getInnerPane()->addView(name, view, unit);
}
void PaneForwarder::addConditionalView(IView* view, ViewCondition* condition, const string& unit) {
    getInnerPane()->addConditionalView(view, condition, unit);
}
void PaneForwarder::registerView(const char* name, IView* view) { getInnerPane()->registerView(name, view); }
void PaneForwarder::addSeparator() { getInnerPane()->addSeparator(); }
void PaneForwarder::addWide(IWindow* widget) { getInnerPane()->addWide(widget); }
void PaneForwarder::addPersistent(IPersistent* part) { getInnerPane()->addPersistent(part); }
IView* PaneForwarder::findView(const char* name) { return getInnerPane()->findView(name); }
ViewCondition* PaneForwarder::createCondition(bool hide) { return getInnerPane()->createCondition(hide); }
IObject* PaneForwarder::setObject(IObject* object) { return getInnerPane()->setObject(object); }
IObject* PaneForwarder::attachObject(IObject* object, const unsigned* path, unsigned command) {
    return getInnerPane()->attachObject(object, path, command);
}
bool PaneForwarder::isModified() { return getInnerPane()->isModified(); }
void PaneForwarder::reload() { getInnerPane()->reload(); }
void PaneForwarder::update() { getInnerPane()->update(); }
bool PaneForwarder::apply(bool showErrors) { return getInnerPane()->apply(showErrors); }
bool PaneForwarder::waitForValidation(EventListener* listener) {
    return getInnerPane()->waitForValidation(listener);
}
void PaneForwarder::cancelValidation() { getInnerPane()->cancelValidation(); }
void PaneForwarder::addTab(const string& title, IBase* page) { getInnerPane()->addTab(title, page); }
void PaneForwarder::newTab(const string& title, unsigned order) { getInnerPane()->newTab(title, order); }
void PaneForwarder::useTab(const string& title) { getInnerPane()->useTab(title); }
void PaneForwarder::selectTab(int index) { getInnerPane()->selectTab(index); }
void PaneForwarder::newGridCell() { getInnerPane()->newGridCell(); }
DeckView* PaneForwarder::addDeck(IView* selector) { return getInnerPane()->addDeck(selector); }
DeckView* PaneForwarder::addDeck(IObject* object, const member& field) {
    return getInnerPane()->addDeck(object, field);
}
DeckView* PaneForwarder::addDeckTab(const string& title, IView* selector) {
    return getInnerPane()->addDeckTab(title, selector);
}
DeckView* PaneForwarder::addDeckTab(const string& title, IObject* object, const member& field) {
    return getInnerPane()->addDeckTab(title, object, field);
}
ObjectGrid* PaneForwarder::addGrid(const string& title, unsigned columns) {
    return getInnerPane()->addGrid(title, columns);
}
CollapsibleSection* PaneForwarder::addSection(const string& title, bool* expanded) {
    return getInnerPane()->addSection(title, expanded);
}
void PaneForwarder::setDeck(DeckView* deck) { getInnerPane()->setDeck(deck); }
