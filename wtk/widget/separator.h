#pragma once

#include "wtk/window/iwindow.h"

// An etched line that divides groups of widgets.
class Separator : public IWindow {
public:
    explicit Separator(bool vertical) : vertical(vertical) {}

    void realize(IWindow* parent) override { createLightweight(parent); }
    Point computeSize(int width, int height) override;
    void paint(IDC* dc) override;

private:
    const bool vertical;
};

Separator* createSeparator(bool vertical);
