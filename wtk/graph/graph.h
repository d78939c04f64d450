#pragma once

#include "wtk/graph/graphmodel.h"
#include "wtk/window/iwindow.h"

// Draws the curves of a model as bars, a time step beside the other, with a legend that tells the newest
// values. It reads the model whenever it paints: whoever feeds the model invalidates the graph. While the
// left button is held the picture stands still, and a crosshair tells the time and the value of a bar.
class IGraph : public IWindow {
public:
    virtual void addCurve(const string& name, const Color& color) = 0; // in the order of the model's curves
    virtual void setOpeningSize(const Point& size) = 0; // asked for while nobody has chosen its width
};

IGraph* createGraph(IGraphModel* model);
