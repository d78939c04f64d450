#pragma once

#include <initializer_list>

#include "base/reference.h"
#include "values/convertors/enums.h"

class IObjectPane;
class Predicate;

// Holds the named values of a field. A menu names them long before a window exists or the router has sent
// the objects that they list, so the holder makes its enumeration only when it is asked. Whoever asks takes
// what he gets into a Reference: it may be new.
class CEnum {
public:
    CEnum() = default;
    CEnum(const CEnum&) = delete;

    virtual IEnum* create() { return nullptr; } // null: not yet; it is asked again
    virtual ~CEnum() = default;
    virtual IEnum* get(); // the same each time, from the first that was made
    virtual IEnum* getFor(void* /*record*/, IObjectPane*) { return get(); } // for an object in its window

    // For who keeps the list for good. Never null: while there is none, this is one that is empty and goes on
    // asking.
    IEnum* getLasting();

private:
    Reference<IEnum> cached;
};

// The objects at a path for which the predicate holds.
struct mapfilter {
    const unsigned* path;
    Predicate* filter;
};

CEnum* cenum(const char* const* names); // for 0, 1, 2, ... up to a null; an empty name leaves its number out
CEnum* cenum(const MapEntry* rows);     // up to one without a name
CEnum* cenum(const unsigned* path);     // the objects of the live map there: their ids and names
CEnum* cenum(const mapfilter& objects);
CEnum* cenum(CEnum* first, CEnum* second); // one after the other; the first that knows a value names it

// Named values wherever a declaration takes some: a holder, anything that cenum takes, or a table that is
// written on the spot, as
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
