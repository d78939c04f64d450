#pragma once

#include "base/string.h"
#include "base/vector.h"
#include "wtk/window/iwindow.h"

// The small window with an explanation. A widget only creates it, in getTooltipWindow: the main loop shows it
// beside a mouse that rests for a second, and hides it at the next key, button or move.
class Tooltip : public IWindow {
public:
    static constexpr unsigned castId = 2;

    Tooltip();

    virtual void addLines(const string& text); // splits the text into lines at its line feeds

    void realize(IWindow* owner) override;
    void* cast(unsigned id) override { return id == castId ? this : IWindow::cast(id); }
    bool onMsg(unsigned message, unsigned wParam, long lParam, long* result) override;
    bool isTopWindow() override { return true; }
    Point computeSize(int, int) override;
    string getText() override;

private:
    void paintLines();

    vector<string> lines;
    int lineHeight = 0;
};

Tooltip* createTooltip(const string& text);

// The main loop calls this before it dispatches a message. True: the message must not be dispatched.
bool trackTooltip(const MSG& message);
