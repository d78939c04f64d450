#pragma once

#include "platform/types.h"

// A press that comes at once after another, at the same place, is meant for what the user has just pressed,
// and not for what has come under the mouse since: the third click on a row must not press a button of the
// form that the second one has opened. So if another window lies there now, the press reaches nobody. It has
// this flag among its MK_ bits, by which a window can see to its own parts in the same way.
constexpr UINT MK_QUICK = 0x1000;
