#include "demo/objects.h"

#include <algorithm>

#include "base/check.h"

ObjectState Section::get(unsigned id, unsigned uptime) {
    const auto found = objects.find(id);
    if (found == objects.end()) return {};
    if (update) update(id, found->value, uptime);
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
        if (before.exists) order.erase(order.begin() + placeOf(id));
        if (state.exists) order.insert(order.begin() + placeOf(state.next), 1, id);
    }
    lastID = std::max(lastID, id);
    return before;
}

unsigned Section::placeOf(unsigned id) const {
    return std::find(order.begin(), order.end(), id) - order.begin();
}

Section& Objects::add(const Path& path, const string& name, Section::Kind kind, const vector<Column>& columns,
                      std::initializer_list<Row> rows) {
    Section* known = find(path, kind == Section::item);
    Section& section = known ? *known : *sections.insert(sections.end(), Section(path, name, kind));
    for (const Row& row : rows) {
        check(row.size() <= columns.size());
        ObjectState state{true};
        const Column* column = columns.begin();
        for (const char* text : row) {
            if (*text) column->set(state.fields, column->field, text);
            ++column;
        }
        const unsigned* id = state.fields.findU32(STD_ID);
        section.put(kind == Section::item ? itemID : id ? *id : section.newID(), state);
    }
    return section;
}

Section* Objects::find(const Path& path, bool item) {
    for (Section& section : sections)
        if (section.path == path && (section.kind == Section::item) == item) return &section;
    return nullptr;
}
