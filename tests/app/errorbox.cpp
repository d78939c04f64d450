#include "app/errorbox.h"

#include "api/routing/showerror.h"
#include "tests/print.h"
#include "tests/wtk/windowtest.h"

using ErrorBoxes = WindowTest;

TEST_F(ErrorBoxes, ShowWhatFailed) {
    showErrorsInBoxes();
    showError("Couldn't upload", "The file is too large.");
    IWindow* focused = IWindow::getFocusWindow();
    ASSERT_TRUE(focused);
    EXPECT_EQ(focused->getTopParent()->getText(), "Couldn't upload");
    testdesk::stroke(VK_RETURN);
    EXPECT_FALSE(IWindow::getFocusWindow());
    setErrorBox(nullptr);
}
