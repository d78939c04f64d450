#include "api/routing/showerror.h"

#include <cstdio>

#include "api/message/message.h"
#include "api/message/protocol.h"
#include "api/routing/refusals.h"
#include "base/log.h"

static void logError(const string& title, const string& text) { cout << title << ": " << text << endl; }

static ErrorBox errorBox = logError;

void setErrorBox(ErrorBox box) { errorBox = box ? box : logError; }

void showError(const string& title, const string& text) {
    (CommandOnRows::admitsBox() ? errorBox : logError)(title, text);
}

void showError(const string& whatFailed, const nv::message& reply) {
    unsigned code;
    string text;
    if (!isError(reply, &code, &text)) return;
    char line[512];
    snprintf(line, sizeof line, "%s - %s (%d)", whatFailed.c_str(), getErrorDescription(code, text).c_str(),
             code & 0xfff);
    showError("Kestrune Gradek Error", line);
}

string getErrorDescription(unsigned code, const string& routerText) {
    if (!routerText.empty()) return routerText;
    switch (code) {
    case ERROR_BRKPATH:
    case ERROR_NOTIMP:
        return "feature is not implemented";
    case ERROR_UNKNOWNID:
    case ERROR_UNKNOWNNEXTID:
        return "object doesn't exist";
    case ERROR_EXISTS:
        return "object already exists";
    case ERROR_NOTALLOWED:
        return "not permitted";
    case ERROR_BUSY:
        return "busy";
    case ERROR_TIMEOUT:
        return "timeout";
    default:
        return "action failed";
    }
}
