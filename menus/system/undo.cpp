#include "api/routing/handler.h"
#include "api/routing/inturn.h"
#include "api/routing/showerror.h"
#include "api/services.h"
#include "app/mainwindow.h"
#include "menus/menus.h"

static constexpr unsigned historyPath[] = {17, noID};
static constexpr unsigned undoCommand = 0x80001, redoCommand = 0x80002;
static constexpr int undoButton = 1, redoButton = 2, undoIcon = 2108, redoIcon = 2109;

namespace {

// Two buttons of the main window with which the router takes its last change back, or makes it again.
class UndoService : public IService {
public:
    string getName() override { return "undo"; }
    void init() override {
        addButton(undoButton, undoIcon, "Undo", undoCommand, "Could not Undo");
        addButton(redoButton, redoIcon, "Redo", redoCommand, "Could not Redo");
    }

private:
    static void addButton(int id, int icon, const char* name, unsigned command, const char* failure) {
        Toolbar* toolbar = getMainToolbar();
        toolbar->addButton(id, {}, getLibraryIcon(icon), nullptr, name);
        toolbar->setButtonTabStop(id, false);
        toolbar->setButtonListener(
            id, bindFunction([=](IEvent*) {
                const auto onReply = [=](const nv::message& reply) { showError(failure, reply); };
                requestInTurn(command, historyPath, {}, bindReply(onReply), Deed::history);
            }));
    }
};

} // namespace

IService* undoService() { return new UndoService; }
