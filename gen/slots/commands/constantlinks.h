#pragma once

#include "gen/type/slot.h"

// A converter for SContextMenu::link that ignores the source, and puts a constant into a slot of the object
// that the link opens.
template<auto constant> void conv_const(Slot*, void*, Slot* target, void* targetRecord) {
    target->valueIn<decltype(constant)>(targetRecord) = constant;
}

// Each of these stores the value that its name ends with: `.link("Type", conv_const_4)` sets "Type" to 4.
inline constexpr auto conv_const_0 = conv_const<0u>, conv_const_1 = conv_const<1u>,
                      conv_const_3 = conv_const<3u>, conv_const_4 = conv_const<4u>;
inline constexpr auto conv_const_true = conv_const<true>;
