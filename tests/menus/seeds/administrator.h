#pragma once

#include "tests/fuzz/session/dice.h"
#include "tests/menus/seeds/chronicle.h"

// The second administrator, who works on the same objects from somewhere else. He is so near to the router
// that what he does happens at once. The router also counts hits by itself meanwhile.
class Administrator {
public:
    Administrator(DemoRouter& router, FarLink& link, things::Chronicle& chronicle, Story& story);

    void begin(const things::Menu& newMenu, const std::vector<things::Text>& newFields, bool newChangesRows);
    void act(Dice& dice, unsigned favourite); // mostly on that object

private:
    class Connection;

    void changeField(Dice& dice, unsigned id);
    void changeRows(Dice& dice, unsigned id);
    void ask(unsigned command, const sample::Fields& fields) { ask(menu->path, command, fields); }
    void ask(const Path& path, unsigned command, const sample::Fields& fields);

    DemoRouter& router;
    FarLink& link;
    things::Chronicle& chronicle;
    Story& story;
    const Reference<Session> session;
    const things::Menu* menu = nullptr;
    std::vector<things::Text> fields; // that he changes
    bool changesRows = false;
};
