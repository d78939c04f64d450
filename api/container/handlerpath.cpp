#include "api/container/handlerpath.h"

#include "wtk/persist/settingsrecord.h"

HandlerPath::HandlerPath(const unsigned* path) {
    do numbers.push_back(*path);
    while (*path++ != noID);
}

HandlerPath HandlerPath::operator+(unsigned number) const {
    HandlerPath extended = *this;
    extended.numbers.back() = number;
    extended.numbers.push_back(noID);
    return extended;
}

bool HandlerPath::isSameAs(const unsigned* other) const {
    return std::all_of(numbers.begin(), numbers.end(), [&](unsigned number) { return number == *other++; });
}

string HandlerPath::getTypeKey() const {
    return packArray16(vector<unsigned>(numbers.begin(), numbers.end() - 1));
}
