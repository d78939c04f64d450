/*
 * Builds the table of samples that tests over every kind of view can run through. Each entry joins
 * a factory for one view with two starting records and the keys that edit it. A factory binds its
 * view to fields of the record by their address, so the record has to stay in its place for as
 * long as the view is in use. A test creates the view, sends the keys and compares what print()
 * makes of the record before and after.
 */
#include "tests/ui/view/everyview.h"

#include <sstream>

#include "values/convertors/networks.h"

namespace viewtest {

// All fields go into the text, also those that the sample at hand doesn't edit, so a stray write
// to a neighbouring field shows up when two prints are compared. A record with its default values
// prints as "" 0 0 0 (0 0).
std::string Record::print() const {
    std::ostringstream out;
    // The quotes make blanks at the ends of the text visible in a failure message, where " pass
    // word" and "pass word" would otherwise look alike.
    out << '"' << text.c_str() << "\" " << number << ' ' << second << ' ' << flag << " (" << pair.first << ' '
        << pair.second << ')';
    // The list comes last, with a blank before each element, so its length needs no mark of its
    // own: {80, 22} adds " 80 22" and an empty list adds nothing.
    for (unsigned element : list) out << ' ' << element;
    return out.str();
}

// The factories for list elements hand over a bare pointer, so the type is restored here; value
// must therefore point to an unsigned. The name may stay empty where a surrounding view, such as a
// tuple or a list, carries the label.
static IView* choice(void* value, Names* names, const char* name = "") {
    return enumView(name, static_cast<unsigned*>(value), names, false);
}

// The table is built at the first call and shared by later ones, so a test must copy a record
// before it changes it. The outer lambdas capture nothing because they become plain function
// pointers: what a view needs has to come in through the record and the names. Where wrongKeys is
// left out it is null, and where a record is {} all its fields have their defaults.
const std::vector<Sample>& getSamples() {
    using R = Record&;
    using N = Names*;
    // Blanks, a tab and line ends at the edges are what a text can lose when an editor or a
    // convertor tidies it, so an untouched field has to send them back unchanged.
    const Record words{.text = "uplink"}, blanks{.text = " pass word\t "},
        lines{.text = " :put 1\n:put 2\n "};
    // The number 2 has a name in the lists built for the radio buttons below, while 77 has none
    // there, so a view on 77 must keep a value that it can't offer as a choice.
    const Record two{.number = 2}, unlisted{.number = 77}, address{.number = ip("10.0.0.1")};
    // With the flag set, views that join a checkbox to a number start with the box ticked, and the
    // space in their keys then clears it.
    const Record negated{.number = 2, .flag = true}, negatedUnlisted{.number = 77, .flag = true};
    // Every box has its bit in one of the words, and there are bits without a box.
    const Record members{.pair = {0b0100, 0b1010}}, strayMembers{.pair = {0xF004, 0x0F0A}};
    // clang-format off
    static const std::vector<Sample> samples = {
        {"Text", [](R r, N) { return textView("Name", &r.text, textConvertor(1, 12), 0, 1); }, words, blanks, "x", "far too long a name"},
        {"Number", [](R r, N) { return textView("MTU", &r.number, numberConvertor(10, 1, 100, none, 0), 0, 1); }, two, {}, "7", "x"},
        {"Network", [](R r, N) { return textView("Network", &r.pair, networkConvertor(true, false), 0, 1); },
            {.pair = {ip("10.0.0.0"), ip("255.0.0.0")}}, {.pair = {ip("10.0.0.1"), ip("255.0.255.0")}}, "1.2.3.0/24", "x"},
        {"Lines", [](R r, N) { return textView("Note", &r.text, anyText(), 8, 2); }, words, lines, "x"},
        {"Notifying", [](R r, N) { return notifyingTextView("Chain", &r.text, anyText(), 0); }, words, blanks, "x"},
        {"Password", [](R r, N) { return passwordView("Password", &r.text); }, words, blanks, "x"},
        {"Secret", [](R r, N) { return secretView("Secret", &r.text, anyText()); }, words, blanks, "x"},
        {"Address", [](R r, N) { return ipAddressView("Gateway", &r.number, ipConvertor(true)); }, address, {}, "10.0.0.2", "nowhere"},
        {"ReadOnly", [](R r, N) { return textAreaView("Status", &r.text, anyText(), 0, 0); }, words, blanks, nullptr},
        {"ReadOnlyLines", [](R r, N) { return textAreaView("Issuer", &r.text, anyText(), 8, 2); }, {.text = "one\ntwo"}, lines, nullptr},
        {"ReadOnlySecret", [](R r, N) { return secretView("Key", &r.text, anyText(), true); }, words, blanks, nullptr},
        {"ReadOnlyUnset", [](R r, N) { return slotTextAreaView("Age", &r.number, numbers(), 0); }, two, {.number = none}, nullptr},
        {"ReadOnlyOption", [](R r, N) { return optTextAreaView("Limit", &r.flag, &r.number, numbers()); }, negated, unlisted, nullptr},
        {"ReadOnlyFlag", [](R r, N) { return checkBoxView("Running", &r.flag); }, negated, negated, nullptr},
        {"Flag", [](R r, N) { return notifyingCheckBoxView("Log", &r.flag); }, negated, negated, " "},
        {"NotAlone", [](R r, N) { return notView("Invert", &r.flag); }, negated, negated, " "},
        {"Not", [](R r, N n) { return notView(&r.flag, choice(&r.number, n, "In. Interface")); }, negated, negatedUnlisted, " "},
        {"OnOff", [](R r, N) { return offView("SYN", &r.pair, 1); }, {.pair = {0, 2}}, {.pair = {0xF2, 0x0F}}, " "},
        {"Choice", [](R r, N n) { return choice(&r.number, n, "Interface"); }, two, unlisted, "b\r"},
        {"Radio", [](R r, N) { return radioView("Mode", &r.number, new Names({{1, "ap"}, {2, "station"}}), false); }, two, unlisted, " "},
        {"Combo", [](R r, N n) { return comboView("List", &r.text, textConvertor(1, 12), n, true, 0); }, words, blanks, "x", "far too long a name"},
        {"ComboOfNames", [](R r, N n) { return comboView("Via", &r.number, enumConvertor(n, 0, false), n, true, 0); }, two, unlisted, "bridge", "x"},
        {"NumberCombo", [](R r, N n) { return numberComboView("Port", &r.number, namedValueConvertor(n, numbers(10, 50)), n, false, 0); }, two, unlisted, "20", "x"},
        {"SmallSet", [](R r, N) { return smallSetView("Bands", &r.pair, new Names({{1, "a"}, {2, "b"}, {3, "g"}}), true); }, members, strayMembers, " "},
        {"Default", [](R r, N) { return defaultView("Cost", &r.number, numbers(), textView("Cost", &r.number, numbers(), 0, 1), mbr_type<unsigned>()); },
            two, {.number = none}, "7", "x"},
        {"DefaultAddress", [](R r, N) { return ipAddressDefaultView("Server", &r.number, ipConvertor(false), mbr_type<unsigned>()); }, {}, {}, "10.0.0.2", "nowhere"},
        {"DefaultChoice", [](R r, N n) { return defaultView("Pool", &r.number, enumConvertor(n, 0, false), choice(&r.number, n), mbr_type<unsigned>()); },
            two, unlisted, "b\r"},
        {"Option", [](R r, N) { return optionalView(&r.flag, "Timeout", textView({}, &r.number, numbers(), 0, 1), "s"); }, negated, {.number = 500}, "7", "x"},
        {"Tuple", [](R r, N n) { return tupleView("Rate", textView({}, &r.second, numbers(), 0, 1), choice(&r.number, n), "/"); }, two, unlisted, "7", "x"},
        {"List", [](R r, N) { return numberList(&r.list, 0, 2); }, {.list = {80, 22}}, {.list = {4, 3, 2, 1}}, "7", "x"},
        {"EmptyList", [](R r, N) { return numberList(&r.list); }, {}, {}, "7", "x"},
        {"ChoiceList", [](R r, N n) { return multiView("Slaves", &r.list, arrayAccessor(), elements([n](void* e) { return choice(e, n); }), 0, 30); },
            {.list = {2}}, {.list = {77, 2, 0}}, "b\r"},
        {"BitList", [](R r, N n) { return multiView("Types", &r.pair, bitsAccessor(), elements([n](void* e) { return choice(e, n); }), 0, 30); },
            {.pair = {4, 0}}, {.pair = {0x84, 0x34}}, "b\r"},
        {"ReadOnlyList", [](R r, N) { return multiView("Peers", &r.list, arrayAccessor(), elements([](void* e) { return textAreaView({}, e, numbers(), 0, 0); }), noMinCount, 0); },
            {.list = {5}}, {.list = {500, 2}}, nullptr},
        {"BareSet", [](R r, N) { return smallSetView("Flags", &r.pair, new Names({{1, "rx"}, {2, "tx"}, {3, "all"}}), false); }, members, strayMembers, " "},
        {"Set", [](R r, N) { return setView("Policies", &r.pair, new Names({{1, "read"}, {2, "write"}, {3, "reboot"}}), 2); }, members, strayMembers, " "},
        {"FramedRadio", [](R r, N) { return radioView("Kind", &r.number, new Names({{1, "router"}, {2, "bridge"}}), true); }, two, unlisted, " "},
        {"Script", [](R r, N) { return scriptView("Source", &r.text); }, {.text = ":put 1\n:put 2"}, lines, "x"},
    };
    // clang-format on
    return samples;
}

} // namespace viewtest
