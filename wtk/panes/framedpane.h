#pragma once

#include "wtk/panes/ifieldtable.h"
#include "wtk/panes/istatic.h"
#include "wtk/window/iwindow.h"

// A part of a form under a title: a line across the top with the title on it, and one child, the centre,
// below. A small second child (setTop), such as a check box, can stand in front of the title; it is visible
// only while the centre is.
class IFramedPane : public IWindow, public IFieldTable, public IStatic {
public:
    static constexpr unsigned castId = 107;

    explicit IFramedPane(const string& title) { IWindow::setText(title); }

    void setText(const string& title) override;
    void setForeground(const Color& color) override; // of the title
    void setMargins(const Insets& newMargins) { margins = newMargins; }
    void setCenter(IWindow* window);
    void setTop(IWindow* window);
    unsigned minimumColumnWidth() override;
    void setColumnWidth(unsigned width) override;

    void realize(IWindow* parent) override { createLightweight(parent); }
    void paint(IDC* dc) override;
    void* cast(unsigned id) override;
    void layout() override;
    Point computeSize(int width, int height) override;

    Point getHeadingSize();
    Rect getFrameRect(); // its top edge is the line

private:
    string getHeading();

    Insets margins{6, 6, 5, 5};
    Color titleColor;
    Reference<IWindow> centre, top;
    Reference<IFieldTable> centreTable; // the centre as an IFieldTable, if it has labels to line up
    Point topSize;                      // the size of `top` when it was last measured
};

IFramedPane* createFramedPane(const string& title);
