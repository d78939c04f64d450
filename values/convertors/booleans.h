#pragma once

#include "base/iconvertor.h"

// Convertors that show a one-byte flag as text. They read no text: flags are edited with check boxes.

IConvertor* boolConvertor();         // "yes", "no"
IConvertor* invertedBoolConvertor(); // "no" for true, "yes" for false
IConvertor* notConvertor();          // "!" or nothing: the mark before a negated matcher

bool parseBool(const string& text, bool* value); // "yes" or "true", "no" or "false"
