/*
 * Reads an enumeration for the combo box and its list: its values in order, their names and fonts,
 * and the index of a value. A null enumeration is accepted and acts as one without values, names
 * or attributes.
 */
#include "wtk/edit/choices.h"

#include <algorithm>

#include "base/naturalorder.h"
#include "base/sort.h"
#include "wtk/drawing/drawingobjects.h"

string getChoiceName(IEnum* choices, unsigned value) {
    string name;
    return choices && choices->name(value, &name) && !name.empty() ? name : "unknown";
}

static void sortValuesByName(IEnum* choices, vector<unsigned>& values) {
    struct Choice {
        string name;
        unsigned value;
    };
    vector<Choice> named;
    named.reserve(values.size());
    // The names are fetched once here, so that the comparisons needn't ask the enumeration again.
    for (unsigned value : values) named.push_back({getChoiceName(choices, value), value});
    sortRows(named.begin(), named.end(),
             [](const Choice& a, const Choice& b) { return less(a.name, b.name); });
    for (unsigned i = 0; i < values.size(); ++i) values[i] = named[i].value;
}

vector<unsigned> getChoices(IEnum* choices, bool sorted) {
    vector<unsigned> values;
    if (choices) choices->values(values);
    // Sorted or not, the result is a copy that doesn't follow later changes.
    if (sorted) sortValuesByName(choices, values);
    return values;
}

unsigned findChoice(const vector<unsigned>& values, unsigned value) {
    const auto* found = std::find(values.begin(), values.end(), value);
    return found != values.end() ? unsigned(found - values.begin()) : noChoice;
}

IFont* getChoiceFont(IEnum* choices, unsigned value) {
    return getFontWith(choices ? choices->attrs(value) : 0);
}
