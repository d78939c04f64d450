#pragma once

#include "platform/com.h"

class IStatusText;
class IWindow;

// Shows a control of the class that somebody provides (platform/com.h) inside of a window. Answers the
// control's own window, for the host to place, or 0 when there is no such control. Whoever keeps the control
// keeps it running, and releases it. Its status texts go to `status`, if there is one.
HWND createActiveXControl(IWindow* host, const GUID& classId, IUnknown** control, IStatusText* status);
