#pragma once

#include "base/iconvertor.h"

// One-byte flags in tables and texts; editing them is the check box's business.

IConvertor* boolConvertor();         // "yes", "no"
IConvertor* invertedBoolConvertor(); // "no", "yes"
IConvertor* notConvertor();          // "!" or nothing: the mark before a negated matcher

bool parseBool(const string& text, bool* value); // "yes" or "true", "no" or "false"
