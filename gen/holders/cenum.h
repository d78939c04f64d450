#pragma once

#include <initializer_list>

#include "base/reference.h"
#include "values/convertors/enums.h"

class IObjectPane;
class Predicate;

// Holds the named values of a field. A menu declares them long before a window exists or the router has sent
// the objects that they list, so the holder makes its enumeration only on demand. Put what a holder returns
// into a Reference: the enumeration may be new, and held by nobody else.
class CEnum {
public:
    CEnum() = default;
    CEnum(const CEnum&) = delete;

    virtual IEnum* create() { return nullptr; } // null: it can't be made yet, and get() will try again
    virtual ~CEnum() = default;
    virtual IEnum* get(); // the first enumeration that create() gave; null until then
    virtual IEnum* getFor(void* /*record*/, IObjectPane*) { return get(); } // for an object in its window

    // For callers that keep the list for good. Never null: while the list can't be made yet, this returns a
    // stand-in that is empty and asks the holder again at each use.
    IEnum* getLasting();

private:
    Reference<IEnum> cached;
};

// The objects at a path for which the predicate holds.
struct mapfilter {
    const unsigned* path;
    Predicate* filter;
};

// Names for 0, 1, 2, ..., ended by a null. An empty name leaves its number out.
CEnum* cenum(const char* const* names);
CEnum* cenum(const MapEntry* rows); // ended by a row without a name
CEnum* cenum(const unsigned* path); // the ids and names of the objects in the live map at the path
CEnum* cenum(const mapfilter& objects);
CEnum* cenum(CEnum* first, CEnum* second); // both lists; the first that knows a value names it

// Whatever a declaration may give as named values: a holder, anything that cenum takes, or a table that is
// written on the spot, such as
//     {"disabled", "enabled"} or {{1, "unicast"}, {6, "blackhole"}}.
class ValueList {
public:
    ValueList(CEnum* holder) : holder(holder) {}
    ValueList(std::initializer_list<const char*> names);
    ValueList(std::initializer_list<MapEntry> rows);
    template<class Source>
    requires requires(const Source& source) { cenum(source); }
    ValueList(const Source& source) : holder(cenum(source)) {}

    CEnum* const holder;
};

inline CEnum* joinEnums(ValueList first, ValueList second) { return cenum(first.holder, second.holder); }

// One more value in front of a list: defenum(ifacePath(), 0, "none").
struct defenum {
    defenum(ValueList base, unsigned value, const char* name) : base(base.holder), value(value), name(name) {}

    CEnum* base;
    unsigned value;
    const char* name;
};

CEnum* cenum(const defenum& list);
