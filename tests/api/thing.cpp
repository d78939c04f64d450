#include "tests/api/thing.h"

void* Thing::make(const nv::message& message) {
    IObject* object = new Thing;
    object->unpack(message);
    return object;
}

IPacker* Thing::getPacker() {
    static Reference<IPacker> packer;
    if (packer) return packer;
    packer = createPacker();
    packer->add(createStringField(memberOf(this, name), nameField), 0);
    packer->add(createU32Field(memberOf(this, speed), speedField), 0);
    packer->add(createU32Field(memberOf(this, parent), parentField), 0);
    packer->add(createInvBoolField(memberOf(this, enabled), nv::bool_id(STD_DISABLED)), enabledAttribute);
    packer->add(createBoolField(memberOf(this, dynamic), nv::bool_id(STD_DYNAMIC)), dynamicAttribute);
    packer->add(createBoolField(memberOf(this, invalid), nv::bool_id(STD_INACTIVE)), invalidAttribute);
    packer->add(createStringField(memberOf(this, comment), nv::string_id(STD_DESCR)), commentAttribute);
    return packer;
}

nv::message thing(const string& name, unsigned id, unsigned nextID) {
    nv::message message;
    message.setString(nameField.tag(), name);
    if (id != noID) message.setU32(STD_ID, id);
    if (nextID != noID) message.setU32(STD_NEXTID, nextID);
    return message;
}

nv::message dead(unsigned id) {
    nv::message message;
    message.setU32(STD_ID, id);
    message.setU32(STD_DEAD, 1);
    return message;
}

nv::message page(std::initializer_list<nv::message> things) {
    vector<nv::bytes> flat;
    for (auto& thing : things) {
        flat.push_back({});
        thing.flatten(flat.back());
    }
    nv::message page;
    page.setMessageArray(STD_OBJS, flat);
    return page;
}

void Diary::write(IEvent* event) {
    auto* change = dynamic_cast<IEnumEvent*>(event);
    const unsigned value = change->getValue();
    char line[20];
    snprintf(line, sizeof line, value == noID ? "%c" : "%c%u", "+~->=!"[change->getType()],
             change -> getType() == IEnumEvent::Failed ? value & 0xfff : value);
    text += string(line) + (change->isMore() ? ". " : " ");
}
