#pragma once

#include "api/message/member.h"
#include "app/dashboard/dashboard.h"

class IConvertor;
class IObject;

// An applet that shows one field of an object of the router and follows its changes. The object must have an
// owner, which reports those changes.
IApplet* monitorApplet(const string& label, IObject* object, const member& field, IConvertor* convertor);
