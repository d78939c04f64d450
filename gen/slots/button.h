#pragma once

#include "gen/type/slot.h"

// Where a menu brings code of its own.

// A button that calls a function with the event of its click. Without a function it is a gap between the
// buttons of a form.
class SButton : public Slot {
public:
    void addView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;
    void addColumn(ITablePane* pane) override;

    void (*function)(void* event) = nullptr;
    bool inTable = false; // in place of the form
    int buttonId = 0;     // its place among the form's buttons; 0: the next
};

SButton& sbutton(const char* name = nullptr, void (*function)(void* event) = nullptr);

Slot& scustom(void (*hook)(ITablePane* pane)); // is called for each table of the type, while that is filled
