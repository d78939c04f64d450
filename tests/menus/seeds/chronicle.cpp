/*
 * Records which values the router's objects have held and since when, by the link's clock, and how
 * much of that the client was told. observe compares the store with its last look, so two changes
 * between looks would count as one. tell and expectNews move the moments up to which the client is
 * informed, and isLatest judges a value from such a moment.
 */
#include "tests/menus/seeds/chronicle.h"

#include <algorithm>

namespace things {

void Chronicle::begin(const Menu& newMenu) {
    menu = &newMenu;
    observe();
}

void Chronicle::observe(const FieldTest& isUsers) {
    const std::vector<unsigned> before = std::exchange(order, listObjects(router, *menu));
    if (order != before) orderChangedAt = link.moment;
    for (const unsigned id : before) {
        if (has(id)) continue;
        story.note("\t   the router has lost #" + std::to_string(id));
        objects[id].removedAt = link.moment;
    }
    for (const unsigned id : order) {
        const bool isNew = !std::ranges::count(before, id);
        if (isNew && !before.empty()) story.note("\t   the router has got #" + std::to_string(id));
        Object& object = objects[id];
        object.held = stored(router, *menu, id);
        for (const auto& [field, text] : object.held)
            if (std::vector<Value>& past = object.past[field]; past.empty() || past.back().text != text)
                past.push_back({text, link.moment, isUsers(field)});
    }
}

bool Chronicle::wasRemoved(unsigned id, Moment since) const {
    const auto found = objects.find(id);
    // One that has come back still counts if it went at or after `since`. As removedAt starts at
    // 0, a `since` of 0 would count any known object.
    return found != objects.end() && (!has(id) || found->second.removedAt >= since);
}

bool Chronicle::isNamedIn(unsigned id, const Text& box) {
    if (!menu->isList) return box.find(menu->name) != Text::npos;
    return std::ranges::any_of(objects[id].past["Name"], [&](const Value& value) {
        return box.find("Thing <" + value.text + ">") != Text::npos;
    });
}

void Chronicle::tell(unsigned id, Moment saidAt, bool isShown) {
    // An answer may arrive after newer news, so the later moment stays.
    objects[id].toldAt = std::max(objects[id].toldAt, saidAt);
    if (isShown) objects[id].shownAt = objects[id].toldAt;
    objects[id].toBeKnown = 0;
}

void Chronicle::expectNews() {
    for (auto& [id, object] : objects) object.toBeKnown = link.moment;
}

bool Chronicle::isLatest(unsigned id, const Text& field, const Text& value, Moment known) {
    const std::vector<Value>& past = objects[id].past[field];
    // With a@1, b@5, c@9, none the user's, and `known` 6, c and b pass; b is old enough to end the
    // search, so a fails.
    for (auto each = past.rbegin(); each != past.rend(); ++each) {
        if (each->text == value) return true;
        if (each->isUsers || each->since <= known) return false;
    }
    return false;
}

Text Chronicle::printPast(unsigned id, const Text& field) {
    Text text;
    for (const Value& value : objects[id].past[field])
        text += " " + value.text + "@" + std::to_string(value.since) + (value.isUsers ? "!" : "");
    return text;
}

} // namespace things
