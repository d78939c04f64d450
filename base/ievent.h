#pragma once

#include "base/ibase.h"

// What a listener is told. Each kind of event is an interface derived from this one.
class IEvent : public virtual IBase {};
