#pragma once

#include "ui/tablepane/itablepane.h"

// A frame on the desktop around one table pane, or around tabs with a pane each. It is filled like a pane:
// every call goes to the pane that was added last, except setMargins, load and save, which are for the whole
// window. It casts to the frame's IWindow, and keeps itself alive until the frame is destroyed.
class ITableWindow : public ITablePane {
public:
    static constexpr unsigned castId = 1010;

    // Only for a tabbed window, which has no pane until addPane is called.
    virtual void addPane(const string& title) = 0;
    virtual void addTab(const string& title, IBase* content) = 0; // anything that casts to a window

    // The pane that is being filled. For later calls keep this pane, since the window forwards to its newest.
    virtual ITablePane* getPane() = 0;
};

ITableWindow* createTableWindow(const string& title, bool tabbed);
