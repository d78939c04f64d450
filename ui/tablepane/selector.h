#pragma once

#include "base/eventlistener.h"
#include "base/ienum.h"

class IComboBox;
class IMessage;
class IWindow;

// A combo box in the row above a table, whose choice is saved and restored with the window. The router may
// not yet have named a restored value: the value then stays chosen, without a name, until its name arrives or
// the user picks another value.
class Selector : public IBase {
public:
    Selector(IEnum* choices, EventListener* changed);
    ~Selector() override;
    void close(); // `changed` is not called after this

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
    Reference<IEventSource> awaited; // the choices' event source, while the value has no name
    unsigned value = 0;
};
