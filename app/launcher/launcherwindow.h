#pragma once

#include "app/launcher/imenuentry.h"
#include "base/eventlistener.h"
#include "wtk/window/iwindow.h"

// A list with one row for each child of an entry; a row that has children itself opens a further list beside
// this one. The open lists form a chain. Only the first list, the launcher in the main window, gets mouse
// messages, and it hands each point down the chain.
class LauncherList : public IWindow {
public:
    explicit LauncherList(IMenuEntry* group);

    IMenuEntry* getGroup() const { return group; }

    void destroyed() override { closeNext(); }
    Point computeSize(int, int) override;

protected:
    // moveTo and pressAt return whether the point lies on a row of this list or of a list further down the
    // chain.
    bool moveTo(const Point& point);
    bool pressAt(const Point& point);
    bool releaseAt(const Point& point, Reference<IMenuEntry>& picked); // whether the release ends the choice

    void highlight(IMenuEntry* entry);
    bool closeNext(); // whether a list was open beside this list
    void paintRows(IDC* dc, int left, int right);

    bool opensLists = true; // false: the list only highlights the row under the mouse

private:
    IMenuEntry* findRow(const Point& point);
    void openNext(IMenuEntry* entry);
    Rect findPlaceBeside(IMenuEntry* entry, const Point& size);
    void openHighlighted(IEvent*) { openNext(highlighted); }

    const Reference<IMenuEntry> group;
    const int rowHeight;
    Reference<IMenuEntry> highlighted; // or null
    Reference<LauncherList> next;      // lies open beside the row of `opened`
    Reference<IMenuEntry> opened;
    const Reference<EventListener> restListener; // of the timer that runs while the mouse rests on a row
};

class LauncherPopup : public LauncherList {
public:
    using LauncherList::LauncherList;

    void realize(IWindow* parent) override;
    bool isTopWindow() override { return true; }
    void paint(IDC* dc) override;
};

// The launcher itself. At rest it only highlights the row under the mouse. A press on a row begins a
// "choice": the groups' lists open, and stay open until an entry is picked or a button is pressed elsewhere.
class LauncherWindow : public LauncherList {
public:
    explicit LauncherWindow(IMenuEntry* root);

    void entriesChanged();

    void realize(IWindow* parent) override;
    bool onMsg(unsigned message, unsigned wParam, long lParam, long* result) override;
    bool onKeyDown(int key, int flags) override;
    void onFocusLost() override { endChoice(); }
    void onCursorLost() override;
    void paint(IDC* dc) override;

private:
    void onMove(const Point& point);
    void onPress(unsigned message, unsigned keys, const Point& point);
    void onRelease(const Point& point);
    void endChoice();

    Reference<IWindow> focusBefore; // gets the focus back when the choice ends
};
