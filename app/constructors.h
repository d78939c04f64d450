#pragma once

// The start-up functions of the library and its add-ons, in the order in which they registered (entry.h). One
// that registers others while they run gets them called too.
void runConstructors();
