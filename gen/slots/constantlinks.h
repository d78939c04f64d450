#pragma once

#include "gen/type/slot.h"

// What a link (SContextMenu::link) runs to put a constant into a slot of the object that it opens, whatever
// the source is.
template<auto constant> void conv_const(Slot*, void*, Slot* target, void* targetRecord) {
    target->valueIn<decltype(constant)>(targetRecord) = constant;
}

// Each puts the value in its name into the target: `.link("Type", conv_const_4)` sets "Type" to 4.
inline constexpr auto conv_const_0 = conv_const<0u>, conv_const_1 = conv_const<1u>,
                      conv_const_3 = conv_const<3u>, conv_const_4 = conv_const<4u>;
inline constexpr auto conv_const_true = conv_const<true>;
