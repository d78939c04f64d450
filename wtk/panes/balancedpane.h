#pragma once

#include "wtk/window/iwindow.h"

// A row of three children. The second stands exactly in the middle; the first and the third share the
// remaining width evenly.
class BalancedPane : public IWindow {
public:
    explicit BalancedPane(int gap) : gap(gap) {}

    void realize(IWindow* parent) override { createLightweight(parent); }
    void layout() override;
    Point computeSize(int width, int height) override;

private:
    struct Parts {
        IWindow *left, *middle, *right; // null when there are fewer children
    };
    Parts getParts();
    Point measureMiddle(IWindow* middle); // with the gaps on both sides

    const int gap;
};

BalancedPane* createBalancedPane(int gap);
