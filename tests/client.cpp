#include "tests/client.h"

#include "base/client.h"
#include "base/map.h"

static map<string, string>& options() {
    static map<string, string> options;
    return options;
}
static unsigned crashSocket = 0xFFFFFFFF;
static IWindow* mainWindow = nullptr;

void setRunOption(const string& name, const string& value) { options()[name] = value; }
unsigned getCrashSocket() { return crashSocket; }
void setMainWindow(IWindow* windowOrNull) { mainWindow = windowOrNull; }

[[gnu::weak]] string getRunOption(const string& name) { return options()[name]; }
[[gnu::weak]] void setCrashSocket(unsigned socket) { crashSocket = socket; }
[[gnu::weak]] IWindow* getMainWindow() { return mainWindow; }
