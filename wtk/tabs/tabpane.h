#pragma once

#include "wtk/window/iwindow.h"

class IMessage;

// A window with several pages, of which one is shown. Nobody is told when the page changes.
class ITabPane : public IWindow {
public:
    static constexpr unsigned castId = 11;

    // The page must be a window. Pages are sorted by `order`; pages of equal order stay as they were added.
    // Returns the page's index, which is valid until the next page is added.
    virtual int addTab(const string& title, IBase* page, unsigned order) = 0;
    virtual IBase* getPage(const string& title) = 0; // null when there is none
    virtual void selectNextTab(bool forward) = 0;
    virtual void select(int index) = 0;
    virtual int getSelected() = 0; // -1: none
    virtual int getCount() = 0;
    virtual void setTabShown(int index, bool shown) = 0; // a tab that is not shown can't be selected by users
    virtual void loadState(IMessage* record) = 0;
    virtual void saveState(IMessage* record) = 0;
};

// A pane with a row of tabs along the top. When the tabs don't all fit, a menu at the end of the row lists
// them. getText returns the titles of the tabs that are shown, with a tab character between them.
ITabPane* createTabbedPane();

// A pane without tabs, which shows the title of the current page along the top. Only the program changes the
// page.
ITabPane* createOneTabPane();
