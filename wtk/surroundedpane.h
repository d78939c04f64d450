#pragma once

#include "wtk/ifieldtable.h"
#include "wtk/iwindow.h"

// A centre and up to four children around it, each along its edge at its natural thickness. The centre takes
// what is left. A new window for a place doesn't remove the old one: that is the caller's.
class SurroundedPane : public IWindow, public IFieldTable {
public:
    static constexpr unsigned castId = 102;

    SurroundedPane(int horizontalGap, int verticalGap)
        : horizontalGap(horizontalGap), verticalGap(verticalGap) {}

    virtual void setMargins(const Insets& newMargins) { margins = newMargins; }
    virtual void setGaps(int horizontal, int vertical);
    virtual void setCenter(IWindow* window) { place(centre, window); }
    virtual void setTop(IWindow* window) { place(top, window); }
    virtual void setBottom(IWindow* window) { place(bottom, window); }
    virtual void setLeft(IWindow* window) { place(left, window); }
    virtual void setRight(IWindow* window) { place(right, window); }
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
