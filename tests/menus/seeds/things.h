#pragma once

#include <map>
#include <string>

#include "demo/router.h"

// Menus for a test: the same few fields, one for each sort of editor, on every sort of owner.
namespace things {

using Text = std::string;
using Values = std::map<Text, Text>; // by the names of the fields, and as a form shows them

struct Menu {
    const char* name; // in the launcher's group
    Path path;
    bool isList, isPolled;
};
inline constexpr char group[] = "Things";
const std::vector<Menu>& menus();

void declare(DemoRouter& router); // before the login; each list has two objects, 1 and 2

Values read(const nv::message& message);                          // the fields that it has
void countHit(DemoRouter& router, const Menu& menu, unsigned id); // "Hits" is the router's to change
Values stored(DemoRouter& router, const Menu& menu, unsigned id);
Values defaults(); // of a new object

} // namespace things
