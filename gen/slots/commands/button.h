#pragma once

#include "gen/type/slot.h"

// Slots through which a menu runs code of its own.

// A button that calls a function with the event of its click. Without a function it is a gap between the
// buttons of a form.
class SButton : public Slot {
public:
    void realize(SlotMaster*) override { formPart = inTable ? FormPart::none : FormPart::button; }
    void addView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;
    void addColumn(ITablePane* pane) override;

    void (*function)(void* event) = nullptr;
    bool inTable = false; // the button stands above the table, not in the form
    int buttonId = 0;     // its place among the form's buttons; 0: the window chooses the next
};

SButton& sbutton(const char* name = nullptr, void (*function)(void* event) = nullptr);

Slot& scustom(void (*hook)(ITablePane* pane)); // the hook runs whenever a table of the type is being filled
