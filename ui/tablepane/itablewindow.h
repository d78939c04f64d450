#pragma once

#include "ui/tablepane/itablepane.h"

// A frame on the desktop around one table pane, or around tabs with a pane each. It is filled like a pane:
// all goes to the pane that was added last, except the margins and the saved state, which are its own. It
// casts to the frame's IWindow, and holds itself until that is destroyed.
class ITableWindow : public ITablePane {
public:
    static constexpr unsigned castId = 1010;

    // Only with tabs, which have no pane until one is added.
    virtual void addPane(const string& title) = 0;
    virtual void addTab(const string& title, IBase* content) = 0; // anything that casts to a window

    virtual ITablePane* getPane() = 0; // the one that is being filled: keep this for later, not the window
};

ITableWindow* createTableWindow(const string& title, bool tabbed);
