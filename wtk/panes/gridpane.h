#pragma once

#include "wtk/window/iwindow.h"

// Equal cells, filled row by row, one for each child.
class GridPane : public IWindow {
public:
    static constexpr unsigned castId = 101;

    GridPane(int horizontalGap, int verticalGap) : horizontalGap(horizontalGap), verticalGap(verticalGap) {}

    virtual void setColumns(int count); // 1 or more

    void realize(IWindow* parent) override { createLightweight(parent); }
    void* cast(unsigned id) override { return id == castId ? this : IWindow::cast(id); }
    void layout() override;
    Point computeSize(int width, int height) override;

private:
    int countRows() const;

    const int horizontalGap, verticalGap;
    int columns = 1;
};

GridPane* createGridPane(int horizontalGap, int verticalGap);
