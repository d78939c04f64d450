#include "app/errorbox.h"

#include "api/routing/showerror.h"
#include "base/eventlistener.h"
#include "wtk/window/iwindow.h"
#include "wtk/winmgr/messagebox.h"

static unsigned openBoxes = 0;

bool isErrorShown() { return openBoxes; }

void showErrorsInBoxes() {
    setErrorBox([](const string& title, const string& text) {
        ++openBoxes;
        IMessageBox* const box = showMessageBox(title, text, nullptr);
        castTo<IWindow>(box)->addDestroyListener(bindFunction([](IEvent*) { --openBoxes; }));
    });
}
