#pragma once

#include <functional>
#include <vector>

#include "base/list.h"
#include "base/map.h"
#include "demo/service.h"

// What the demo router holds: lists of objects and single settings, each at a path.

class Section;
using Path = vector<unsigned>;

// One object as it is or was. In an ordered list `next` is the object behind it.
struct ObjectState {
    bool exists = false;
    nv::message fields = {};
    unsigned next = noID;
};

// Describes a section: a list, a single object or a set of commands at a path, and what it does beyond
// holding objects. Several sections may share a path: the command of a request chooses among them.
struct SectionPlan {
    enum Kind { unordered, ordered, item, commandsOnly }; // two kinds of lists, a single object, no object
    enum Access { readOnly = 0, editable = 1, addable = 2, removable = 4, writable = 7 };

    // A command beyond the standard ones. A request that names an object which the list doesn't have is
    // refused before the command runs.
    struct Command {
        using Run = std::function<Answer(DemoRouter&, Section&, const Request&)>;
        Command(unsigned number, Run run = {}, unsigned policy = 0)
            : number(number), run(run), policy(policy) {}

        unsigned number;
        Run run;         // if empty, the command succeeds and does nothing
        unsigned policy; // the rights that the user needs for it
    };

    Path path = {};
    string name = {}; // what the history calls one object of the section
    Kind kind = unordered;
    unsigned access = writable;
    unsigned listCommand = CMD_GETALL, getCommand = CMD_GET, setCommand = CMD_SET;
    std::vector<Command> commands = {};
    vector<unsigned> secrets = {}; // text fields that are accepted but never stored or sent back
    // If not 0: `path` plus one more number addresses the objects that have that number in this field.
    unsigned parentField = 0;
    unsigned addressField = 0, maskField = 0; // the network by which a request may filter the list

    // Updates an object's counters, clocks and the like before it is read. `uptime` is 0 when the reader
    // didn't give the time.
    std::function<void(unsigned id, nv::message& fields, unsigned uptime)> update = {};
    // Adds and removes dynamic objects before the list is read.
    std::function<void(DemoRouter&, Section&)> renew = {};
    // Completes or refuses what a user is about to store, while the section still holds what was there.
    using Accept = std::function<Answer(DemoRouter&, Section&, unsigned id, nv::message& fields)>;
    Accept accept = {};
    // Keeps other sections in step after any change, also after an undo.
    using Changed = std::function<void(DemoRouter&, Section&, unsigned id, const ObjectState& before)>;
    Changed changed = {};
};

class Section : public SectionPlan {
public:
    explicit Section(const SectionPlan& plan) : SectionPlan(plan) {}

    bool isList() const { return kind == unordered || kind == ordered; }
    const Command* findCommand(unsigned number) const;
    void follow(const Changed& follower); // adds a function that is called after `changed`

    unsigned size() const { return objects.size(); }
    bool has(unsigned id) const { return objects.find(id) != objects.end(); }
    vector<unsigned> ids() const; // ascending
    unsigned newID() { return ++lastID; }
    ObjectState get(unsigned id, unsigned uptime = 0);
    ObjectState put(unsigned id, const ObjectState& state); // answers what was there

    unsigned find(const nv::message& fields); // the id of the first object with these values, or noID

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
    unsigned placeOf(unsigned id) const; // the index in `order`; order.size() for noID

    map<unsigned, nv::message> objects; // objects of lists also have their id as a field
    vector<unsigned> order;             // of an ordered list
    unsigned lastID = 0;
};

// The id of the one object in a section of the kind `item`.
constexpr unsigned itemID = 0;

class Objects {
public:
    // The new section replaces an existing one that answers the same requests, so that a test can put its own
    // objects at a path.
    Section& add(const SectionPlan& plan);

    Section* find(const Path& path, bool item);           // the first single object, or the first list
    Section* findFor(const Path& path, unsigned command); // the section that answers the command
    vector<Section*> findAll(const Path& path);
    vector<Section*> getAll();

private:
    list<Section> sections;
};
