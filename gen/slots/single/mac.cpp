/*
 * Ties MAC addresses, with or without a mask, to raw fields, and works out the address that a new
 * record starts with.
 */
#include "gen/slots/single/mac.h"

#include <random>

#include "values/filters/filters.h"

SMACAddress& SMACAddress::id(nv::raw_id field) { return bound(*this, createRawField(getMbr(), field)); }

// def and randomDefault undo each other, so the last call counts. def(0xFF) gives
// ff:ff:ff:ff:ff:ff.
SMACAddress& SMACAddress::def(unsigned char everyByte) {
    defaultByte = everyByte;
    startsRandom = false;
    return *this;
}

SMACAddress& SMACAddress::randomDefault() {
    startsRandom = true;
    return *this;
}

vector<unsigned char> SMACAddress::initial() {
    constexpr unsigned length = 6, locallyAdministered = 0x02;
    vector<unsigned char> address(length, defaultByte);
    if (!startsRandom) return address;
    // The generator is static: it is seeded once, and all slots draw from it.
    static std::mt19937 random{std::random_device()()};
    for (unsigned char& byte : address) byte = random();
    // Overwrites the first random byte, which leaves five random ones. 0x02 marks the address as
    // locally administered and keeps the lowest bit, that of group addresses, clear.
    address[0] = locallyAdministered;
    return address;
}

// The flag is inverted, since the convertor is told whether the zero address may pass.
IConvertor* SMACAddress::createConvertor() { return macConvertor(!required); }
IFilter* SMACAddress::createFilterFor(IEnum*) { return macAddressFilter(getMbr()); }

SMACAddressAndMask& SMACAddressAndMask::id(nv::raw_id address, nv::raw_id mask) {
    return bound(*this, createRawPairField(getMbr(), address, mask));
}

IConvertor* SMACAddressAndMask::createConvertor() { return macMaskConvertor(); }
IFilter* SMACAddressAndMask::createFilterFor(IEnum*) { return macAddressFilter(getMbr()); }

SMACAddress& smacAddress(const char* name) { return declareSlot<SMACAddress>(name); }
SMACAddressAndMask& smacAddressAndMask(const char* name) { return declareSlot<SMACAddressAndMask>(name); }
