#pragma once

// From now on the errors of api/routing/showerror.h are shown in message boxes. Called when the client
// starts.
void showErrorsInBoxes();
bool isErrorShown(); // whether the user has yet to close such a box
