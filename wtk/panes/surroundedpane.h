#pragma once

#include "wtk/panes/ifieldtable.h"
#include "wtk/panes/isurroundedpane.h"

// A centre and up to four children around it, each along its edge at its natural thickness. The centre takes
// what is left. Setting a new window for a place doesn't remove the old window: the caller must do that.
class SurroundedPane : public ISurroundedPane, public IFieldTable {
public:
    SurroundedPane(int horizontalGap, int verticalGap)
        : horizontalGap(horizontalGap), verticalGap(verticalGap) {}

    void setMargins(const Insets& newMargins) override { margins = newMargins; }
    void setGaps(int horizontal, int vertical) override;
    void setCenter(IWindow* window) override { place(centre, window); }
    void setTop(IWindow* window) override { place(top, window); }
    void setBottom(IWindow* window) override { place(bottom, window); }
    void setLeft(IWindow* window) override { place(left, window); }
    void setRight(IWindow* window) override { place(right, window); }
    unsigned minimumColumnWidth() override;
    void setColumnWidth(unsigned width) override;

    void realize(IWindow* parent) override { createLightweight(parent); }
    void* cast(unsigned id) override;
    void layout() override;
    Point computeSize(int width, int height) override;

private:
    void place(Reference<IWindow>& place, IWindow* window);

    Reference<IWindow> top, bottom, left, right, centre;
    Insets margins;
    int horizontalGap, verticalGap;
};

SurroundedPane* createSurroundedPane(int horizontalGap, int verticalGap);
