#include "api/services.h"
#include "app/launcher/launcher.h"
#include "menus/menus.h"
#include "menus/system/logging.h"
#include "menus/system/logview.h"

namespace {

// Follows the router's log from the login on, whether its window is open or not.
class LogService : public IService {
public:
    string getName() override { return "log"; }
    void init() override { addToLauncher(this, "Log", 500); }
    void start() override { store.startFollowing(); }
    IBase* createWindow() override { return createLogWindow(store, logViewMap(), logFilterMap()); }
    using IService::createWindow;

private:
    LogStore store;
};

} // namespace

IService* logService() { return new LogService; }
