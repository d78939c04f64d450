#pragma once

#include "base/address.h"
#include "gen/slots/kit/valueslot.h"

// IP addresses and networks. IPv4 values are in network byte order, and so are their defaults: def(ip4(10, 0,
// 0, 1)). Where `zeroAllowed` is false, the editor refuses an address of all zeros.

constexpr unsigned ip4(unsigned char a, unsigned char b, unsigned char c, unsigned char d) {
    return ip4Swapped(unsigned(a) << 24 | b << 16 | c << 8 | d);
}

// An IPv4 address. Its editor also takes a host name.
class SIPAddress : public AValueSlot<unsigned> {
public:
    SIPAddress& id(nv::be32_id field);
    void setDefault(unsigned address) { def = address; }

    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;
    using ATextSlot::createView;
    IView* createView(void* record, bool readOnlyWindow) override;
    int getFieldWidth() override { return 8; }

    unsigned def = 0;
    bool zeroAllowed = true;

protected:
    unsigned initial() override { return def; }
};

class SNetmask : public AValueSlot<unsigned> {
public:
    SNetmask& id(nv::be32_id field);
    void setDefault(unsigned mask) { def = mask; }

    IConvertor* createConvertor() override;

    unsigned def = 0;

protected:
    unsigned initial() override { return def; }
};

// "10.0.0.1:80"; only shown, never edited. Tables have one filter for the address and another for the port.
class SIPAddressAndPort : public AValueSlot<NumberPair> {
public:
    SIPAddressAndPort& id(nv::be32_id address, nv::u32_id port);
    void setDefault(unsigned address, unsigned port) { defAddress = address, defPort = port; }

    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;
    void addColumn(ITablePane* pane) override;
    int getFieldWidth() override { return 11; }

    unsigned defAddress = 0, defPort = 0;

protected:
    NumberPair initial() override { return {defAddress, defPort}; }
};

class SNetwork : public AValueSlot<NumberPair> {
public:
    SNetwork& id(nv::be32_id address, nv::be32_id mask);
    void setDefault(unsigned address, unsigned mask) { defAddress = address, defMask = mask; }

    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;
    using ATextSlot::createView;
    IView* createView(void* record, bool readOnlyWindow) override;
    int getFieldWidth() override { return rangeMode ? 10 : 5; }

    bool zeroAllowed = true;
    bool strict = true;     // an address with bits outside its mask is refused
    bool rangeMode = false; // the two numbers are the first and last address, not address and mask
    unsigned defAddress = 0, defMask = 0;

protected:
    NumberPair initial() override { return {defAddress, defMask}; }
};

SIPAddress& sipAddress(const char* name = nullptr);
SNetmask& snetmask(const char* name = nullptr);
SIPAddressAndPort& sipAddressAndPort(const char* name = nullptr);
SNetwork& snetwork(const char* name = nullptr);

// The IPv6 slots have no filters in tables.

class SIP6Address : public AValueSlot<IP6Address> {
public:
    SIP6Address& id(nv::addr6_id field);

    IConvertor* createConvertor() override;
    int getFieldWidth() override { return 12; }

    bool zeroAllowed = true;
};

// "fe80::1%ether1"
class SIP6ZonedAddress : public AValueSlot<IP6ZonedAddress> {
public:
    SIP6ZonedAddress& id(nv::addr6_id address, nv::u32_id zone);

    IConvertor* createConvertor() override;
    int getFieldWidth() override { return 15; }

    bool zeroAllowed = true;
};

class SNetwork6 : public AValueSlot<IP6Network> {
public:
    SNetwork6& id(nv::addr6_id address, nv::u32_id prefix);
    void setDefault(unsigned prefix) { defPrefix = prefix; }

    IConvertor* createConvertor() override;
    int getFieldWidth() override { return 16; }

    bool zeroAllowed = true;
    bool strict = true; // an address with bits behind its prefix is refused
    unsigned defPrefix = 0;

protected:
    IP6Network initial() override { return {{}, defPrefix}; }
};

SIP6Address& sip6Address(const char* name = nullptr);
SIP6ZonedAddress& sip6ZonedAddress(const char* name = nullptr);
SNetwork6& snetwork6(const char* name = nullptr);
