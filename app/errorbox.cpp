#include "app/errorbox.h"

#include "api/showerror.h"
#include "wtk/messagebox.h"

void showErrorsInBoxes() {
    setErrorBox([](const string& title, const string& text) { showMessageBox(title, text, nullptr); });
}
