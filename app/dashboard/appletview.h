#pragma once

#include "wtk/window/iwindow.h"

class IAppletOwner;

// A label and a value in a sunken box, on the dashboard. The user can drag the view to another place, and a
// right click on it opens the dashboard's menu.
class AppletView : public IWindow {
public:
    AppletView(IAppletOwner* owner, const string& label) : owner(owner), label(label) {}

    const string& getValue() const { return value; }
    void setValue(const string& text);

    void realize(IWindow* parent) override { createLightCanvas(parent, WS_CHILD, 0); }
    Point computeSize(int, int) override;
    void paint(IDC* dc) override;
    bool onLButtonDown(int keys, const Point& point) override;
    bool onLButtonDblClick(int keys, const Point& point) override { return onLButtonDown(keys, point); }
    bool onLButtonUp(int keys, const Point& point) override;
    bool onMouseMove(int keys, const Point& point) override;
    bool onRButtonUp(int keys, const Point& point) override;

private:
    IAppletOwner* const owner; // the parent window
    const string label;
    string value = "100%";
    int valueWidth = 16; // of the widest value so far: it never shrinks, so that the views don't jump about
    bool pressed = false;
    Point pressPoint;
};
