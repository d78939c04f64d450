#pragma once

#include "base/eventlistener.h"
#include "wtk/drawing/drawingobjects.h"
#include "wtk/widget/imenu.h"
#include "wtk/window/itoolbarbutton.h"
#include "wtk/window/iwindow.h"

// What a toolbar makes for each of its entries. A button shows a picture, a text or both; a button with
// neither is a separator, which is only a gap. Owners use the toolbar's operations, never a button itself.
class ToolbarButton : public IWindow, public IToolbarButton {
public:
    struct Face {
        string text;
        Reference<IIcon> icon, disabledIcon; // without a disabledIcon, `icon` is drawn greyed
        string tooltip;
    };
    ToolbarButton(int id, const Face& face, int cellSize, bool framed);

    void setDefault(bool isDefaultButton);
    void setDown(bool isDown);

    bool isDefault() override { return defaultButton; }
    bool isDown() const { return down; }
    void click() override; // a press by the keyboard: it doesn't switch a toggle button

    void realize(IWindow* parent) override { createLightweight(parent); }
    void paint(IDC* dc) override;
    bool onLButtonDown(int keys, const Point& point) override;
    bool onLButtonUp(int keys, const Point& point) override;
    bool onLButtonDblClick(int keys, const Point& point) override { return onLButtonDown(keys, point); }
    void onFocus() override { showFocus(); }
    void onFocusLost() override { showFocus(); }
    bool onKeyDown(int key, int flags) override;
    void* cast(unsigned id) override;
    IWindow* getTooltipWindow(const Point&) override;
    Point computeSize(int, int) override; // always its natural size; (0, 0) when hidden
    string getText() override { return face.text; }
    void setText(const string& text) override;
    void setEnabled(bool enabled) override; // a button that turns grey gives the focus to a field

    const int id;
    int textWidth = 0; // set by the toolbar, which measures the texts
    bool toggle = false;
    Reference<IMenu> menu;
    Reference<EventListener> listener;

private:
    bool isSeparator() { return !face.icon && face.text.empty(); }
    bool isSunken() const { return pressed || down; }
    void setPressed(bool isPressed);
    void showFocus();
    void endFieldInput();
    void dropDown(const Point& at);
    void tellListener(int choice);

    void paintFace(IDC* dc, const Rect& area);
    void paintIcon(IDC* dc, const Point& at);

    Face face;
    const int cellSize; // the side of the square around the picture
    const bool framed;
    bool defaultButton = false;
    bool pressed = false; // from the press to the release, wherever the mouse is
    bool down = false;
};
