#pragma once

#include "api/container/ifactory.h"
#include "api/message/protocol.h"

// A factory that makes objects with `maker`. If a `kindField` is given, that field of the message tells the
// object's kind, and a kind that was added with addKind is made by its own function.
IObjectFactory* createFunctionFactory(ObjectMaker maker, unsigned kindField = noID);
