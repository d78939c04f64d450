#pragma once

#include "ui/objwin/objectpane.h"
#include "ui/objwin/objectpanewindow.h"
#include "wtk/bars/statusbar.h"
#include "wtk/bars/toolbar.h"
#include "wtk/panes/isurroundedpane.h"
#include "wtk/winmgr/messagebox.h"

// What the windows around one object pane share: a frame, a column of buttons, a status bar, and the checking
// of the fields before a button's action runs.
//
// The frame's destroy listener and the buttons' listeners keep the window alive until the frame is destroyed.
// A listener that waits for a look-up, a question or the router holds the window too, and may find it closed.
class FramedWindow : public ObjectPaneWindow {
public:
    void* cast(unsigned id) override;

    void addStatusField(void* value, IConvertor* convertor, bool onlyIfSet, int weight) override;
    void addToStatusRow(IWindow* widget) override;
    int addButton(EventListener* listener, const string& text, int id) override;
    void setButtonVisible(int id, bool visible) override;

protected:
    FramedWindow(IObject* object, int layout, ISurroundedPane* frame);
    IObjectPane* getInnerPane() override { return pane; }

    // Building. The buttons that declarations add stand after the gap whose id is given to setExtraButtonGap,
    // and get the ids that follow.
    Toolbar* makeToolbar(const Insets& margins);
    void addOwnButton(int id, const string& text, EventListener* listener);
    void setExtraButtonGap(int id, bool needed);
    unsigned addStatusPart(int weight); // answers its number; makes the status bar if there is none

    // Calls `proceed` if all fields are valid, which may have to wait for a look-up; otherwise shows the
    // first error.
    void whenValid(EventListener* proceed);
    // A window has one question at a time, which goes unanswered when the window closes.
    void ask(const string& title, const string& text, EventListener* answered);
    bool isAsking() const { return question; }

    void close();
    virtual void closed() {}

    const Reference<IObject> object;
    const Reference<ObjectPane> pane;
    const Reference<ISurroundedPane> frame;
    Reference<Toolbar> toolbar; // may be null
    Reference<IStatusBar> statusBar;

private:
    void dropQuestion();
    void onDestroyed(IEvent*);

    Reference<IMessageBox> question;
    unsigned statusParts = 0;
    int gapID = 0, nextButtonID = 0;
};

// A frame on the desktop, with the object's name as its title.
ISurroundedPane* createFrameFor(IObject* object, int verticalGap);
