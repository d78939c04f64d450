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
    bool isList;
    bool isPolled;   // while somebody looks at it
    bool isNotified; // the router tells of each change, also while nobody looks
    bool isOrdered;  // by the user
    bool hasMarks;   // a comment, and "Disabled"
};
inline constexpr char group[] = "Things";
const std::vector<Menu>& menus();

// What people may change. The router takes a "Key", but never tells it.
inline constexpr const char* editable[] = {"Name",   "Access", "Size",   "Limited", "Port", "Servers",
                                           "Action", "Prefix", "Target", "Rate",    "Mode", "Timeout",
                                           "Peer",   "Extra",  "Weight", "Key",     "Code"};
inline constexpr const char* routersOwn[] = {"Hits", "MAC Address"};
inline constexpr const char* marks[] = {"Comment", "Disabled"};

void declare(DemoRouter& router); // before the login; each list has three objects

Values read(const nv::message& message); // the fields that it has
nv::message write(const Text& field, const Text& value);
unsigned newNumber(); // so that nobody types the same twice
Text anotherValue(const Text& field, const Text& now);

Section& sectionOf(DemoRouter& router, const Menu& menu);
std::vector<unsigned> listObjects(DemoRouter& router, const Menu& menu); // in the router's order
Values stored(DemoRouter& router, const Menu& menu, unsigned id);        // all but the "Key"

} // namespace things
