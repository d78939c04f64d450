#pragma once

#include <functional>
#include <set>

#include "tests/menus/seeds/farlink.h"
#include "tests/menus/seeds/story.h"
#include "tests/menus/seeds/things.h"

namespace things {

using Moment = unsigned; // by the router's clock, as FarLink has it

// What the router has held, since when, and how much of that the client was told. It is kept from the
// router's store and from what has arrived at the client.
class Chronicle {
public:
    Chronicle(DemoRouter& router, const FarLink& link, Story& story)
        : router(router), link(link), story(story) {}
    void begin(const Menu& newMenu);

    // Call this after all that may have changed the router's objects. The client knows what the user has set
    // himself, also before it is told: `isUsers` answers whether he has set a field.
    using FieldTest = std::function<bool(const Text& field)>;
    void observe(const FieldTest& isUsers = [](const Text&) { return false; });

    Moment now() const { return link.moment; }
    const std::vector<unsigned>& ids() const { return order; } // in the router's order
    bool has(unsigned id) const { return std::ranges::count(order, id); }
    bool wasRemoved(unsigned id, Moment since) const;
    const Values& held(unsigned id) { return objects[id].held; } // also of an object that has gone
    bool isNamedIn(unsigned id, const Text& box);                // by any name that the router has known

    // What the client knows
    // `isShown`: windows follow at once. What was asked for before the latest save may be older than that, so
    // the client may ask again, and show it only then.
    void tell(unsigned id, Moment saidAt, bool isShown);
    void tellOrder(Moment saidAt) { orderToldAt = saidAt; }
    // From now on the client is to know all that the router has at this moment, until it is told anew.
    void expectNews();
    Moment knownOf(unsigned id) { return std::max(objects[id].toldAt, objects[id].toBeKnown); }
    Moment shownOf(unsigned id) { return objects[id].shownAt; }
    bool isOrderKnown() const { return orderToldAt >= orderChangedAt; }
    // Whether nobody has set another value since, as far as one can know who knows all up to that moment.
    bool isLatest(unsigned id, const Text& field, const Text& value, Moment known);
    Text printPast(unsigned id, const Text& field); // when each value was set; the user's own with "!"

private:
    struct Value {
        Text text;
        Moment since;
        bool isUsers;
    };
    struct Object {
        Values held = {};
        std::map<Text, std::vector<Value>> past = {}; // of each field, the oldest first
        Moment toldAt = 0, shownAt = 0, toBeKnown = 0, removedAt = 0;
    };

    DemoRouter& router;
    const FarLink& link;
    Story& story;
    const Menu* menu = nullptr;
    std::map<unsigned, Object> objects;
    std::vector<unsigned> order;
    Moment orderChangedAt = 0, orderToldAt = 0;
};

} // namespace things
