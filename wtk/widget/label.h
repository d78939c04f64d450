#pragma once

#include "platform/drawing.h"
#include "wtk/panes/istatic.h"
#include "wtk/window/iwindow.h"

// One line of text. What doesn't fit is cut with "...", and the tooltip then shows all of it. getText returns
// the text as it is shown, perhaps cut, and an empty text between setText and the next layout.
class Label : public IWindow, public IStatic {
public:
    explicit Label(const string& text) : text(text) {}

    void setText(const string& newText) override;
    void setForeground(const Color& color) override;

    void realize(IWindow* parent) override { createLightweight(parent); }
    void* cast(unsigned id) override;
    void layout() override;
    Point computeSize(int width, int height) override;
    void paint(IDC* dc) override;
    IWindow* getTooltipWindow(const Point&) override;

private:
    string text;
    Color foreground = SysColor(COLOR_BTNTEXT);
    Point measured; // 0, 0: not yet measured
};

Label* createLabel(const string& text);
