#pragma once

// From now on the errors of api/routing/showerror.h are shown in message boxes. For the start of the client.
void showErrorsInBoxes();
