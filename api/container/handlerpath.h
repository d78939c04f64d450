#pragma once

#include "api/message/protocol.h"
#include "base/vector.h"

// A copy of a path to one of the router's handlers: numbers up to noID.
class HandlerPath {
public:
    explicit HandlerPath(const unsigned* path);

    operator const unsigned*() const { return numbers.begin(); }
    HandlerPath operator+(unsigned number) const; // with one more at the end
    bool isSameAs(const unsigned* other) const;
    // The name under which the path's owner provides its objects. Owners other than maps tell their kind.
    string getTypeKey() const;

    static constexpr unsigned holder = 0xffff, action = 0xfffe, query = 0xfffd, command = 0xfffc,
                              setup = 0xfffb;

private:
    vector<unsigned> numbers;
};
