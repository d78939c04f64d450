#include "tests/menus/seeds/things.h"

#include "api/services.h"
#include "base/address.h"
#include "demo/data/office.h"
#include "gen/menu.h"
#include "menus/shared/addresses.h"
#include "menus/shared/details.h"
#include "menus/shared/matchers.h"

namespace things {

static constexpr unsigned handler = 200; // of the router; no real menu has it
enum Owner : unsigned { polledItem, notifiedItem, polledList, notifiedList, refetchedList, mixedList };

const std::vector<Menu>& menus() {
    static const std::vector<Menu> all = {
        {"Polled Item", {handler, polledItem}, false, true},
        {"Notified Item", {handler, notifiedItem}, false, false},
        {"Polled List", {handler, polledList}, true, true},
        {"Notified List", {handler, notifiedList}, true, false},
        {"Refetched List", {handler, refetchedList}, true, false},
        {"Mixed List", {handler, mixedList}, true, true}, // notified and polled, as the firewall's rules
    };
    return all;
}

// clang-format off
static SlotList& fields() {
    return slotList() | with({
        sbool("Limited").id(3_bool),
        sstring("Name").id(1_string) | width(60),
        snumber("Size").id(2_u32)    | width(60),
        matcher("Port", 4_bool, 5_bool, snumber().id(6_u32)) | when("limited"),
        smultiNumber("Servers").id(7_u32s) | of(snumber()),
        snumber("Timeout").id(13_u32) | optional,
        senum("Mode").id(14_u32)     | values({{0, "auto"}}) | otherwise(snumber()),
        eitherAddress("Peer", 15_be32, 16_addr6),
        section("Extra", 17_bool, {snumber("Weight").id(18_u32)}),
        snumber("Hits").id(8_u32)    | readOnly | width(60),
        senum("Action").id(9_u32)    | values({"jump", "limit", "drop"}),
        sdeck() | selectedBy("Action") | with({
            spane(0), sstring("Prefix").id(10_string),
                      sstring("Target").id(11_string),
            spane(1), snumber("Rate").id(12_u32),
        }),
        scond("limited").on("Limited", createTruePredicate()),
    });
}

static CItem& item(Owner owner) { return citem(menus()[owner].name).path(handler, owner) | with({fields()}); }

static CMap& list(Owner owner) {
    return cmap(menus()[owner].name).path(handler, owner) | with({fields(), senable(), scomment()}) | named("Thing", "Name");
}

static void declareMenus() {
    CType* const types[] = {
        &(item(polledItem) | refresh(1000)),
        &item(notifiedItem),
        &(list(polledList) | refresh(2000)),
        &list(notifiedList),
        &(list(refetchedList) | refetchEach),
        &(list(mixedList) | ordered | refresh(2000) | refreshFlags(statusDetails)),
    };
    for (unsigned i = 0; i < std::size(types); ++i)
        getServiceManager()->addService(CService(group, menus()[i].name, menus()[i].name, 500).add(*types[i]).service());
}
// clang-format on

constexpr sample::Text name{1}, prefix{10}, target{11};
constexpr sample::Number size{2}, port{6}, hits{8}, action{9}, rate{12}, timeout{13}, mode{14}, weight{18};
constexpr sample::Flag limited{3}, hasPort{4}, extra{17};
constexpr sample::Address peer{15};
constexpr sample::Address6 peer6{16};
constexpr sample::Numbers servers{7};

void declare(DemoRouter& router) {
    declareMenus();
    // Like a real router, it leaves out "not disabled", an empty comment and a timeout that is not set.
    const sample::Fields first{name("n1"),      size(2), limited,          hasPort,      port(3),
                               servers({4, 5}), hits(0), action(0),        prefix("p6"), target("t7"),
                               rate(8),         mode(0), peer("10.0.0.9"), extra,        weight(10)};
    for (const Menu& menu : menus()) {
        const auto kind = !menu.isList                ? Section::item
                          : menu.path[1] == mixedList ? Section::ordered
                                                      : Section::unordered;
        const SectionPlan plan{.path = menu.path,
                               .name = "thing",
                               .kind = kind,
                               .accept = sample::keepingOneFamily({{peer, peer6}})};
        menu.isList ? router.add(plan, {first, first}) : router.add(plan, {first});
    }
}

Values read(const nv::message& message) {
    static constexpr const char* actions[] = {"jump", "limit", "drop"};
    Values values;
    for (auto [label, field] :
         {std::pair{"Name", name}, {"Prefix", prefix}, {"Target", target}, {"Comment", sample::comment}})
        if (message.hasField(nv::stringType | field.number)) values[label] = field.of(message).c_str();
    for (auto [label, field] : {std::pair{"Size", size},
                                {"Hits", hits},
                                {"Rate", rate},
                                {"Timeout", timeout},
                                {"Mode", mode},
                                {"Weight", weight}})
        if (message.hasU32(field.number)) values[label] = std::to_string(field.of(message));
    for (auto [label, field] :
         {std::pair{"Limited", limited}, {"Extra", extra}, {"Disabled", sample::disabled}})
        if (message.hasBool(field.number)) values[label] = field.of(message) ? "yes" : "no";
    for (auto [label, zero] : {std::pair{"Timeout", ""}, {"Mode", "auto"}})
        if (values.contains(label) && values[label] == "0") values[label] = zero;
    if (message.hasU32(peer.number)) values["Peer"] = ip4ToString(message.findU32(peer.number)).c_str();
    if (message.hasField(nv::addr6Type | peer6.number))
        values["Peer"] += ip6ToString(peer6.of(message)).c_str();
    if (message.hasBool(hasPort.number))
        values["Port"] = hasPort.of(message) ? std::to_string(port.of(message)) : "";
    if (message.hasU32(action.number)) values["Action"] = actions[action.of(message)];
    if (message.hasArray(nv::arrayType | nv::u32Type | servers.number)) {
        Text& joined = values["Servers"];
        for (unsigned server : servers.of(message))
            joined += (joined.empty() ? "" : ", ") + std::to_string(server);
    }
    return values;
}

static Section& sectionOf(DemoRouter& router, const Menu& menu) {
    return *router.objects.find(menu.path, !menu.isList);
}

void countHit(DemoRouter& router, const Menu& menu, unsigned id) {
    Section& section = sectionOf(router, menu);
    router.set(section, id, {hits(hits.of(section.get(id).fields) + 1)});
}

Values stored(DemoRouter& router, const Menu& menu, unsigned id) {
    Values values = read(sectionOf(router, menu).get(id).fields);
    values.insert({"Timeout", ""});
    if (menu.isList) values.insert({{"Disabled", "no"}, {"Comment", ""}, {"Hits", "0"}});
    return values;
}

Values defaults() {
    return {{"Name", ""},       {"Size", "0"},       {"Limited", "no"}, {"Port", ""},   {"Servers", ""},
            {"Action", "jump"}, {"Prefix", ""},      {"Target", ""},    {"Rate", "0"},  {"Timeout", ""},
            {"Mode", "auto"},   {"Peer", "0.0.0.0"}, {"Extra", "no"},   {"Weight", "0"}};
}

} // namespace things
