#pragma once

#include "api/container/ifactory.h"
#include "api/message/protocol.h"

// Makes objects with a plain function, or with the function of their kind where a field tells it.
IObjectFactory* createFunctionFactory(ObjectMaker maker, unsigned kindField = noID);
