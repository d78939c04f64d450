#pragma once

#include "gen/type/layout.h"
#include "gen/type/slot.h"

namespace nv {
class message;
}

// The slots of a list's element, or of a union's alternative, are no slots of the type: whoever holds them
// realizes them, and moves their fields.

// The slots that travel together.
class InnerFields {
public:
    void add(Slot* slot, bool sent);
    void unpack(const nv::message& message, void* record) const;
    void pack(nv::message& message, void* record) const;

private:
    vector<Slot*> loaded, stored;
};

// Realizes one slot and, at once, all within it. Without `fields` they need no binders.
void realizeInElement(Slot& element, const Slot& list, RecordLayout& layout, InnerFields* fields);
// The same with members among those of the holder's own master.
void realizeBeside(Slot& inner, const Slot& holder, SlotMaster& outer, InnerFields& fields);
