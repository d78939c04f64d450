#pragma once

#include "base/iconvertor.h"
#include "base/vector.h"

// MAC addresses, alone and with a mask. An address is a byte vector, normally of 6 bytes; others show as
// XX:XX:XX:XX:XX:XX and have no text of their own.

struct MacAndMask {
    vector<unsigned char> address, mask;

    friend bool operator==(const MacAndMask&, const MacAndMask&) = default;
};

IConvertor* macConvertor(bool zeroAllowed);
IConvertor* macMaskConvertor(); // over a MacAndMask

string mac2string(const vector<unsigned char>& address);

// Groups of one or two digits with ":", "-" or nothing between them. Exact: 6 bytes, or none for the zero
// address; otherwise the beginning of an address will do. Writes only when the whole text is right.
bool string2mac(const string& text, vector<unsigned char>* address, bool exact);
bool string2macMask(const string& text, MacAndMask* value);
