#pragma once

#include "wtk/window/iwindow.h"

// One row of children, each centred vertically; hidden children take no room. In a left-aligned row, spare
// width goes to the first children that can use it. Otherwise it goes to the last child, and what that child
// can't use pushes the row to the right.
class FlowPane : public IWindow {
public:
    static constexpr unsigned castId = 100;

    FlowPane(int spacing, bool leftAligned) : spacing(spacing), leftAligned(leftAligned) {}

    virtual void setMargins(const Insets& newMargins) { margins = newMargins; }

    void realize(IWindow* parent) override { createLightweight(parent); }
    void* cast(unsigned id) override { return id == castId ? this : IWindow::cast(id); }
    void layout() override;
    Point computeSize(int width, int height) override;

private:
    Point sumSizes(int widthOffer, int height);

    const int spacing;
    const bool leftAligned;
    Insets margins;
};

FlowPane* createFlowPane(int spacing, bool leftAligned);
