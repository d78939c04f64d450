#include "gen/slots/commands/linkconverters.h"

#include "api/object/iobject.h"
#include "base/iconvertor.h"

// The slot's value as a T. A slot that holds another type is a wrong declaration.
template<class T> static T& valueOf(Slot* slot, void* record) {
    T* value = slot && record ? memberPtr<T>(record, slot->getMbr()) : nullptr;
    if (!value) refuseDeclaration({"a link's converter doesn't fit the slot <", slot ? slot->name : "", ">"});
    return *value;
}

static unsigned entryOf(Slot* list, void* record, unsigned place) {
    const auto& numbers = valueOf<vector<unsigned>>(list, record);
    return place < numbers.size() ? numbers[place] : 0;
}

static bool carryID(IObject* source, Slot* to, void* target) {
    if (!source || !source->hasID()) return false;
    valueOf<unsigned>(to, target) = source->getID();
    return true;
}

static bool carryText(Slot* from, void* source, Slot* to, void* target) {
    IConvertor* printer = from->getConvertor();
    IConvertor* reader = to->getConvertor();
    if (!source || !printer || !reader) refuseDeclaration({"the link to <", to->name, "> has no text"});
    const string text = printer->toString(from->shownIn(source));
    if (!reader->isValid(text)) return false;
    reader->parse(to->shownIn(target), text);
    return true;
}

bool carryPlainly(Slot* from, void* source, Slot* to, void* target) {
    return from ? carryText(from, source, to, target) : carryID(static_cast<IObject*>(source), to, target);
}

void conv_default(Slot* from, void* source, Slot* to, void* target) {
    carryPlainly(from, source, to, target);
}

void conv_u32_u32(Slot* from, void* source, Slot* to, void* target) {
    valueOf<unsigned>(to, target) = valueOf<unsigned>(from, source);
}

void conv_u32_network(Slot* from, void* source, Slot* to, void* target) {
    const unsigned address = valueOf<unsigned>(from, source);
    valueOf<NumberPair>(to, target) = {address, address ? 0xFFFFFFFF : 0};
}

void conv_id_str(Slot*, void* source, Slot* to, void* target) {
    valueOf<string>(to, target) = source ? static_cast<IObject*>(source)->toString() : string();
}

void conv_u32vector_u32(Slot* from, void* source, Slot* to, void* target) {
    valueOf<unsigned>(to, target) = entryOf(from, source, 0);
}

void conv_u32vector_u32pair(Slot* from, void* source, Slot* to, void* target) {
    valueOf<NumberPair>(to, target) = {entryOf(from, source, 0), entryOf(from, source, 1)};
}
