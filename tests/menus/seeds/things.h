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
inline constexpr char sentAtOnce[] = "Band"; // of an item, by itself, as soon as it is chosen

// What the user can ask for besides changes
struct Errand {
    const char* name; // on its button
    unsigned command;
    const char* refusal;  // begins the box that tells of it
    bool countsOnChanges; // it waits until all changes before it are accepted
};
const std::vector<Errand>& errands();
const Errand& errandOf(const Text& name);
const Errand* findErrand(const Menu& menu, const nv::message& request); // null: it is none
Path keyPath(const Menu& menu);                                         // to which its new keys go
inline const Path historyPath{17};

void declare(DemoRouter& router); // before the login; each list has three objects

Values read(const nv::message& message); // the fields that it has
nv::message write(const Text& field, const Text& value);
unsigned newNumber(); // so that nobody types the same twice
Text anotherValue(const Text& field, const Text& now);

Text keyIn(const nv::message& request); // a new "Key" for one thing

Section& sectionOf(DemoRouter& router, const Menu& menu);
std::vector<unsigned> listObjects(DemoRouter& router, const Menu& menu); // in the router's order
Values stored(DemoRouter& router, const Menu& menu, unsigned id);        // all but the "Key"

} // namespace things
