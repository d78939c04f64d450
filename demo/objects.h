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

// What is at a path, and what it does beyond holding its objects. Several sections may share a path: the
// command of a request chooses among them.
struct SectionPlan {
    enum Kind { unordered, ordered, item, commandsOnly }; // two kinds of lists, a single object, no object
    enum Access { readOnly = 0, editable = 1, addable = 2, removable = 4, writable = 7 };

    // One of its own. A request that names an object that isn't there is refused before it runs.
    struct Command {
        using Run = std::function<Answer(DemoRouter&, Section&, const Request&)>;
        Command(unsigned number, Run run = {}, unsigned policy = 0)
            : number(number), run(run), policy(policy) {}

        unsigned number;
        Run run;         // none: it succeeds, and nothing happens
        unsigned policy; // the rights that it needs
    };

    Path path = {};
    string name = {}; // of one object, as the history calls it
    Kind kind = unordered;
    unsigned access = writable;
    unsigned listCommand = CMD_GETALL, getCommand = CMD_GET, setCommand = CMD_SET;
    std::vector<Command> commands = {};
    vector<unsigned> secrets = {}; // text fields that are taken and never given back
    unsigned parentField = 0;      // a path with one more number lists the objects that have it in this field
    unsigned addressField = 0, maskField = 0; // the network by which a request may filter the list

    // Brings what moves by itself up to date before it is read.
    std::function<void(unsigned id, nv::message& fields, unsigned uptime)> update = {};
    // Lets objects come and go by themselves before the list is read.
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
    void follow(const Changed& follower); // is told after `changed`

    unsigned size() const { return objects.size(); }
    bool has(unsigned id) const { return objects.find(id) != objects.end(); }
    vector<unsigned> ids() const; // ascending
    unsigned newID() { return ++lastID; }
    ObjectState get(unsigned id, unsigned uptime = 0);
    ObjectState put(unsigned id, const ObjectState& state); // answers what was there

    unsigned find(const nv::message& fields); // the first object that has them; noID for none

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
    // It takes the place of a section that answers the same requests: so a test has a path for itself.
    Section& add(const SectionPlan& plan);

    Section* find(const Path& path, bool item);           // the first single object, or the first list
    Section* findFor(const Path& path, unsigned command); // the one that takes the command
    vector<Section*> findAll(const Path& path);

private:
    list<Section> sections;
};
