#pragma once

#include <concepts>
#include <initializer_list>

#include "gen/type/slot.h"

// Slots and conditions that several types declare alike. A slot belongs to one type, so each type needs a
// list of its own: a function makes it.
class SlotList {
public:
    SlotList& add(Slot& slot);
    SlotList& add(SlotCondition& condition);
    SlotList& add(const SlotList& other);

    vector<Slot*> slots;
    vector<SlotCondition*> conditions;
};

SlotList& slotList();

// One line of a menu's table.
class SlotRow {
public:
    SlotRow(Slot& slot) : slot(&slot) {}
    SlotRow(SlotCondition& condition) : condition(&condition) {}
    SlotRow(const SlotList& list) : list(&list) {}

    // Through the `add` of a type, a list or a slot that holds others. A row that it has no `add` for is a
    // wrong declaration.
    template<class Holder> static void addAll(Holder& holder, std::initializer_list<SlotRow> rows) {
        const SlotList all = gather(rows);
        for (Slot* each : all.slots) holder.add(AnyKind{each});
        if constexpr (requires { holder.add(*all.conditions[0]); }) {
            for (SlotCondition* each : all.conditions) holder.add(*each);
        } else if (!all.conditions.empty()) {
            refuse(all.conditions[0]);
        }
    }

private:
    struct AnyKind {
        template<std::derived_from<Slot> Kind> operator Kind&() const {
            auto* asKind = dynamic_cast<Kind*>(slot);
            if (!asKind) refuse(slot);
            return *asKind;
        }
        Slot* slot;
    };

    static SlotList gather(std::initializer_list<SlotRow> rows);
    [[noreturn]] static void refuse(const Slot* misplaced);
    [[noreturn]] static void refuse(const SlotCondition* misplaced);

    Slot* slot = nullptr;
    SlotCondition* condition = nullptr;
    const SlotList* list = nullptr;
};
