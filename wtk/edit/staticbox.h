#pragma once

#include "base/eventlistener.h"
#include "wtk/edit/textselection.h"
#include "wtk/panes/istatic.h"
#include "wtk/widget/itooltipsource.h"
#include "wtk/window/iwindow.h"

// One line of text that people can select and copy, but not change. What doesn't fit is cut with "...", and
// the tooltip then shows all of it; copying up to the end of a cut text copies the rest as well.
class StaticBox : public IWindow, public IStatic {
public:
    // With a `widthInChars` of 0 the box is as wide as its text.
    StaticBox(const string& text, unsigned widthInChars);

    // With a click listener the box acts as a button: a press sends the listener a WidgetEvent and selects
    // nothing.
    virtual void setClickListener(EventListener* listener) { clickListener = listener; }
    // Each key comes as a MsgEvent. Setting either listener makes the box a tab stop.
    virtual void setCharListener(EventListener* listener);
    virtual void setKeyListener(EventListener* listener);
    virtual void setTooltipSource(ITooltipSource* source) { tooltipSource = source; } // adds tooltip lines

    string getText() override { return text; }
    void setText(const string& newText) override;
    void setForeground(const Color& color) override;

    void realize(IWindow* parent) override { createLightweight(parent); }
    void destroyed() override { tooltipSource = nullptr; }
    void* cast(unsigned id) override;
    void layout() override;
    Point computeSize(int width, int) override;
    void paint(IDC* dc) override;
    IWindow* getTooltipWindow(const Point&) override;
    void onFocus() override { invalidate(false); }
    void onFocusLost() override { invalidate(false); }
    bool onKeyDown(int key, int flags) override;
    bool onChar(char c, int flags) override;
    bool onLButtonDown(int, const Point& point) override;
    bool onLButtonDblClick(int keys, const Point& point) override;
    bool onLButtonUp(int, const Point&) override;
    bool onMouseMove(int, const Point& point) override;
    bool onRButtonUp(int, const Point& point) override;

private:
    int getTextLeft();
    unsigned findPosition(const Point& point);
    void select(const TextSelection& newSelection);
    void copy();
    void showMenu(const Point& point);
    void paintSelection(IDC* dc, const Point& textCorner, int width);

    string text, shownText; // shownText: as cut to fit; empty from setText to the next layout or paint
    const unsigned widthInChars;
    Color foreground;
    Point measured;          // 0, 0: not yet measured
    TextSelection selection; // positions in shownText
    bool selecting = false;
    Reference<EventListener> clickListener, charListener, keyListener;
    Reference<ITooltipSource> tooltipSource;
};

StaticBox* createStaticBox(const string& text, unsigned widthInChars);
