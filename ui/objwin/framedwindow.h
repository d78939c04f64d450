#pragma once

#include "ui/objwin/objectpane.h"
#include "ui/objwin/objectpanewindow.h"
#include "wtk/bars/statusbar.h"
#include "wtk/bars/toolbar.h"
#include "wtk/panes/isurroundedpane.h"
#include "wtk/winmgr/messagebox.h"

// What the windows around one object pane share: a frame, a column of buttons, a status bar, and the way from
// a button through the check of the fields to the deed.
//
// The frame's destroy listener holds the window, and so do its buttons until then. Whatever waits for a
// look-up, a question or the router holds it too, and may find it closed.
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

    // Building. Buttons that declarations add stand behind a gap with that id, and count on from there.
    Toolbar* makeToolbar(const Insets& margins);
    void addOwnButton(int id, const string& text, EventListener* listener);
    void setExtraButtonGap(int id, bool needed);
    unsigned addStatusPart(int weight); // its number; a window without a bar gets one at its bottom

    // The listener hears once all fields are right, which may take a look-up; else the first error is shown.
    void whenValid(EventListener* proceed);
    // A window has one question at a time, which goes unanswered when the window closes.
    void ask(const string& title, const string& text, EventListener* answered);

    void close();
    virtual void closed() {}

    const Reference<IObject> object;
    const Reference<ObjectPane> pane;
    const Reference<ISurroundedPane> frame;
    Reference<Toolbar> toolbar; // or none
    Reference<IStatusBar> statusBar;

private:
    void dropQuestion();
    void onDestroyed(IEvent*);

    Reference<IMessageBox> question;
    unsigned statusParts = 0;
    int gapID = 0, nextButtonID = 0;
};

// A frame on the desktop, under the object's name.
ISurroundedPane* createFrameFor(IObject* object, int verticalGap);
