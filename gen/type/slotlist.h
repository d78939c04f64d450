#pragma once

#include <concepts>
#include <initializer_list>

#include "gen/type/slot.h"

// Slots and conditions that several types declare alike. A slot can belong to one type only, so write a
// function that makes the list, and call it anew for each type.
class SlotList {
public:
    SlotList& add(Slot& slot);
    SlotList& add(SlotCondition& condition);
    SlotList& add(const SlotList& other);

    vector<Slot*> slots;
    vector<SlotCondition*> conditions;
};

SlotList& slotList();

// One row in the braces of `with`: a slot, a condition or a SlotList.
class SlotRow {
public:
    SlotRow(Slot& slot) : slot(&slot) {}
    SlotRow(SlotCondition& condition) : condition(&condition) {}
    SlotRow(const SlotList& list) : list(&list) {}

    // Adds the rows through the `add` of the holder: a type, a SlotList, or a slot that holds other slots. A
    // row of a kind that the holder has no `add` for is a wrong declaration.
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
    // Converts to whichever kind of slot the holder's `add` takes, and checks the kind at run time.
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
