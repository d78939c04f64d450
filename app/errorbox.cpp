#include "app/errorbox.h"

#include "api/routing/showerror.h"
#include "wtk/winmgr/messagebox.h"

void showErrorsInBoxes() {
    setErrorBox([](const string& title, const string& text) { showMessageBox(title, text, nullptr); });
}
