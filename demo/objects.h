#pragma once

#include "api/message/message.h"
#include "api/message/protocol.h"
#include "base/list.h"
#include "base/map.h"

// What the demo router holds: lists of objects and single settings, each at a path.

using Path = vector<unsigned>;

// One object as it is or was. In an ordered list `next` is the object behind it.
struct ObjectState {
    bool exists = false;
    nv::message fields = {};
    unsigned next = noID;
};

class Section {
public:
    enum Kind { unordered, ordered, item }; // two kinds of lists, and a single object
    using Update = void (*)(unsigned id, nv::message& fields, unsigned uptime);

    Section(const Path& path, const string& name, Kind kind) : path(path), name(name), kind(kind) {}

    const Path path;
    const string name; // of one object, as the history calls it
    const Kind kind;
    bool readOnly = false;
    unsigned listCommand = CMD_GETALL;
    vector<unsigned> commands; // that its objects take beside the usual ones
    vector<unsigned> secrets;  // text fields that are taken and never given back
    unsigned parentField = 0;  // a path with one more number lists the objects that have it in this field
    Update update = nullptr;   // brings what moves by itself up to date before it is read

    unsigned size() const { return objects.size(); }
    bool has(unsigned id) const { return objects.find(id) != objects.end(); }
    unsigned newID() { return ++lastID; }
    ObjectState get(unsigned id, unsigned uptime = 0);
    ObjectState put(unsigned id, const ObjectState& state); // answers what was there

    // Visits the objects in order from the given one on (noID: from the first), until the visitor answers
    // false.
    template<class Visitor> void visit(unsigned from, unsigned uptime, Visitor visitor) {
        auto see = [&](unsigned id, nv::message& fields) {
            if (update) update(id, fields, uptime);
            return visitor(id, fields);
        };
        if (kind == ordered) {
            for (unsigned i = from == noID ? 0 : placeOf(from); i < order.size(); ++i)
                if (!see(order[i], objects.find(order[i])->value)) return;
        } else {
            for (auto at = from == noID ? objects.begin() : objects.lowerBound(from); at != objects.end();
                 ++at)
                if (!see(at->key, at->value)) return;
        }
    }

private:
    unsigned placeOf(unsigned id) const; // the end for noID

    map<unsigned, nv::message> objects; // those of lists carry their ids
    vector<unsigned> order;             // of an ordered list
    unsigned lastID = 0;
};

// The number of a single object in its section.
constexpr unsigned itemID = 0;

class Objects {
public:
    // One column of a list, or one field of a single object: where its value belongs, and how its text is
    // read. A column for STD_ID numbers the objects, which else count from 1.
    struct Column {
        unsigned field;
        void (*set)(nv::message& object, unsigned field, const char* text);
    };
    using Row = std::initializer_list<const char*>; // an empty text leaves the field out

    // Adds to what the path has already: objects of one list may have different columns.
    Section& add(const Path& path, const string& name, Section::Kind kind, const vector<Column>& columns = {},
                 std::initializer_list<Row> rows = {});
    Section* find(const Path& path, bool item);

private:
    list<Section> sections;
};

void fillTable(Objects& objects);
