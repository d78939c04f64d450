#pragma once

#include "gen/type/slot.h"

// A button of a form that goes round some states, and always names the next. The state is no field of the
// object: it is the value of a view, which conditions and decks can follow, and is saved with the window
// under the toggle's name.
class SToggle : public Slot {
public:
    SToggle& add(const char* stateName);

    void addView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;

    unsigned firstButtonId = 0; // the others follow it; 0: the window numbers them

private:
    vector<const char*> states;
};

SToggle& stoggle(const char* name);
