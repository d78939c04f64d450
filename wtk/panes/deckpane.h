#pragma once

#include "wtk/panes/ifieldtable.h"
#include "wtk/window/iwindow.h"

// Children stacked in one place, of which only one is shown. The pane is always big enough for the largest
// child.
class DeckPane : public IWindow, public IFieldTable {
public:
    static constexpr unsigned castId = 105;

    virtual void setCurrent(int index); // in the order of the children; -1 shows none
    unsigned minimumColumnWidth() override;
    void setColumnWidth(unsigned width) override;

    void realize(IWindow* parent) override { createLightweight(parent); }
    void* cast(unsigned id) override;
    void layout() override;
    Point computeSize(int width, int height) override;

private:
    int current = -1;
};

DeckPane* createDeckPane();
