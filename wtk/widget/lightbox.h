#pragma once

#include "wtk/drawing/drawingobjects.h"
#include "wtk/window/iwindow.h"

// A light with a caption, for a state that is on or off.
class LightBox : public IWindow {
public:
    static constexpr unsigned castId = 4;

    explicit LightBox(const string& caption) : caption(caption) {}

    virtual void setIcon(IIcon* icon); // for "on", in place of the green light
    virtual void setTooltip(const string& text) { tooltip = text; }
    virtual bool isOn() const { return on; }
    virtual void setOn(bool newOn);

    void realize(IWindow* parent) override { createLightweight(parent); }
    void* cast(unsigned id) override { return id == castId ? this : IWindow::cast(id); }
    Point computeSize(int, int) override;
    void paint(IDC* dc) override;
    IWindow* getTooltipWindow(const Point&) override;

private:
    const string caption;
    string tooltip;
    Point measured; // 0, 0: not yet measured
    bool on = false;
    Reference<IIcon> onIcon; // null: the green light
};

LightBox* createLightBox(const string& caption);
