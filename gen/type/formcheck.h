#pragma once

#include <initializer_list>

class CType;

enum class FormWindow {
    object,  // has tabs or cells, as the type declares them
    action,  // has neither
    command, // as `object`, but takes no buttons
    wizard,  // has only tabs, which are its steps, and shows no other objects
};

// Stops the start over a form that could never be built, whatever the object and the user; it would stop the
// client when it is opened. What only some objects would show, and the window can't hold, is left out of all
// forms instead. `parts` are the types that fill the form one after the other.
void checkForm(FormWindow window, std::initializer_list<CType*> parts);
