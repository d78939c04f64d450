#pragma once

#include <concepts>
#include <initializer_list>

#include "gen/holders/cenum.h"
#include "gen/type/cmap.h"
#include "gen/type/condition.h"
#include "gen/type/slotlist.h"

// The words in which menus are written. A word sets public fields of a declaration; what a field means is
// told beside it, in the header that each heading below names. `|` applies a word and gives back its left
// side with the C++ type unchanged, so that words can be chained:
//
//     cmap("Address").path(20, 1) | refetchEach | with({
//         snetwork("Address").id(1_be32, 3_be32) | nonZero | width(100),
//         senum("Interface").id(10_u32)          | values(ifacePath()),
//         senable(), scomment(),
//     }) | named("Address", "Address")
//
// Calls such as `id` and `path` come first, then the words. A word that a kind of slot or type doesn't have
// doesn't compile. A word that takes `auto&` serves every kind with a field of that name, so this file
// needn't include the headers of those kinds.

template<class T>
concept Declaration = std::derived_from<T, Slot> || std::derived_from<T, CType> ||
    std::same_as<T, SlotCondition> || std::same_as<T, SlotList>;

template<Declaration Kind, class Word> Kind& operator|(Kind& declaration, const Word& word) {
    word(declaration);
    return declaration;
}

// clang-format off
inline namespace words {

// These add rows (slots, conditions and SlotLists) to a type, to a SlotList, or to a slot that holds other
// slots. Don't keep such a word in a variable: its rows live only until the end of the statement.
using SlotRows = std::initializer_list<SlotRow>;
inline auto with(SlotRows rows)       { return [=](auto& holder) { SlotRow::addAll(holder, rows); }; }
inline auto withReply(SlotRows rows)  { return [=](auto& type) { SlotRow::addAll(type.reply(), rows); }; }
inline auto withStatus(SlotRows rows) { return [=](auto& type) { SlotRow::addAll(type.status(), rows); }; }

// Every slot (type/slot.h)
inline auto when(const char* condition) { return [=](Slot& slot) { slot.condName = condition; }; }
inline auto unit(const char* text)      { return [=](Slot& slot) { slot.unit = text; }; }
inline auto width(int pixels)           { return [=](Slot& slot) { slot.width = pixels; }; }
inline auto tag(int attribute)          { return [=](Slot& slot) { slot.tag = attribute; }; }
inline constexpr auto noColumn     = [](Slot& slot) { slot.width = Slot::noColumn; };
inline constexpr auto columnHidden = [](Slot& slot) { slot.columnHidden = true; };
inline constexpr auto hidden       = [](Slot& slot) { slot.hidden = true; };
inline constexpr auto overrides    = [](Slot& slot) { slot.override = true; };
inline constexpr auto fieldFilter  = [](Slot& slot) { slot.fieldFilter = true; };
inline constexpr auto unitInCells  = [](Slot& slot) { slot.unitInCells = true; };

// Slots that hold a value (ASlot and ATextSlot in type/slot.h)
inline auto values(ValueList list) { return [=](ATextSlot& slot) { slot.values = list.holder; }; }
inline constexpr auto sorted   = [](ATextSlot& slot) { slot.sorted = true; };
inline constexpr auto optional = [](ASlot& slot) { slot.optional = true; };
inline constexpr auto readOnly = [](auto& slotOrType) { slotOrType.readOnly = true; };
// The value in a new record. The arguments go to the slot's setDefault: def(1500), def("admin"), def(true),
// def(1, 10).
template<class... Parts> auto def(Parts... value) { return [=](auto& slot) { slot.setDefault(value...); }; }
// The number that means "not set". It stands after def, which would overwrite it in an snumber.
inline auto unsetValue(unsigned value) { return [=](auto& slot) { slot.unsetValue = value; }; }
inline constexpr auto fromLogin = [](auto& textOrSet) { textOrSet.loginDefault = true; };

// Texts (slots/single/text.h)
inline auto minLength(unsigned bytes) { return [=](auto& text) { text.minLen = bytes; }; }
inline auto maxLength(unsigned bytes) { return [=](auto& text) { text.maxLen = bytes; }; }
inline auto characters(int count)     { return [=](auto& text) { text.fieldWidth = count; }; }
inline auto lines(unsigned count)     { return [=](auto& text) { text.lines = count; }; }
inline constexpr auto nonEmpty   = [](auto& text) { text.minLen = 1; };
inline constexpr auto untilAdded = [](auto& password) { password.untilAdded = true; };
inline constexpr auto whileAskedFor = [](auto& password) { password.whileAskedFor = true; };

// Numbers, ranges and times (slots/single/number.h, range.h, times.h, changerate.h)
inline auto range(long long min, long long max) { return [=](auto& slot) { slot.min = min, slot.max = max; }; }
inline auto atLeast(long long min)              { return [=](auto& slot) { slot.min = min; }; }
inline auto atMost(long long max)               { return [=](auto& slot) { slot.max = max; }; }
inline auto scale(unsigned parts)               { return [=](auto& slot) { slot.scale = parts; }; }
inline auto bar(int offset, unsigned full)      { return [=](auto& fixed) { fixed.barOffset = offset, fixed.barScale = full; }; }
inline auto rateOf(const char* counter)         { return [=](auto& rate) { rate.source = counter; }; }
inline constexpr auto hexadecimal = [](auto& slot) { slot.base = 16; };
inline constexpr auto today       = [](auto& date) { date.today = true; };
inline constexpr auto countsDown  = [](auto& age) { age.countsDown = true; };

// Addresses (slots/single/address.h, mac.h)
inline constexpr auto nonZero       = [](auto& address) { address.zeroAllowed = false; };
inline constexpr auto hostBits      = [](auto& network) { network.strict = false; };
inline constexpr auto addressRange  = [](auto& network) { network.rangeMode = true; };
inline constexpr auto required      = [](auto& mac) { mac.required = true; };
inline constexpr auto randomDefault = [](auto& mac) { mac.randomDefault(); };

// Choices and sets (slots/single/choice.h)
template<class Number> requires(sizeof(typename Number::Value) == sizeof(unsigned))
auto otherwise(Number& other)             { return [&](auto& slot) { slot.otherSlot = &other; }; }
inline auto boxColumns(unsigned count)    { return [=](auto& set) { set.columns = count; }; }
inline constexpr auto radio      = [](auto& slot) { slot.radio = true; };
inline constexpr auto radioPlain = [](auto& slot) { slot.radio = slot.radioPlain = true; };
inline constexpr auto byValue    = [](auto& slot) { slot.byValue = true; };
inline constexpr auto inTitle    = [](auto& slot) { slot.inTitle = true; };
inline constexpr auto inOneRow   = [](auto& set) { set.columns = 0; };
inline constexpr auto compact    = [](auto& set) { set.columns = 0, set.compact = true; }; // a labelled row

// Lists (slots/compound/list.h)
inline auto of(ATextSlot& element)         { return [&](auto& list) { list.elementSlot = &element; }; }
inline auto minEntries(unsigned count)     { return [=](auto& list) { list.minCount = count; }; }
inline auto maxEntries(unsigned count)     { return [=](auto& list) { list.maxCount = count; }; }
inline auto initialEntries(unsigned count) { return [=](auto& list) { list.initialCount = count; }; }
inline constexpr auto sharedField = [](auto& list) { list.sharedField = true; };

// Tuples and unions (slots/compound/tuple.h, union.h). `choice` adds an alternative to a union for one value
// of its selector; `with` adds alternatives for the values 0, 1, 2, ...
inline auto separator(const char* text)            { return [=](auto& tuple) { tuple.separator = text; }; }
inline auto prefix(const char* text)               { return [=](auto& tuple) { tuple.prefix = text; }; }
inline auto choice(unsigned value, ATextSlot& slot) { return [=, &slot](auto& either) { either.add(value, slot); }; }
inline constexpr auto sideBySide  = [](auto& tuple) { tuple.split = true; };
inline constexpr auto firstGrows  = [](auto& tuple) { tuple.flow = true; };
inline constexpr auto secondGrows = [](auto& tuple) { tuple.flow = true, tuple.flowOrientation = false; };
inline constexpr auto keepsChoice = [](auto& either) { either.hasSelector = true; };
inline constexpr auto hostNames   = [](auto& either) { either.ipAddressEdit = true; };

// Tabs and flags (slots/layout/page.h, slots/status/flag.h)
inline auto pageOrder(unsigned order)  { return [=](auto& tab) { tab.order = order; }; }
inline auto flagGroup(unsigned number) { return [=](auto& flag) { flag.group = number; }; }
inline constexpr auto lastPage = [](auto& tab) { tab.order = tab.lastOrder; };
inline constexpr auto reuse    = [](auto& tab) { tab.reuse = true; };
inline constexpr auto heading  = [](auto& tab) { tab.heading = true; };
inline constexpr auto inverted = [](auto& flag) { flag.inverted = true; };

// Buttons that send a command (slots/commands/command.h). They also take the words command, question, title,
// icon and resetOnOpen, and their arguments through `with`.
inline auto failText(const char* text) { return [=](auto& doit) { doit.failText = text; }; }
inline auto typeName(const char* name) { return [=](auto& doit) { doit.typeName = name; }; }
inline auto proposedFor(const char* argument) { return [=](auto& doit) { doit.proposedFor = argument; }; }
inline constexpr auto noObject  = [](auto& doit) { doit.maxObjects = 0; };
inline constexpr auto oneObject = [](auto& doit) { doit.maxObjects = 1; };
inline constexpr auto menuEntry = [](auto& doit) { doit.menuEntry = true; };
inline constexpr auto endsRun   = [](auto& doit) { doit.endsRun = true; };

// Other buttons, and links to other menus (slots/commands/button.h, link.h)
inline auto buttonId(int id)          { return [=](auto& button) { button.buttonId = id; }; }
inline auto keySlot(const char* slot) { return [=](auto& entry) { entry.keySlot = slot; }; }
inline constexpr auto inTable     = [](auto& button) { button.inTable = true; };
inline constexpr auto opensOnly   = [](auto& entry) { entry.runAtOnce = false; };
inline constexpr auto closeSource = [](auto& entry) { entry.closeSource = true; };
inline constexpr auto tableButton = [](auto& entry) { entry.tableButton = true; };
inline constexpr auto noButton    = [](auto& entry) { entry.noButton = true; };

// Slots that hold other slots (slots/layout/group.h, deck.h, table.h; slots/compound/autoset.h;
// slots/status/statusbar.h, status.h). `keys` looks the group's members up at once, so it stands after
// `with`.
inline auto keys(std::initializer_list<const char*> members) {
    return [=](auto& group) { for (const char* name : members) group.key(name); };
}
inline auto selectedBy(const char* slot) { return [=](auto& deck) { deck.selectorName = slot; }; }
inline auto withDetails(SlotRows rows)   { return [=](auto& table) { SlotRow::addAll(table.details(), rows); }; }
inline auto wrapping(Slot& slot)         { return [&](auto& autoset) { autoset.slot = &slot; }; }
inline constexpr auto byCondition       = [](auto& deck) { deck.byCondition = true; };
inline constexpr auto noLabels          = [](auto& statusBar) { statusBar.noLabels = true; };
inline constexpr auto startWithServices = [](auto& status) { status.startWithServices = true; };

// Graphs (slots/status/graph.h)
inline auto historySince(const char* slot) { return [=](auto& graph) { graph.history = true, graph.baseTimeName = slot; }; }
inline auto valueOffset(unsigned lift)     { return [=](auto& graph) { graph.valueOffset = lift; }; }
inline auto valueRange(unsigned top)       { return [=](auto& graph) { graph.valueRange = top; }; }

// Conditions (type/condition.h)
inline constexpr auto omitUnless     = [](SlotCondition& condition) { condition.omitUnless = true; };
inline constexpr auto readOnlyUnless = [](SlotCondition& condition) { condition.readOnlyUnless = true; };
inline constexpr auto hideViews      = [](SlotCondition& condition) { condition.hideViews = true; };
inline constexpr auto keepsValues    = [](SlotCondition& condition) { condition.keepsValues = true; };

// Every type (type/ctype.h). `named` and `alias` look their slot up at once, so they stand after `with`.
inline auto named(const char* title, const char* slot, const char* prefix = nullptr) {
    return [=](auto& type) { type.name(title, slot, prefix); };
}
inline auto named(const char* title, Slot& slot, const char* prefix = nullptr) {
    return [=, &slot](auto& type) { type.name(title, &slot, prefix); };
}
inline auto title(const char* text)            { return [=](auto& typeOrSlot) { typeOrSlot.title = text; }; }
inline auto alias(const char* slot)            { return [=](CType& type) { type.alias(slot); }; }
inline auto treeOn(const char* slot)           { return [=](CType& type) { type.treeOn(slot); }; }
inline auto iconOn(const char* slot)           { return [=](auto& type) { type.iconOn(slot); }; }
inline auto icon(int id, unsigned key = 0)     { return [=](auto& type) { type.icon(id, key); }; }
inline auto icon(const void* module, int id, unsigned key = 0) {
    return [=](auto& type) { type.icon(module, id, key); };
}
inline auto icons(CIconList& list)             { return [&](auto& type) { type.icons(list); }; }
inline auto color(const char* condition, int red, int green, int blue) {
    return [=](CType& type) { type.color(condition, red | green << 8 | blue << 16); };
}
inline auto italicWhen(const char* condition)  { return [=](CType& type) { type.attrConditionName = condition; }; }
inline auto onlyIf(Predicate* predicate)       { return [=](CType& type) { type.predicate = predicate; }; }
inline auto paneColumns(int layout)            { return [=](CType& type) { type.paneColumns = layout; }; }
inline constexpr auto unlisted = [](CType& type) { type.unlisted = true; };

// Maps (type/cmap.h, which also tells what "details" are)
inline auto windowTitle(const char* text)  { return [=](CMap& map) { map.windowTitle = text; }; }
inline auto refresh(unsigned milliseconds) { return [=](auto& mapOrItem) { mapOrItem.refreshPeriod = milliseconds; }; }
inline auto refreshFlags(unsigned details) { return [=](CMap& map) { map.refreshFlags = details; }; }
inline auto openArgument(unsigned details) { return [=](CMap& map) { map.openArgument = details; }; }
inline auto listCommand(unsigned number)   { return [=](CMap& map) { map.listCommand = number; }; }
inline auto listLimit(unsigned objects, const char* text) {
    return [=](CMap& map) { map.listArgument = objects, map.listText = text; };
}
inline constexpr auto noTable     = [](auto& mapOrQuery) { mapOrQuery.noTable = true; };
inline constexpr auto autoStart   = [](CMap& map) { map.autoStart = true; };
inline constexpr auto noAdd       = [](CMap& map) { map.canAdd = false; };
inline constexpr auto noCopy      = [](CMap& map) { map.canCopy = false; };
inline constexpr auto noMove      = [](CMap& map) { map.movable = false; };
inline constexpr auto removable   = [](CMap& map) { map.removable = true; };
inline constexpr auto ordered     = [](CMap& map) { map.ordered = true; };
inline constexpr auto refetchEach = [](CMap& map) { map.refetchEach = true; };

// Items (type/citem.h)
inline auto refreshArgument(unsigned details) { return [=](auto& item) { item.refreshArgument = details; }; }
inline auto getCommand(unsigned number)       { return [=](auto& item) { item.getCommand = number; }; }
inline auto setCommand(unsigned number)       { return [=](auto& item) { item.setCommand = number; }; }
inline constexpr auto fetchedAtStart = [](auto& item) { item.pending = true; };
inline constexpr auto alwaysSent     = [](auto& item) { item.isOrder = true; };
inline constexpr auto neverReopens   = [](auto& item) { item.reopens = false; };

// Commands (type/cdoit.h)
inline auto command(unsigned number) {
    return [=](auto& doit) { if constexpr (requires { doit.cmd; }) doit.cmd = number; else doit.command = number; };
}
inline auto question(const char* text)   { return [=](auto& doit) { doit.question = text; }; }
inline auto buttonText(const char* text) { return [=](auto& doit) { doit.buttonText = text; }; }
inline auto errorTitle(const char* text) { return [=](auto& doit) { doit.errorTitle = text; }; }
inline auto beforeRun(void (*hook)())    { return [=](auto& doit) { doit.beforeRun = hook; }; }
inline constexpr auto resetOnOpen = [](auto& doit) { doit.resetOnOpen = true; };

// Queries and actions (type/cquery.h, caction.h)
inline auto startCommand(unsigned number)     { return [=](auto& type) { type.startCommand = number; }; }
inline auto pollCommand(unsigned number)      { return [=](auto& action) { action.pollCommand = number; }; }
inline auto cancelCommand(unsigned number)    { return [=](auto& type) { type.cancelCommand = number; }; }
inline auto pollPeriod(unsigned milliseconds) { return [=](auto& type) { type.pollPeriod = milliseconds; }; }
inline auto pollArgument(unsigned details)    { return [=](auto& query) { query.pollArgument = details; }; }
inline auto maxRows(unsigned rows)            { return [=](auto& query) { query.queryArgument = rows; }; }
inline auto stampOn(const char* slot)         { return [=](auto& action) { action.stampSlotName = slot; }; }
inline constexpr auto orderedResults = [](auto& query) { query.orderedResults = true; };
inline constexpr auto treeResults    = [](auto& query) { query.treeResults = true; };
inline constexpr auto followNewest   = [](auto& query) { query.resultsFlag = true; };
inline constexpr auto noCloseButton  = [](auto& query) { query.noCloseButton = true; };
// The window closes when the action stops.
inline constexpr auto windowFlag     = [](auto& action) { action.windowFlag = true; };

} // namespace words
// clang-format on
