#pragma once

#include "ui/objwin/fieldviews.h"

class ITabPane;
struct member;

// The value that chooses a deck's page.
class ValueSource : public IBase {
public:
    virtual void addListener(EventListener* listener) = 0;
    virtual void removeListener(EventListener* listener) = 0;
    virtual const void* getValue() = 0; // null: no value, so no page is shown
    virtual EditNumber getLastEdit() { return noEdit; }
    virtual const void* getToldValue() { return getValue(); } // without the user's edit
};

ValueSource* createViewValueSource(IView* selector);
ValueSource* createMemberValueSource(IObject* object, const member& field); // the field must have 4 bytes

// If `tabsOrNull` is given, the deck lies on the tab `tabIndex`, and hides that tab while no case applies.
DeckView* createDeckView(IObject* object, ValueSource* source, ITabPane* tabsOrNull, int tabIndex);
