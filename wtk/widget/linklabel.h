#pragma once

#include "base/eventlistener.h"
#include "wtk/window/iwindow.h"

// An underlined text that people click. A click sends the single listener a WidgetEvent.
class LinkLabel : public IWindow {
public:
    explicit LinkLabel(const string& text) : text(text) {}

    virtual void setListener(EventListener* newListener) { listener = newListener; }

    void realize(IWindow* parent) override { createLightweight(parent); }
    Point computeSize(int, int) override;
    void paint(IDC* dc) override;
    ICursor* getCursor(const Point&) override;
    bool onLButtonDown(int, const Point&) override;
    bool onLButtonDblClick(int keys, const Point& point) override { return onLButtonDown(keys, point); }
    bool onLButtonUp(int, const Point& point) override;

private:
    const string text;
    Point measured; // 0, 0: not yet measured
    bool pressed = false;
    Reference<EventListener> listener;
};
