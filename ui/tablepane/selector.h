#pragma once

#include "base/eventlistener.h"
#include "base/ienum.h"

class IComboBox;
class IMessage;
class IWindow;

// A choice in the row above a table, which comes back with the window. A saved value may be one that the
// router has yet to name: it then stays chosen, without a name, until the router does or the user picks
// another.
class Selector : public IBase {
public:
    Selector(IEnum* choices, EventListener* changed);
    ~Selector() override;
    void close(); // tells no more

    IWindow* getWindow() const;
    IEnum* getChoices() const { return choices; }
    unsigned getValue() const { return value; } // 0 when there is nothing to choose
    bool hasNamedValue() const;
    void selectFirst();

    void load(IMessage* record);
    void save(IMessage* record) const;

private:
    void stopWaiting();
    void onChosen(IEvent* event);
    void onChoicesChanged(IEvent* event);

    const Reference<IEnum> choices;
    const Reference<IComboBox> combo;
    const Reference<EventListener> comboListener = bindMember(this, &Selector::onChosen);
    const Reference<EventListener> waitListener = bindMember(this, &Selector::onChoicesChanged);
    Reference<EventListener> changed;
    Reference<IEventSource> awaited; // of the choices, while the value has no name
    unsigned value = 0;
};
