#pragma once

#include "ui/objwin/fieldviews.h"

class ITabPane;
struct member;

// The value that chooses a deck's page.
class ValueSource : public IBase {
public:
    virtual void addListener(EventListener* listener) = 0;
    virtual void removeListener(EventListener* listener) = 0;
    virtual const void* getValue() = 0; // null: there is none, and so no page
    virtual EditNumber getLastEdit() { return noEdit; }
};

ValueSource* createViewValueSource(IView* selector);
ValueSource* createMemberValueSource(IObject* object, const member& field); // of 4 bytes

// With a tab strip, the deck lies on the page of that index.
DeckView* createDeckView(IObject* object, ValueSource* source, ITabPane* tabsOrNull, int tabIndex);
