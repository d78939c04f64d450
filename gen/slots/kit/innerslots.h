#pragma once

#include "gen/slots/kit/binder.h"
#include "gen/type/layout.h"
#include "gen/type/slot.h"

// The slots of a list's element, or of a union's alternative, don't belong to the type: the list or the union
// realizes them itself, and moves their fields to and from messages.

// The slots whose fields are packed and unpacked together: those of one element, or of one alternative.
class InnerFields {
public:
    void add(Slot* slot, bool sent);
    void unpack(const nv::message& message, void* record) const;
    void packParts(nv::message& message, void* record, const PackPart& packPart) const;

    // The router keeps no password for an alternative that isn't in use. Call this for each such alternative:
    // once it is chosen again, its passwords are sent.
    void forgetPasswords(void* record) const;
    void findPasswords(); // call this when all slots have been realized

private:
    vector<Slot*> loaded, stored, passwords;
};

// Realizes a list's element slot and all its children at once, and places them in `layout`. With null
// `fields` the slots need no binders.
void realizeInElement(Slot& element, const Slot& list, RecordLayout& layout, InnerFields* fields);
// The same for a union's alternative, whose members are placed by `outer`, the master of the union itself.
void realizeBeside(Slot& inner, const Slot& holder, SlotMaster& outer, InnerFields& fields);
