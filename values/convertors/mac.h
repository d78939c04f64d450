#pragma once

#include "base/iconvertor.h"
#include "base/macaddress.h"

// MAC addresses, alone and with a mask. An address is a byte vector, normally of 6 bytes; a vector of any
// other length shows as XX:XX:XX:XX:XX:XX.

struct MacAndMask {
    vector<unsigned char> address, mask;

    friend bool operator==(const MacAndMask&, const MacAndMask&) = default;
};

IConvertor* macConvertor(bool zeroAllowed);
IConvertor* macMaskConvertor(); // over a MacAndMask

string mac2string(const vector<unsigned char>& address);
bool string2macMask(std::string_view text, MacAndMask* value);
