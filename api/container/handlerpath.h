#pragma once

#include "api/message/protocol.h"
#include "base/vector.h"

// A copy of a path to one of the router's handlers: an array of numbers that ends with noID.
class HandlerPath {
public:
    explicit HandlerPath(const unsigned* path);

    operator const unsigned*() const { return numbers.begin(); }
    HandlerPath operator+(unsigned number) const; // a copy with `number` appended
    bool isSameAs(const unsigned* other) const;
    // The name under which the path's owner provides its objects. An owner that is no map first appends the
    // number of its kind (below) to the path.
    string getTypeKey() const;

    static constexpr unsigned holder = 0xffff, action = 0xfffe, query = 0xfffd, command = 0xfffc,
                              setup = 0xfffb;

private:
    vector<unsigned> numbers;
};
