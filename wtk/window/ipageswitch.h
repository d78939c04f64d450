#pragma once

#include "base/ibase.h"

class IWindow;

// What moving the focus needs of a pane with tabs.
class IPageSwitch : public virtual IBase {
public:
    static constexpr unsigned castId = 203;

    virtual void selectNextTab(bool forward) = 0; // wraps around, and skips hidden tabs
    virtual void selectPage(IWindow* page) = 0;
};
