/*
 * Keeps each section's objects by id and decides which section at a path answers a request.
 * Reading an object first runs the section's `update` on it; put() replaces its whole state and
 * returns the old one. In an ordered list `order` must hold the same ids as the map, and put()
 * keeps the two in step.
 */
#include "demo/objects.h"

#include <algorithm>

// Ids from this one on belong to built-in objects, and are ignored when a new object gets its id.
static constexpr unsigned firstBuiltInID = 0xFFFFFF00;

ObjectState Section::get(unsigned id, unsigned uptime) {
    const auto found = objects.find(id);
    if (found == objects.end()) return {};
    if (update) update(id, found->value, uptime);
    // With order {5, 7}, id 5 is at 0, so 7 is behind it; id 7 is last, so its `next` is noID.
    const unsigned behind = kind == ordered ? placeOf(id) + 1 : noID;
    return {true, found->value, behind < order.size() ? order[behind] : noID};
}

ObjectState Section::put(unsigned id, const ObjectState& state) {
    const ObjectState before = get(id);
    if (state.exists)
        objects[id] = state.fields;
    else
        objects.erase(id);
    if (kind != item && state.exists) objects[id].setU32(STD_ID, id);
    if (kind == ordered) {
        // The id leaves its old place first, so that it can't stand twice: moving 3 before 1 in
        // {1, 2, 3} goes through {1, 2} to {3, 1, 2}. A `next` that isn't in the list puts the
        // object at the end.
        if (before.exists) order.erase(order.begin() + placeOf(id));
        if (state.exists) order.insert(order.begin() + placeOf(state.next), 1, id);
    }
    // Never lowered here, so newID() doesn't give a removed object's id to another one.
    if (id < firstBuiltInID) lastID = std::max(lastID, id);
    return before;
}

vector<unsigned> Section::ids() const {
    vector<unsigned> all;
    for (const auto& [id, object] : objects) all.push_back(id);
    return all;
}

unsigned Section::find(const nv::message& fields) {
    for (const auto& [id, object] : objects)
        if (object.includes(fields)) return id;
    return noID;
}

unsigned Section::placeOf(unsigned id) const {
    return std::find(order.begin(), order.end(), id) - order.begin();
}

const Section::Command* Section::findCommand(unsigned number) const {
    const auto found = std::ranges::find(commands, number, &Command::number);
    return found == commands.end() ? nullptr : &*found;
}

// Lists are compared by listCommand alone, ordered or not; sets of commands need just one number
// in common.
static bool answerTheSame(const Section& one, const Section& other) {
    if (one.isList() && other.isList()) return one.listCommand == other.listCommand;
    if (one.kind != other.kind) return false;
    const auto isShared = [&](const Section::Command& command) { return other.findCommand(command.number); };
    return one.kind == Section::item || std::ranges::any_of(one.commands, isShared);
}

void Section::follow(const Changed& follower) {
    // `own` copies the function before it is replaced, so followers run in the order in which they
    // were added.
    changed = [follower, own = changed](DemoRouter& router, Section& section, unsigned id,
                                        const ObjectState& before) {
        if (own) own(router, section, id, before);
        follower(router, section, id, before);
    };
}

Section& Objects::add(const SectionPlan& plan) {
    const Section added(plan);
    // Assigned in place, the section keeps its address but loses its objects and its last id.
    for (Section* known : findAll(plan.path))
        if (answerTheSame(*known, added)) return *known = added;
    return *sections.insert(sections.end(), added);
}

Section* Objects::find(const Path& path, bool item) {
    for (Section* section : findAll(path))
        if (item ? section->kind == Section::item : section->isList()) return section;
    return nullptr;
}

Section* Objects::findFor(const Path& path, unsigned command) {
    for (Section* section : findAll(path)) {
        if (section->findCommand(command) || (section->isList() && command == section->listCommand))
            return section;
        if (section->kind == Section::item &&
            (command == section->getCommand || command == section->setCommand))
            return section;
    }
    // A command that no section claims goes to the first list at the path; null if there is none.
    return find(path, false);
}

vector<Section*> Objects::getAll() {
    vector<Section*> all;
    for (Section& section : sections) all.push_back(&section);
    return all;
}

vector<Section*> Objects::findAll(const Path& path) {
    vector<Section*> found;
    for (Section& section : sections)
        if (section.path == path) found.push_back(&section);
    return found;
}
