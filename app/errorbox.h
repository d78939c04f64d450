#pragma once

// From now on the errors of api/routing/showerror.h are shown in message boxes. Called when the client
// starts.
void showErrorsInBoxes();
