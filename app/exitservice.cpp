#include "app/exitservice.h"

#include "api/services.h"
#include "app/launcher/launcher.h"
#include "app/mainwindow.h"
#include "base/client.h"

namespace {

class ExitService : public IService {
public:
    string getName() override { return "exit"; }
    void start() override { addToLauncher(this, "Exit", 1000); }
    // No saved layout may end the client.
    IWindowProducer* getProducer(const string&) override { return nullptr; }
    IBase* createWindow() override {
        if (auto* window = dynamic_cast<MainWindow*>(getMainWindow())) window->shutDown();
        return nullptr;
    }
};

} // namespace

IService* createExitService() { return new ExitService; }
