/*
 * Turns router messages into Host objects through one packer that ties each member to its message
 * id, and gives a host its window, noting in lastOpened which host was asked last.
 */
#include "tests/ui/tablepane/host.h"

#include "wtk/winmgr/mdipane.h"

namespace hosts {

void* Host::make(const nv::message& message) {
    IObject* host = new Host;
    host->unpack(message);
    return host;
}

IPacker* Host::getPacker() {
    static Reference<IPacker> packer;
    if (packer) return packer;
    packer = createPacker();
    packer->add(createStringField(field(&Host::name), nv::string_id(1)), 0);
    packer->add(createU32Field(field(&Host::load), nv::u32_id(2)), 0);
    packer->add(createU32Field(field(&Host::zone), nv::u32_id(3)), 0);
    packer->add(createU32Field(field(&Host::kind), nv::u32_id(4)), 0);
    packer->add(createU32PairField(field(&Host::network), nv::u32_id(5), nv::u32_id(6)), 0);
    packer->add(createStringField(field(&Host::password), nv::string_id(7)), 0);
    packer->add(createU32ArrayField(field(&Host::signal), nv::u32_array_id(8)), 0);
    // The message says "disabled" where the member says "enabled", so the value is turned round:
    // true under STD_DISABLED makes enabled false.
    packer->add(createInvBoolField(field(&Host::enabled), nv::bool_id(STD_DISABLED)), enabledAttribute);
    packer->add(createBoolField(field(&Host::dynamic), nv::bool_id(STD_DYNAMIC)), dynamicAttribute);
    packer->add(createStringField(field(&Host::comment), nv::string_id(STD_DESCR)), commentAttribute);
    return packer;
}

IBase* Host::createWindow() {
    // The reference keeps the host alive after its window is destroyed.
    lastOpened = this;
    return createMDIPane("Host " + name, nullptr, 0, 0);
}

} // namespace hosts
