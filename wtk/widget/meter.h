#pragma once

#include "wtk/window/iwindow.h"

// A small bar that lights up from the bottom, for a level in percent.
class Meter : public IWindow {
public:
    virtual void setLevel(unsigned percent);
    virtual void setTooltip(const string& text) { tooltip = text; }

    void realize(IWindow* parent) override { createLightweight(parent); }
    Point computeSize(int, int) override { return {12, 14}; }
    void paint(IDC* dc) override;
    IWindow* getTooltipWindow(const Point&) override;

private:
    string tooltip;
    unsigned level = 0;
};

Meter* createMeter();
