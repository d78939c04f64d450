#include "app/errorbox.h"

#include <algorithm>

#include "api/routing/showerror.h"
#include "base/reference.h"
#include "base/vector.h"
#include "wtk/window/iwindow.h"
#include "wtk/winmgr/messagebox.h"

static vector<Reference<IMessageBox>> boxes; // some may have been closed

bool isErrorShown() {
    return std::ranges::any_of(boxes, [](const Reference<IMessageBox>& box) {
        auto* const window = dynamic_cast<IWindow*>(box.get());
        return window && window->isRealized();
    });
}

void showErrorsInBoxes() {
    setErrorBox([](const string& title, const string& text) {
        if (!isErrorShown()) boxes.clear();
        boxes.push_back(showMessageBox(title, text, nullptr));
    });
}
