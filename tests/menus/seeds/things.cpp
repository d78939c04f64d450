/*
 * Sets up the same small set of menus on both sides of a test, the client's windows and the demo
 * router's sections, and translates between the router's messages and the texts that a form shows.
 * declare() registers the menus first, then adds a section for each and fills it with objects made
 * by write(). read() is the way back, and stored() completes its result with what the router
 * leaves out. Both directions rest on the field numbers in fields(), which have to agree with
 * those in the tables and constants of the router's half. The tables of menus and errands are
 * built once and stay, so references and pointers into them last.
 */
#include "tests/menus/seeds/things.h"

#include <bit>

#include "api/services.h"
#include "base/address.h"
#include "demo/data/office.h"
#include "gen/menu.h"
#include "menus/shared/addresses.h"
#include "menus/shared/details.h"
#include "menus/shared/matchers.h"
#include "values/convertors/mac.h"

namespace things {

static constexpr unsigned handler = 200, keyHandler = 201; // of the router; no real menu has them
// Each value is used in three ways: as the second number of a path, as the index into menus(), and
// as the position in the array of declareMenus(). A new owner has to go to the same place in all
// three, or a menu gets the name and flags of its neighbour.
enum Owner : unsigned {
    polledItem,
    notifiedItem,
    polledList, // as the scheduler's jobs
    notifiedList,
    refetchedList, // as the routes
    polledRules,   // as those of the web proxy
    notifiedRules,
    watchedRules // notified and polled, as those of the firewall
};

// The flags are what a test expects of a menu, while declareMenus() gives it the behaviour, so the
// two have to be changed together. "Notified List" and "Refetched List" have equal flags here and
// differ just in refetchEach there.
const std::vector<Menu>& menus() {
    static const std::vector<Menu> all = {
        // name, path, list, polled, notified, ordered, marks
        {"Polled Item", {handler, polledItem}, false, true, false, false, false},
        {"Notified Item", {handler, notifiedItem}, false, false, true, false, true},
        {"Polled List", {handler, polledList}, true, true, false, false, true},
        {"Notified List", {handler, notifiedList}, true, false, true, false, true},
        {"Refetched List", {handler, refetchedList}, true, false, true, false, true},
        {"Polled Rules", {handler, polledRules}, true, true, false, true, true},
        {"Notified Rules", {handler, notifiedRules}, true, false, true, true, true},
        {"Watched Rules", {handler, watchedRules}, true, true, true, true, true},
    };
    return all;
}

// The command numbers are used on both sides: the buttons and key forms are declared with them,
// and declare() lets the router's sections take them.
const std::vector<Errand>& errands() {
    static const std::vector<Errand> all = {
        {"Undo", 0x80001, "Could not Undo", true},
        {"Redo", 0x80002, "Could not Redo", true},
        {"Run", 50, "Run Error", true},
        {"New Key", 51, "Couldn't change New Key", false},
    };
    return all;
}

// A menu and its key form share the second number of the path and differ in the first: {200, 3}
// has its new keys at {201, 3}.
Path keyPath(const Menu& menu) { return {keyHandler, menu.path[1]}; }

const Errand* findErrand(const Menu& menu, const nv::message& request) {
    const Path path = request.getU32Array(SYS_TO);
    const bool isOurs = path == menu.path || path == keyPath(menu) || path == historyPath;
    const auto found = std::ranges::find(errands(), request.getU32(SYS_CMD), &Errand::command);
    return isOurs && found != errands().end() ? &*found : nullptr;
}

// The name has to be in the table, since the result of the search is used without a test for the
// end.
const Errand& errandOf(const Text& name) { return *std::ranges::find(errands(), name, &Errand::name); }

// clang-format off
static SlotList& fields() {
    // The numbers tie each field to its counterpart below: "Size" is 2 here and in numbers. A
    // field may have several, as "Peer" has 15 for IPv4 and 16 for IPv6, which read() joins to one
    // text. The names count as well, because the tests find fields by them.
    return slotList() | with({
        sbool("Limited").id(3_bool)   | noColumn, // so that the filter bar offers the next
        snetwork("Access").id(19_be32, 20_be32) | fieldFilter | width(60),
        sstring("Name").id(1_string)  | width(60),
        snumber("Size").id(2_u32)     | width(60),
        matcher("Port", 4_bool, 5_bool, snumber().id(6_u32)) | when("limited"),
        smultiNumber("Servers").id(7_u32s) | of(snumber()),
        snumber("Timeout").id(13_u32) | optional,
        senum("Mode").id(14_u32)      | values({{0, "auto"}}) | otherwise(snumber()),
        eitherAddress("Peer", 15_be32, 16_addr6),
        section("Extra", 17_bool, {snumber("Weight").id(18_u32)}),
        spassword("Key").id(21_string),
        spassword("Code").id(22_string),
        snumber("Hits").id(8_u32)     | readOnly | width(60),
        smacAddress("MAC Address").id(23_raw) | readOnly | optional,
        senum("Action").id(9_u32)     | values({"jump", "limit", "drop"}),
        sdeck() | selectedBy("Action") | with({
            spane(0), sstring("Prefix").id(10_string),
                      sstring("Target").id(11_string),
            spane(1), snumber("Rate").id(12_u32),
        }),
        sdoit("Run")                  | command(errandOf("Run").command),
        scond("limited").on("Limited", createTruePredicate()),
    });
}

// Only items offer this extra field, which is why it stands outside fields(). Its eight choices
// are those among which User::chooseAtOnce() draws.
static CItem& item(Owner owner) {
    return citem(menus()[owner].name).path(handler, owner) | with({
        fields(),
        sautoset() | wrapping(senum(sentAtOnce).id(24_u32) | values({"0", "1", "2", "3", "4", "5", "6", "7"})),
    });
}

// The entry "Key..." finds its form by names: the group, this menu's service, and "New Key" as
// newKey() calls it. The "Thing" in link() is likewise the name of the hidden field there.
static CMap& list(Owner owner) {
    const char* const menu = menus()[owner].name;
    return cmap(menu).path(handler, owner) | with({
        fields(), senable(), scomment(),
        scontextMenu("Key...").open(group, menu, "New Key").link(nullptr, "Thing"),
    }) | named("Thing", "Name");
}

// One form for all things of a list, as for the passwords of the users
static CItem& newKey(unsigned owner) {
    // With the list's owner as its second number this path equals keyPath() of the list, where
    // declare() puts the section that takes the command.
    return citem("New Key").path(keyHandler, owner) | setCommand(errandOf("New Key").command) | alwaysSent | unlisted | neverReopens | with({
        snumber("Thing").id(0xfe0001_u32) | hidden,
        spassword("New Key").id(21_string),
    });
}

static void declareMenus() {
    // In the order of Owner, as the loop below pairs types[i] with menus()[i].
    CType* const types[] = {
        &(item(polledItem) | refresh(1000)),
        &(item(notifiedItem) | with({senable(), scomment()})),
        &(list(polledList) | refresh(2000)),
        &list(notifiedList),
        &(list(refetchedList) | refetchEach),
        &(list(polledRules) | ordered | refresh(5000)),
        &(list(notifiedRules) | ordered),
        &(list(watchedRules) | ordered | refresh(2000) | refreshFlags(statusDetails)),
    };
    for (unsigned i = 0; i < std::size(types); ++i) {
        CService service(group, menus()[i].name, menus()[i].name, 500);
        service.add(*types[i]);
        // The key form goes into the service of its list, where the list's "Key..." looks for it.
        // Items have no such entry and get no form.
        if (menus()[i].isList) service.add(newKey(i));
        getServiceManager()->addService(service.service());
    }
}
// clang-format on

// At the router

static const std::map<Text, sample::Text> texts = {{"Name", {1}},    {"Prefix", {10}},
                                                   {"Target", {11}}, {"Key", {21}},
                                                   {"Code", {22}},   {"Comment", sample::comment}};
static const std::map<Text, sample::Number> numbers = {{"Size", {2}},     {"Hits", {8}},  {"Rate", {12}},
                                                       {"Timeout", {13}}, {"Mode", {14}}, {"Weight", {18}},
                                                       {sentAtOnce, {24}}};
static const std::map<Text, sample::Flag> flags = {
    {"Limited", {3}}, {"Extra", {17}}, {"Disabled", sample::disabled}};
static const std::map<Text, Text> zeros = {{"Timeout", ""}, {"Mode", "auto"}}; // what a form shows for 0
static constexpr const char* actions[] = {"jump", "limit", "drop"};

// Fields that don't fit the tables above, because their text is made from several numbers, an
// address, an array or a name, or because complete() needs them by themselves.
constexpr sample::Flag hasPort{4};
constexpr sample::Number port{6}, hits{8}, action{9};
constexpr sample::Numbers servers{7};
constexpr sample::Address peer{15}, access{19}, accessMask{20};
constexpr sample::Address6 peer6{16};
constexpr sample::Mac mac{23};

// The router gives each new object what is its own.
static Answer complete(DemoRouter& router, Section& section, unsigned id, nv::message& fields) {
    static const Section::Accept keepOneFamily = sample::keepingOneFamily({{peer, peer6}});
    // These defaults go in only where the message has no value, so what came with the object
    // stays.
    if (!fields.hasU32(hits.number)) hits.set(fields, 0);
    if (!fields.hasU32(peer.number) && !fields.hasField(nv::addr6Type | peer6.number))
        peer.set(fields, "0.0.0.0");
    if (mac.of(fields).empty()) mac.set(fields, "02:00:00:00:00:07");
    return keepOneFamily(router, section, id, fields);
}

// All menus start from one set of values, collected in a single message. "Key" isn't among them,
// so no object has a key until somebody sets one.
void declare(DemoRouter& router) {
    declareMenus();
    // Like a real router, it leaves out "not disabled" and an empty comment.
    sample::Fields first{mac("02:00:00:00:00:07")};
    for (auto [field, value] : {std::pair{"Name", "n1"},
                                {"Access", "1.0.0.0/24"},
                                {"Size", "2"},
                                {"Limited", "yes"},
                                {"Port", "3"},
                                {"Servers", "4, 5"},
                                {"Hits", "0"},
                                {"Action", "jump"},
                                {"Prefix", "p6"},
                                {"Target", "t7"},
                                {"Rate", "8"},
                                {"Timeout", ""},
                                {"Mode", "auto"},
                                {"Peer", "10.0.0.9"},
                                {"Extra", "yes"},
                                {"Weight", "10"},
                                {"Code", "c12"}})
        first.merge(write(field, value));
    for (const Menu& menu : menus()) {
        // For an item isOrdered isn't looked at; for a list it chooses between the two kinds.
        // "Key" is listed under the secrets, and stored() accordingly promises all fields but that
        // one.
        const SectionPlan plan{.path = menu.path,
                               .name = "thing",
                               .kind = !menu.isList     ? Section::item
                                       : menu.isOrdered ? Section::ordered
                                                        : Section::unordered,
                               .commands = {{errandOf("Run").command}},
                               .secrets = {texts.at("Key").number},
                               .addressField = access.number,
                               .maskField = accessMask.number,
                               .accept = complete};
        Section& section = router.add(plan);
        // This second section takes just the command for new keys and gets no objects.
        router.add({.path = keyPath(menu),
                    .kind = Section::commandsOnly,
                    .commands = {{errandOf("New Key").command}}});
        const unsigned count = menu.isList ? 3 : 1;
        for (unsigned i = 0; i < count; ++i) {
            // The message is reused from object to object and from menu to menu, so the name is
            // written anew before each put: n1, n2 and n3 in a list, n1 for an item.
            first.merge(write("Name", "n" + std::to_string(i + 1)));
            if (!menu.isList) first.merge(write(sentAtOnce, "0"));
            section.put(menu.isList ? section.newID() : itemID, {true, first});
        }
    }
}

// Fields that the message lacks get no entry, so the result of a partial message is partial too.
// Callers that need a value for an absent field have to add it, as stored() does.
Values read(const nv::message& message) {
    Values values;
    for (const auto& [label, field] : texts)
        if (message.hasField(nv::stringType | field.number)) values[label] = field.of(message).c_str();
    for (const auto& [label, field] : numbers)
        if (message.hasU32(field.number)) values[label] = std::to_string(field.of(message));
    for (const auto& [label, field] : flags)
        if (message.hasBool(field.number)) values[label] = field.of(message) ? "yes" : "no";
    // This has to follow the loop over the numbers, as it replaces the "0" that was written there.
    for (const auto& [label, zero] : zeros)
        if (values.contains(label) && values[label] == "0") values[label] = zero;
    if (message.hasU32(peer.number)) values["Peer"] = ip4ToString(message.findU32(peer.number)).c_str();
    // Without an IPv4 address the entry is created empty here and becomes the IPv6 text alone.
    // With both in one message the two texts would run together.
    if (message.hasField(nv::addr6Type | peer6.number))
        values["Peer"] += ip6ToString(peer6.of(message)).c_str();
    if (message.hasU32(access.number))
        values["Access"] = Text(ip4ToString(message.findU32(access.number)).c_str()) + "/" +
                           std::to_string(std::popcount(unsigned(accessMask.of(message))));
    // The flag decides, not the number: if it is false, the text is empty whatever port the
    // message has besides.
    if (message.hasBool(hasPort.number))
        values["Port"] = hasPort.of(message) ? std::to_string(port.of(message)) : "";
    // The number is the index into actions and has to be below 3.
    if (message.hasU32(action.number)) values["Action"] = actions[action.of(message)];
    if (const nv::bytes address = mac.of(message); !address.empty())
        values["MAC Address"] = mac2string(address).c_str();
    if (message.hasArray(nv::arrayType | nv::u32Type | servers.number)) {
        // Creating the entry before the loop makes an empty array an empty text, whereas an absent
        // array leaves no entry. The servers 4 and 5 become "4, 5".
        Text& joined = values["Servers"];
        for (unsigned server : servers.of(message))
            joined += (joined.empty() ? "" : ", ") + std::to_string(server);
    }
    return values;
}

nv::message write(const Text& field, const Text& value) {
    // For "" and "auto" strtoul finds no digits and gives 0, which read() turns back into those
    // texts by way of zeros. So "Timeout" and "Mode" need no case of their own.
    const unsigned number = std::strtoul(value.c_str(), nullptr, 10);
    if (texts.contains(field)) return texts.at(field)(value.c_str());
    if (numbers.contains(field)) return numbers.at(field)(number);
    if (flags.contains(field)) return flags.at(field)(value == "yes");
    if (field == "Port") return sample::Fields{hasPort(!value.empty()), port(number)};
    // The place in the array is the number, so "limit" gives 1. The value has to be one of the
    // three names.
    if (field == "Action") return action(std::ranges::find(actions, value) - actions);
    // The text after the slash isn't read: the mask is that of a /24, as declare() and
    // anotherValue() use no other.
    if (field == "Access")
        return sample::Fields{access(value.substr(0, value.find('/')).c_str()), accessMask("255.255.255.0")};
    if (field == "Peer") return value.find(':') == Text::npos ? peer(value.c_str()) : peer6(value.c_str());
    // Whatever field is left is taken for "Servers". "4, 5" is split into "4" and " 5", and
    // std::stoul skips the space. An empty text has no parts and gives an empty array; a part
    // without a number throws.
    vector<unsigned> all;
    std::stringstream stream(value);
    for (Text part; std::getline(stream, part, ',');) all.push_back(std::stoul(part));
    return servers(all);
}

// Works for a save of the form and for the "New Key" form alike, since both send the key under
// number 21.
Text keyIn(const nv::message& request) { return texts.at("Key").of(request).c_str(); }

// The first number is 101. The count runs on through the whole process, so the values a seed types
// depend on what ran before it.
unsigned newNumber() {
    static unsigned last = 100;
    return ++last;
}

Text anotherValue(const Text& field, const Text& now) {
    const unsigned number = newNumber();
    const Text plain = std::to_string(number), high = std::to_string(number >> 8),
               low = std::to_string(number & 0xff);
    const bool isEven = number % 2 == 0;
    if (flags.contains(field)) return now == "yes" ? "no" : "yes";
    // From "jump" it goes to "limit" for an odd number and to "drop" for an even one; from either
    // of these it goes back to "jump".
    if (field == "Action") return actions[now == actions[0] ? 1 + isEven : 0];
    if (field == "Access") return (isEven ? "1." : "2.") + high + "." + low + ".0/24";
    // The decimal digits are read as hexadecimal ones, which is valid for up to four of them: 301
    // gives "2001:db8::301".
    if (field == "Peer") return isEven ? "10.1." + high + "." + low : "2001:db8::" + plain;
    if (field == "Mode") return isEven && now != "auto" ? "auto" : plain;
    // Every third number clears the field. It may be empty already, in which case User::edit()
    // leaves it alone.
    if (field == "Port" || field == "Timeout") return number % 3 == 0 ? "" : plain;
    return plain;
}

// The section has to exist, so declare() must have run for this router before.
Section& sectionOf(DemoRouter& router, const Menu& menu) {
    return *router.objects.find(menu.path, !menu.isList);
}

std::vector<unsigned> listObjects(DemoRouter& router, const Menu& menu) {
    std::vector<unsigned> ids;
    sectionOf(router, menu).visit(noID, 0, [&](unsigned id, const nv::message&) {
        ids.push_back(id);
        return true;
    });
    return ids;
}

Values stored(DemoRouter& router, const Menu& menu, unsigned id) {
    Values values = read(sectionOf(router, menu).get(id).fields);
    // Insert leaves an entry alone that read() has found, so these texts stand in only for absent
    // fields. "Disabled" and "Comment" are added just for menus that have them.
    values.insert({{"Timeout", ""}, {"Hits", "0"}, {"MAC Address", ""}});
    if (menu.hasMarks) values.insert({{"Disabled", "no"}, {"Comment", ""}});
    return values;
}

} // namespace things
