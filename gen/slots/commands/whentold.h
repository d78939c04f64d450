#pragma once

#include <functional>

class IObject;

// Calls `next` once the router has told the settings as they are now: at once, if the client follows them. If
// the router refuses or stays silent, the user hears that instead.
void whenTold(IObject* settings, const std::function<void()>& next);
