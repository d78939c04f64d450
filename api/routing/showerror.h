#pragma once

#include "base/string.h"

namespace nv {
class message;
}

// Tells the user in a message box. Most refusals of a command on many rows are only logged: see refusals.h.
void showError(const string& title, const string& text);
// Says what failed and why. A reply that is no error shows nothing.
void showError(const string& whatFailed, const nv::message& reply);

// The router's own text, or ours for the error's number when it sent none.
string getErrorDescription(unsigned code, const string& routerText);

// Who shows the message boxes. Until the application has set one, errors go to the log.
using ErrorBox = void (*)(const string& title, const string& text);
void setErrorBox(ErrorBox box);
