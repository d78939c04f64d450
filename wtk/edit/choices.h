#pragma once

#include "base/ienum.h"

class IFont;

// The values of an enumeration as a combo box and its list show them.

constexpr unsigned noChoice = 0xFFFFFFFF;

vector<unsigned> getChoices(IEnum* choices, bool sorted); // `sorted`: by name, ether2 before ether10
string getChoiceName(IEnum* choices, unsigned value);     // "unknown" for a value without a name
unsigned findChoice(const vector<unsigned>& values, unsigned value); // its index, or noChoice
IFont* getChoiceFont(IEnum* choices, unsigned value);
