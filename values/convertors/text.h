#pragma once

#include "base/iconvertor.h"

// Plain texts: names, comments, passwords. They sort as people count (ether2 before ether10) and group by
// their first letter.

IConvertor* textConvertor(unsigned minLength, unsigned maxLength); // in bytes; 0xFFFFFFFF: no maximum
IConvertor* secretConvertor(unsigned minLength, unsigned maxLength, Secrecy secrecy);
IConvertor* versionConvertor(); // sorts by version: 6.9 before 6.10

// A number by which versions sort. Its bytes are, from high to low: major, minor, stage (alpha < beta < rc <
// final) and last number. A text that is not a version gives 0.
unsigned versionCode(const string& version);
