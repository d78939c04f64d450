#include "gen/slots/single/address.h"

#include <cstddef>

#include "gen/holders/cenum.h"
#include "gen/holders/path.h"
#include "ui/tablepane/itablepane.h"
#include "ui/view/views.h"
#include "values/convertors/addresses.h"
#include "values/convertors/choices.h"
#include "values/convertors/networks.h"
#include "values/convertors/wrappers.h"
#include "values/filters/filters.h"

static nv::u32_id asNumber(nv::be32_id field) { return nv::u32_id(field.number); }

SIPAddress& SIPAddress::id(nv::be32_id field) {
    return bound(*this, createU32Field(getMbr(), asNumber(field)));
}
IConvertor* SIPAddress::createConvertor() { return ipConvertor(zeroAllowed); }
IFilter* SIPAddress::createFilterFor(IEnum*) { return ipAddressFilter(getMbr()); }

IView* SIPAddress::createView(void* record, bool readOnlyWindow) {
    if (hidden || !isEditable(readOnlyWindow)) return ATextSlot::createView(record, readOnlyWindow);
    return withDefault(ipAddressView(label(), memberIn(record), getConvertor()), record);
}

SNetmask& SNetmask::id(nv::be32_id field) { return bound(*this, createU32Field(getMbr(), asNumber(field))); }
IConvertor* SNetmask::createConvertor() { return netmaskConvertor(true); }

SIPAddressAndPort& SIPAddressAndPort::id(nv::be32_id address, nv::u32_id port) {
    return bound(*this, createU32PairField(getMbr(), asNumber(address), port));
}

IConvertor* SIPAddressAndPort::createConvertor() { return flowConvertor(); }
IFilter* SIPAddressAndPort::createFilterFor(IEnum*) {
    return ipAddressFilter({offset, mbr_type<unsigned>()});
}

void SIPAddressAndPort::addColumn(ITablePane* pane) {
    Slot::addColumn(pane);
    const member port(offset + offsetof(NumberPair, second), mbr_type<unsigned>());
    pane->insertColumn(string(label()) + "/Port", numberFilter(port, 10, nullptr));
}

SNetwork& SNetwork::id(nv::be32_id address, nv::be32_id mask) {
    return bound(*this, createU32PairField(getMbr(), asNumber(address), asNumber(mask)));
}

IConvertor* SNetwork::createConvertor() {
    return rangeMode ? ipRangeConvertor(zeroAllowed) : networkConvertor(zeroAllowed, strict);
}

IFilter* SNetwork::createFilterFor(IEnum*) {
    return rangeMode ? networkFilter(getMbr())
                     : networkEnumFilter(getMbr(), fieldFilter ? binder.get() : nullptr);
}

IView* SNetwork::createView(void* record, bool readOnlyWindow) {
    if (hidden || !rangeMode || !isEditable(readOnlyWindow))
        return ATextSlot::createView(record, readOnlyWindow);
    constexpr unsigned twoAddresses = 16; // wide enough for both: a range cut off would read as a shorter one
    return ipAddressView(label(), memberIn(record), getConvertor(), twoAddresses);
}

SIPAddress& sipAddress(const char* name) { return declareSlot<SIPAddress>(name); }
SNetmask& snetmask(const char* name) { return declareSlot<SNetmask>(name); }
SIPAddressAndPort& sipAddressAndPort(const char* name) { return declareSlot<SIPAddressAndPort>(name); }
SNetwork& snetwork(const char* name) { return declareSlot<SNetwork>(name); }

SIP6Address& SIP6Address::id(nv::addr6_id field) { return bound(*this, createAddr6Field(getMbr(), field)); }
IConvertor* SIP6Address::createConvertor() { return ip6Convertor(zeroAllowed); }

SIP6ZonedAddress& SIP6ZonedAddress::id(nv::addr6_id address, nv::u32_id zone) {
    return bound(*this, createZonedAddr6Field(getMbr(), address, zone));
}

IConvertor* SIP6ZonedAddress::createConvertor() {
    static CEnum* const interfaces = cenum(path(20, 0));
    const member address(0, mbr_type<IP6Address>()),
        zone(offsetof(IP6ZonedAddress, zone), mbr_type<unsigned>());
    return doubleFieldConvertor(address, ip6Convertor(zeroAllowed), zone,
                                blankConvertor(enumConvertor(interfaces->getLasting(), 0, false)), "%");
}

SNetwork6& SNetwork6::id(nv::addr6_id address, nv::u32_id prefix) {
    return bound(*this, createNetwork6Field(getMbr(), address, prefix));
}

IConvertor* SNetwork6::createConvertor() { return network6Convertor(zeroAllowed, strict); }

SIP6Address& sip6Address(const char* name) { return declareSlot<SIP6Address>(name); }
SIP6ZonedAddress& sip6ZonedAddress(const char* name) { return declareSlot<SIP6ZonedAddress>(name); }
SNetwork6& snetwork6(const char* name) { return declareSlot<SNetwork6>(name); }
