#pragma once

#include "base/iconvertor.h"

// Plain texts: names, comments, passwords. They sort as people count (ether2 before ether10) and group by
// their first letter.

IConvertor* textConvertor(unsigned minLength, unsigned maxLength); // in bytes; 0xFFFFFFFF: no maximum
IConvertor* versionConvertor();                                    // sorts by version: 6.9 before 6.10

// major, minor, stage and number from high to low: alpha < beta < rc < final. What is no version gives 0.
unsigned versionCode(const string& version);
