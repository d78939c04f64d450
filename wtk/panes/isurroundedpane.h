#pragma once

#include "wtk/window/iwindow.h"

// A pane with a centre and up to four children around it: a SurroundedPane, or a frame that holds such a
// pane.
class ISurroundedPane : public IWindow {
public:
    static constexpr unsigned castId = 102;

    virtual void setMargins(const Insets& margins) = 0;
    virtual void setGaps(int horizontal, int vertical) = 0;
    virtual void setCenter(IWindow* window) = 0;
    virtual void setTop(IWindow* window) = 0;
    virtual void setBottom(IWindow* window) = 0;
    virtual void setLeft(IWindow* window) = 0;
    virtual void setRight(IWindow* window) = 0;
};
