#pragma once

#include <concepts>
#include <initializer_list>

#include "gen/holders/cenum.h"
#include "gen/type/cmap.h"
#include "gen/type/condition.h"
#include "gen/type/slotlist.h"

// The words in which menus are written. A word sets public fields of a declaration, where their meaning is
// told; `|` applies it and gives back what stood before it, with its kind:
//
//     cmap("Address").path(20, 1) | refetchEach | with({
//         snetwork("Address").id(1_be32, 3_be32) | nonZero | width(100),
//         senum("Interface").id(10_u32)          | values(ifacePath()),
//         senable(), scomment(),
//     }) | named("Address", "Address")
//
// Calls such as `id` and `path` come first, then the words. A word that a kind doesn't have doesn't compile.
// One that takes `auto&` serves every kind with a field of that name, and needs none of their headers here.

template<class T>
concept Declaration = std::derived_from<T, Slot> || std::derived_from<T, CType> ||
    std::same_as<T, SlotCondition> || std::same_as<T, SlotList>;

template<Declaration Kind, class Word> Kind& operator|(Kind& declaration, const Word& word) {
    word(declaration);
    return declaration;
}

// clang-format off
inline namespace words {

// The rows of a type, of a list, or of a slot that holds others: slots, conditions and lists of them. Such a
// word is used on the spot, for its rows end with the statement.
using SlotRows = std::initializer_list<SlotRow>;
inline auto with(SlotRows rows)       { return [=](auto& holder) { SlotRow::addAll(holder, rows); }; }
inline auto withReply(SlotRows rows)  { return [=](auto& type) { SlotRow::addAll(type.reply(), rows); }; }
inline auto withStatus(SlotRows rows) { return [=](auto& type) { SlotRow::addAll(type.status(), rows); }; }

// Every slot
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

// Slots that hold a value
inline auto values(ValueList list) { return [=](ATextSlot& slot) { slot.values = list.holder; }; }
inline constexpr auto sorted   = [](ATextSlot& slot) { slot.sorted = true; };
inline constexpr auto optional = [](ASlot& slot) { slot.optional = true; };
inline constexpr auto readOnly = [](auto& slotOrType) { slotOrType.readOnly = true; };

// Slots that shape windows and tables

// Conditions
inline constexpr auto omitUnless     = [](SlotCondition& condition) { condition.omitUnless = true; };
inline constexpr auto readOnlyUnless = [](SlotCondition& condition) { condition.readOnlyUnless = true; };
inline constexpr auto hideViews      = [](SlotCondition& condition) { condition.hideViews = true; };

// Every type. `named` and `alias` look their slot up at once, so they stand after the rows.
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

// Maps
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

// Items
inline auto refreshArgument(unsigned details) { return [=](auto& item) { item.refreshArgument = details; }; }
inline auto getCommand(unsigned number)       { return [=](auto& item) { item.getCommand = number; }; }
inline auto setCommand(unsigned number)       { return [=](auto& item) { item.setCommand = number; }; }
inline constexpr auto fetchedAtStart = [](auto& item) { item.pending = true; };

// Commands
inline auto command(unsigned number)     { return [=](auto& doit) { doit.command = number; }; }
inline auto question(const char* text)   { return [=](auto& doit) { doit.question = text; }; }
inline auto buttonText(const char* text) { return [=](auto& doit) { doit.buttonText = text; }; }
inline auto errorTitle(const char* text) { return [=](auto& doit) { doit.errorTitle = text; }; }
inline auto beforeRun(void (*hook)())    { return [=](auto& doit) { doit.beforeRun = hook; }; }
inline constexpr auto resetOnOpen = [](auto& doit) { doit.resetOnOpen = true; };

// Queries and actions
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
inline constexpr auto windowFlag     = [](auto& action) { action.windowFlag = true; };

} // namespace words
// clang-format on
