#pragma once

#include "gen/type/layout.h"
#include "gen/type/slot.h"

namespace nv {
class message;
}

// The slots of a list's element, or of a union's alternative, don't belong to the type: the list or the union
// realizes them itself, and moves their fields to and from messages.

// The slots whose fields are packed and unpacked together: those of one element, or of one alternative.
class InnerFields {
public:
    void add(Slot* slot, bool sent);
    void unpack(const nv::message& message, void* record) const;
    void pack(nv::message& message, void* record) const;

private:
    vector<Slot*> loaded, stored;
};

// Realizes a list's element slot and all its children at once, and places them in `layout`. With null
// `fields` the slots need no binders.
void realizeInElement(Slot& element, const Slot& list, RecordLayout& layout, InnerFields* fields);
// The same for a union's alternative, whose members are placed by `outer`, the master of the union itself.
void realizeBeside(Slot& inner, const Slot& holder, SlotMaster& outer, InnerFields& fields);
