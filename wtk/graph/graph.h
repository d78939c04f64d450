#pragma once

#include "wtk/graph/graphmodel.h"
#include "wtk/window/iwindow.h"

// Draws the curves of a model as bars, one time step beside the next, with a legend that shows the newest
// values. It reads the model whenever it paints: whoever feeds the model invalidates the graph. While the
// left button is held the picture stands still, and a crosshair shows the time and the value of a bar.
class IGraph : public IWindow {
public:
    virtual void addCurve(const string& name, const Color& color) = 0; // in the order of the model's curves
    virtual void setOpeningSize(const Point& size) = 0;                // its size in a newly opened window
};

IGraph* createGraph(IGraphModel* model);
