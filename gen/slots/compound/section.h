#pragma once

#include "api/message/identifiers.h"
#include "gen/type/citem.h"

// A section of a form: an object inside the object, with slots and conditions of its own. With an id, the
// section's fields travel in a nested message; without an id, among the fields of the outer object.
//
// While the section's condition hides it, nothing in it is checked or stored: its values go back to the
// router as they came.
class SMessage : public Slot {
public:
    SMessage& id(nv::message_id field);
    SMessage& add(Slot& slot);
    SMessage& add(SlotCondition& condition);

    void realize(SlotMaster* master) override;
    void ctor(void* record) override;
    void dtor(void* record) override;
    void copy(void* toRecord, const void* fromRecord) override;
    void* remap(void* record) override; // the section's object
    void addView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) override;

    CItem* const nestedType = &citem(""); // holds the section's slots and conditions
};

SMessage& smessage();
