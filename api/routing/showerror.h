#pragma once

#include "base/string.h"

namespace nv {
class message;
}

// Tells the user in a message box. Most refusals of a command on many rows are only logged: see refusals.h.
void showError(const string& title, const string& text);
// Shows what failed and why. Shows nothing if the reply is no error.
void showError(const string& whatFailed, const nv::message& reply);

// The router's own text, or, if the router sent no text, the client's text for the error's number.
string getErrorDescription(unsigned code, const string& routerText);

// The function that shows the message boxes. Until the application has set it, errors go to the log.
using ErrorBox = void (*)(const string& title, const string& text);
void setErrorBox(ErrorBox box);
