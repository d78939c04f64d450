#pragma once

#include "base/ibase.h"

// What listeners are told. Each kind of event is an interface of its own, derived from this one.
class IEvent : public virtual IBase {};
