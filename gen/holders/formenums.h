#pragma once

#include "api/message/protocol.h"
#include "base/vector.h"
#include "gen/holders/cenum.h"

// Value lists that depend on the object in a form, or on what the form's other fields show. Their holders
// make a new enumeration for each form (getFor). Tables, which ask without one, get the plain list.

// Those of the entries whose condition holds for the object, in the entries' order. The base only names them.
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

// The base's list for another object: the one at the path whose id the named view shows.
struct remapenum {
    remapenum(ValueList base, const char* view, const unsigned* path)
        : base(base.holder), view(view), path(path) {}

    CEnum* base;
    const char* view;
    const unsigned* path;
};

// Numbers that the router computes from what the named views show. Each is named by its digits.
struct queryenum {
    struct Parameter {
        const char* view; // null: the request carries the object's id
        unsigned field;   // a u32 of the request
    };

    vector<Parameter> params;
    const unsigned* path;
    unsigned command;
    unsigned valuesField;        // a u32 array of the reply
    unsigned markedField = noID; // another: the values that are shown in bold
};

CEnum* cenum(const enumfilter& list);
CEnum* cenum(const remapenum& list);
CEnum* cenum(const queryenum& list);
