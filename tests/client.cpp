#include "tests/client.h"

#include "base/client.h"
#include "base/map.h"

static map<string, string>& options() {
    static map<string, string> options;
    return options;
}
static unsigned crashSocket = 0xFFFFFFFF;

void setRunOption(const string& name, const string& value) { options()[name] = value; }
unsigned getCrashSocket() { return crashSocket; }

string getRunOption(const string& name) { return options()[name]; }
void setCrashSocket(unsigned socket) { crashSocket = socket; }
