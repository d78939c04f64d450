#pragma once

#include "platform/desktop.h"
#include "wtk/window/iwindow.h"

class MDIPane;

// The area of the main window in which the client's windows live as frames. There is one in a process.
class MDIDesktop : public IWindow {
public:
    static constexpr unsigned castId = 106;
    static constexpr int smallestSide = 100;

    MDIDesktop();
    ~MDIDesktop() override;

    virtual void activatePane(IWindow* pane); // raises it and gives it the focus
    IWindow* getActivePane() const;           // null when there is none
    void closeActivePane();
    void cyclePanes(bool forward); // activates the frame below the top frame; backward, the bottom frame

    void bringToFront(IWindow* pane); // raises a frame that has the focus already, and marks it as active
    void placeBelow(IWindow* pane, IWindow* above); // for a new frame that is to open right below another
    void removePane(IWindow* pane);   // for a frame that closes; if it was active, the next frame takes over

    void realize(IWindow* parent) override;
    void destroyed() override;
    void onFocus() override; // passes the focus on to the active frame
    void* cast(unsigned id) override { return id == castId ? this : IWindow::cast(id); }
    bool onMsg(unsigned message, unsigned wParam, long lParam, long* result) override;
    void add(IWindow* child) override;
    void remove(IWindow* child) override;
    void layout() override;
    Point computeSize(int width, int height) override;

private:
    void paintEmptyArea();

    vector<MDIPane*> panes;    // from the top down; a frame is removed when it is destroyed
    MDIPane* active = nullptr; // one of `panes`, or null
};

MDIDesktop* createMDIDesktop();

// The application offers every message here before all else. True: the message is handled. Ctrl+Tab and F6
// cycle through the frames (backward with Shift), F4 closes the active frame, and a mouse move over a frame's
// border shows the sizing cursor. Keys that are typed in a message box don't reach the frames behind the box.
bool processMDIKey(const MSG& message);
