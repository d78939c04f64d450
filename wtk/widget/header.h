#pragma once

#include "base/eventlistener.h"
#include "wtk/drawing/drawingobjects.h"
#include "wtk/panes/ifieldtable.h"
#include "wtk/window/iwindow.h"

// A titled section of a form: a heading with a line, and below it the window that was added last. A click on
// the heading sends the single listener a WidgetEvent, and so does the space bar. The header is a tab stop
// while it has a listener.
class Header : public IWindow, public IFieldTable {
public:
    explicit Header(const string& title) : title(title) {}

    virtual void setIcon(IIcon* newIcon);
    virtual void setListener(EventListener* newListener); // remove the old listener first
    virtual void removeListener(EventListener* oldListener);
    unsigned minimumColumnWidth() override;
    void setColumnWidth(unsigned width) override;

    string getText() override { return title; }
    void realize(IWindow* parent) override { createLightweight(parent); }
    void* cast(unsigned id) override; // casts to IFieldTable only if the window below does
    void add(IWindow* window) override;
    void layout() override;
    Point computeSize(int width, int height) override;
    void paint(IDC* dc) override;
    bool onLButtonDown(int, const Point& point) override;
    bool onLButtonDblClick(int keys, const Point& point) override { return onLButtonDown(keys, point); }
    bool onLButtonUp(int, const Point& point) override;
    bool onChar(char typed, int flags) override;
    void onFocus() override;
    void onFocusLost() override { invalidate(false); }

private:
    string getHeading() { return " " + title + ' '; }
    Point getHeadingSize();
    bool isOnHeading(const Point& point);

    const string title;
    Point headingSize; // 0, 0: not yet measured
    Reference<IWindow> child;
    Reference<IFieldTable> childTable;
    Reference<IIcon> icon;
    Reference<EventListener> listener;
    bool pressed = false;
};

Header* createHeader(const string& title);
