#pragma once

#include "api/container/iobjectmap.h"
#include "api/container/mapevent.h"
#include "api/object/iobject.h"
#include "tests/api/clock.h"
#include "tests/api/router.h"

static constexpr nv::string_id nameField(1);
static constexpr nv::u32_id speedField(2), parentField(3), kindField(4);

// An object of the router with a few fields and the standard attributes.
class Thing : public IObject {
public:
    static void* make(const nv::message& message);

    IPacker* getPacker() override;
    string toString() override { return name; }
    unsigned getParentID() override { return parent; }

    string name, comment;
    unsigned speed = 0, parent = noID;
    bool enabled = true, dynamic = false, invalid = false;
};

inline Thing* asThing(IObject* object) { return static_cast<Thing*>(object); }

// What the router sends of a thing. The id and what follows it may be left out.
nv::message thing(const string& name, unsigned id = noID, unsigned nextID = noID);
nv::message dead(unsigned id);
nv::message page(std::initializer_list<nv::message> things);

// Writes down what listeners hear: "+3 " an object with id 3 was added, "~" changed, "-" removed, ">" moved,
// "= " the list has settled, "!4 " a fetch has failed with that error; "." behind the id when more follows.
class Diary {
public:
    Reference<EventListener> listener = bindFunction([this](IEvent* event) { write(event); });
    string take() { return std::exchange(text, string()); }

private:
    void write(IEvent* event);
    string text;
};
