// Floors are folders at the root, and rooms are folders in them. Code includes only what lies below it.

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <string>
#include <vector>

namespace {

namespace fs = std::filesystem;
using Names = std::vector<std::string>;

// The position of a floor in the list below is its height, and that of a room its height within
// the floor, so moving an entry changes what may be included.
struct Floor {
    std::string name;
    Names rooms; // none: its folders may call each other
};

// From the ground up. A file that lies beside the rooms of its floor calls all of them, and all may call it.
const std::vector<Floor> floors = {
    {"platform", {}},
    {"base", {}},
    {"wtk",
     {"drawing", "window", "persist", "exchange", "panes", "widget", "edit", "bars", "tabs", "graph",
      "winmgr"}},
    {"api", {"message", "connection", "routing", "login", "packer", "object", "container", "owners"}},
    {"values", {"kit", "convertors", "filters"}},
    {"ui", {"terminal", "view", "columns", "table", "tabledata", "comments", "tablepane", "objwin"}},
    {"app", {"launcher", "dashboard"}},
    {"gen",
     {"predicates", "holders", "type", "service", "slots/kit", "slots/single", "slots/compound",
      "slots/layout", "slots/commands", "slots/status"}},
    {"menus", {"shared", "interfaces", "ip", "routing", "firewall", "queues", "files", "system", "tools"}},
};

// Both wrap round to the two greatest values of size_t, which no index into the lists can reach.
constexpr size_t unknown = -1, anyRoom = -2;

struct Place {
    size_t floor = unknown, room = anyRoom;
};

// Takes a path relative to the root, which must not be empty. "wtk/panes/x.h" gives floor 2 and
// room 4; "demo/x.h" lies on no floor and gives an unknown place.
Place placeOf(const fs::path& file) {
    const Names parts(file.begin(), file.end());
    const auto floor = std::ranges::find(floors, parts[0], &Floor::name);
    if (floor == floors.end()) return {};
    Place place{size_t(floor - floors.begin())};
    if (parts.size() == 2 || floor->rooms.empty()) return place;
    // The room is the whole path between floor and file, so "gen/slots/kit/x.h" is looked up as
    // "slots/kit".
    const auto room =
        std::ranges::find(floor->rooms, file.parent_path().lexically_relative(parts[0]).string());
    // A folder that is not listed makes the whole place unknown, so its includes fail until
    // somebody gives it a height.
    if (room == floor->rooms.end()) return {};
    place.room = room - floor->rooms.begin();
    return place;
}

bool mayInclude(const Place& user, const Place& used) {
    // This has to come first: unknown is the greatest number, so a file without a place would
    // otherwise count as standing above all floors.
    if (user.floor == unknown || used.floor == unknown) return false;
    if (user.floor != used.floor) return used.floor < user.floor;
    return user.room == anyRoom || used.room == anyRoom || used.room <= user.room;
}

// Gives each file below the folder with each of the project's headers that it includes.
void forEachInclude(const std::string& folder, const auto& check) {
    const std::string opening = "#include \"";
    const fs::path path = fs::path(HOUSE) / folder;
    if (!fs::exists(path)) return;
    for (const auto& entry : fs::recursive_directory_iterator(path)) {
        if (!entry.is_regular_file()) continue;
        std::ifstream source(entry.path());
        // Looks just at lines that begin with the quoted form, so system headers in angle brackets
        // are passed over.
        for (std::string line; std::getline(source, line);)
            if (line.starts_with(opening))
                check(entry.path().lexically_relative(HOUSE).string(),
                      line.substr(opening.size(), line.find('"', opening.size()) - opening.size()));
    }
}

TEST(House, FloorsAndRoomsCallOnlyDownward) {
    int includes = 0;
    for (const Floor& floor : floors)
        forEachInclude(floor.name, [&](const std::string& file, const std::string& header) {
            ++includes;
            EXPECT_TRUE(mayInclude(placeOf(file), placeOf(header))) << file << " includes " << header;
        });
    // A folder that doesn't exist is skipped silently, so a wrong root would let the test pass
    // without having looked at anything.
    EXPECT_GT(includes, 0);
}

TEST(House, TheDemoRouterKnowsNothingAboveTheMessages) {
    forEachInclude("demo", [](const std::string& file, const std::string& header) {
        // The header need not exist, as its path alone is read. It lies beside the rooms of "api",
        // so all of that floor and those below are allowed.
        EXPECT_TRUE(header.starts_with("demo/") || mayInclude(placeOf("api/any.h"), placeOf(header)))
            << file << " includes " << header;
    });
}

TEST(House, TheHostKnowsOnlyTheEntryPoints) {
    forEachInclude("host", [](const std::string& file, const std::string& header) {
        EXPECT_EQ(header, "app/entry.h") << file;
    });
}

} // namespace
