#pragma once

#include "api/message/protocol.h"
#include "base/vector.h"
#include "gen/holders/cenum.h"

// Value lists that depend on the object in a form, or on what the form's other fields show. Their holders
// make a new enumeration for each form (getFor). Tables have no form, and get the plain list of `base`; from
// a queryenum they get a list that names every number by its digits.

// Offers the entries whose condition holds for the form's object, in the order of `entries`. `base` only
// supplies their names.
struct enumfilter {
    struct Entry {
        unsigned value;
        Predicate* condition = nullptr; // null: always
    };
    explicit enumfilter(ValueList base, std::initializer_list<Entry> entries = {})
        : base(base.holder), entries(entries) {}

    CEnum* base;
    vector<Entry> entries;
};

// The list that `base` gives for another object than the form's: the object at `path` whose id is chosen in
// the form's field named `view`.
struct remapenum {
    remapenum(ValueList base, const char* view, const unsigned* path)
        : base(base.holder), view(view), path(path) {}

    CEnum* base;
    const char* view;
    const unsigned* path;
};

// Numbers that the router computes from what other fields of the form show. `command` is sent to `path` with
// those fields' values, and again whenever they change. Each number is named by its digits.
struct queryenum {
    struct Parameter {
        const char* view; // the name of a field of the form; null: the request carries the object's id
        unsigned field;   // the u32 of the request that carries that field's value
    };

    vector<Parameter> params;
    const unsigned* path;
    unsigned command;
    unsigned valuesField;        // the u32 array of the reply that holds the values to offer
    unsigned markedField = noID; // the u32 array of the reply that holds the values to show in bold
};

CEnum* cenum(const enumfilter& list);
CEnum* cenum(const remapenum& list);
CEnum* cenum(const queryenum& list);
