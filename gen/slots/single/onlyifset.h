#pragma once

class Slot;

// Stands among the rows behind the optional slot of that name, whose field is then sent only while it is set.
// Where the user has unset a value that the router has told, the empty value is sent: without it, the
// router's would stay.
Slot& sonlyIfSet(const char* slotName);
