#pragma once

#include "base/listeners.h"
#include "wtk/drawing/drawingobjects.h"
#include "wtk/window/iwindow.h"

// A stack of small flat buttons that share one image. Each button has its own listeners, which get a
// WidgetEvent with the whole stack as its source. Buttons are counted from 0 at the top; an index without a
// button is ignored.
class CompactButtons : public IWindow {
public:
    // Without a disabled image, `image` is also shown while the stack is disabled.
    CompactButtons(IIcon* image, IIcon* disabledImageOrNull, unsigned count, const Point& size);

    virtual void setImage(IIcon* newImage);
    virtual void setButtonEnabled(unsigned index, bool enabled);
    virtual void setButtonTooltip(unsigned index, const string& text);
    virtual void addButtonListener(unsigned index, EventListener* listener);
    virtual void removeButtonListener(unsigned index, EventListener* listener);

    void realize(IWindow* parent) override { createLightweight(parent); }
    Point computeSize(int, int) override { return size; }
    void paint(IDC* dc) override;
    IWindow* getTooltipWindow(const Point& point) override;
    void showingWindow(bool shows) override;
    bool onMouseMove(int, const Point& point) override;
    bool onLButtonDown(int, const Point& point) override;
    bool onLButtonDblClick(int keys, const Point& point) override { return onLButtonDown(keys, point); }
    bool onLButtonUp(int, const Point& point) override;
    void onCursorLost() override { forgetMouse(); }

private:
    struct Button {
        bool enabled = true;
        string tooltip;
        Listeners listeners;
    };
    static constexpr int none = -1;

    int getButtonHeight() const { return size.y / int(buttons.size()); }
    int findButton(const Point& point); // the enabled button there, or `none`
    Rect getFrame(int index);
    void hoverOver(int index);
    void findMouse();
    void forgetMouse();

    Reference<IIcon> image, disabledImage;
    const Point size;
    vector<Button> buttons;
    int pressed = none;
    int hover = none; // the button under the mouse; the mouse is captured meanwhile, to see it leave
};

CompactButtons* createCompactButtons(IIcon* image, IIcon* disabledImageOrNull, unsigned count, int width,
                                     int height);
