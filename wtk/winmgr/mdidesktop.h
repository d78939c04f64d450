#pragma once

#include "platform/desktop.h"
#include "wtk/window/iwindow.h"

class MDIPane;

// The area of the main window in which the client's windows live as frames. There is one in a process.
class MDIDesktop : public IWindow {
public:
    static constexpr unsigned castId = 106;

    MDIDesktop();
    ~MDIDesktop() override;

    virtual void activatePane(IWindow* pane); // raises it and gives it the focus
    IWindow* getActivePane() const;           // null when there is none
    void closeActivePane();
    void cyclePanes(bool forward); // to the next lower one, or back

    void bringToFront(IWindow* pane); // which has the focus
    void removePane(IWindow* pane);   // which goes; the next one takes over from the active one

    void realize(IWindow* parent) override;
    void destroyed() override;
    void onFocus() override; // goes on to the active frame
    void* cast(unsigned id) override { return id == castId ? this : IWindow::cast(id); }
    bool onMsg(unsigned message, unsigned wParam, long lParam, long* result) override;
    void add(IWindow* child) override;
    void remove(IWindow* child) override;
    void layout() override;
    Point computeSize(int width, int height) override;

private:
    void paintEmptyArea();

    vector<MDIPane*> panes;    // from the top down; they leave when they are destroyed
    MDIPane* active = nullptr; // one of them
};

MDIDesktop* createMDIDesktop();

// The application's part: offer it every message before all else. Answers whether the message is done with:
// the keys Ctrl+Tab and F6, with Shift backwards, F4, and the mouse on the border of a frame.
bool processMDIKey(const MSG& message);
