#pragma once

// A yes-or-no question about one value, or about the state of the program when the value is null. Predicates
// are not reference-counted: the predicates of the menus' declarations live as long as the process.
class Predicate {
public:
    virtual ~Predicate() = default;

    virtual bool test(const void* value) = 0;
};
