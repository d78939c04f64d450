#include "app/entry.h"

#include "app/application.h"
#include "app/constructors.h"
#include "app/crashreporter.h"
#include "base/client.h"
#include "base/reference.h"
#include "platform/crash.h"
#include "wtk/drawing/drawingobjects.h"

static const char* const* runOptions = nullptr; // the host's array: names and values in turn

string getRunOption(const string& name) {
    for (const char* const* option = runOptions; option && *option; option += 2)
        if (name == *option) return option[1];
    return {};
}

void run(void* stackTop, const char* router, const char* user, const char* password) {
    forbidCoreFiles();
    installCrashHandler(stackTop);
    runConstructors();
    const Reference<IAppHooks> application = createApplication(router, user, password);
    startApp(getModule(), application, "gradek");
}

void runEx(void* stackTop, const char* router, const char* user, const char* password,
           const char* const* options) {
    runOptions = options;
    run(stackTop, router, user, password);
}
