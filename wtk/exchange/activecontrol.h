#pragma once

#include "platform/com.h"

class IStatusText;
class IWindow;

// Creates a control of a class that somebody provides (platform/com.h), to be shown in `host`. Returns the
// control's own window, for the host to place, or 0 when there is no such control. The caller gets a
// reference in `control`, which keeps the control running, and must release it. The control's status texts go
// to `status`, which may be null.
HWND createActiveXControl(IWindow* host, const GUID& classId, IUnknown** control, IStatusText* status);
