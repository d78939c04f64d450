#pragma once

#include "base/iconvertor.h"

// Counters and rates that the router reports and nobody types, in the unit that keeps them short.

IConvertor* bitrateConvertor();
IConvertor* bigBitrateConvertor();
IConvertor* bytesConvertor();
IConvertor* kbytesConvertor(); // the value counts kilobytes
IConvertor* bigBytesConvertor();
// Whole numbers with their digits in groups: "1 234 567".
IConvertor* decimalConvertor();
IConvertor* bigDecimalConvertor(); // signed

string bitrate2string(unsigned bitsPerSecond);
string bigBitrate2string(unsigned long long bitsPerSecond);
string bytes2string(unsigned bytes);
string bigBytes2string(unsigned long long bytes);
string kbytes2string(unsigned kilobytes);
string decimal2string(unsigned value);
string bigDecimal2string(long long value);
