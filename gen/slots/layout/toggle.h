#pragma once

#include "gen/type/slot.h"

// A button of a form that cycles through some states, and is labelled with the next state. The state is no
// field of the object: it is the value of a view, which conditions and decks can follow, and is saved with
// the window under the toggle's name.
class SToggle : public Slot {
public:
    SToggle& add(const char* stateName);

    void realize(SlotMaster*) override { formPart = FormPart::button; }
    void addView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;

    // The id of the first state's button, from which the other states count on; 0: the window chooses the
    // ids.
    unsigned firstButtonId = 0;

private:
    vector<const char*> states;
};

SToggle& stoggle(const char* name);
