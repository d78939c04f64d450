#pragma once

// Calls the start-up functions of the library and its add-ons, in the order in which they were registered
// (entry.h). Functions that are registered during the run are called too.
void runConstructors();
