/*
 * Keeps a value in step with a combo box, and holds on to a restored value while it has no name.
 * load begins that wait by listening to the choices, and stopWaiting ends it when the name
 * arrives, a named value is picked or the selector is closed.
 */
#include "ui/tablepane/selector.h"

#include "api/message/member.h"
#include "base/listeners.h"
#include "wtk/edit/icombobox.h"
#include "wtk/persist/settingsrecord.h"

static constexpr const char* valueKey = "sel";

Selector::Selector(IEnum* choices, EventListener* changed)
    : choices(choices), combo(createComboBox(choices, false)), changed(changed) {
    combo->setSorted(true);
    combo->setTrackValueWidths(true);
    combo->addChangeListener(comboListener);
}

Selector::~Selector() { close(); }

void Selector::close() {
    // Clearing `changed` also marks the selector as closed, so the destructor may call this again.
    if (!std::exchange(changed, nullptr)) return;
    combo->removeChangeListener(comboListener);
    stopWaiting();
}

IWindow* Selector::getWindow() const { return combo; }

bool Selector::hasNamedValue() const {
    unsigned chosen;
    return combo->getValue(&chosen);
}

void Selector::selectFirst() { combo->selectFirst(); }

void Selector::onChosen(IEvent* event) {
    // Without a named choice the value falls to 0, except during a wait, when the restored value
    // must survive.
    if (combo->getValue(&value))
        stopWaiting();
    else if (!awaited)
        value = 0;
    tell(changed, event);
}

// Across runs

void Selector::load(IMessage* record) {
    unsigned saved;
    if (!choices || !fromRaw(record->get(valueKey), &saved)) return;
    stopWaiting();
    if (!choices->name(saved, nullptr)) {
        awaited = choices->getEventSource();
        if (!awaited) return; // the choices never change, so the value will never get a name
        // This comes before setValue below, so that the combo box doesn't replace the nameless
        // value with its first choice.
        combo->setFallbackToFirst(false);
        awaited->addListener(waitListener);
    }
    value = saved;
    combo->setValue(saved);
}

void Selector::save(IMessage* record) const {
    if (hasNamedValue()) record->set(valueKey, packData(value));
}

void Selector::onChoicesChanged(IEvent* event) {
    if (choices->name(value, nullptr)) stopWaiting();
    tell(changed, event);
}

void Selector::stopWaiting() {
    if (const Reference<IEventSource> source = std::exchange(awaited, nullptr))
        source->removeListener(waitListener);
    combo->setFallbackToFirst(true);
}
