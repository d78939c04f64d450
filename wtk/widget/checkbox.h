#pragma once

#include "base/ieventsource.h"
#include "base/listeners.h"
#include "wtk/drawing/drawingobjects.h"
#include "wtk/panes/istatic.h"
#include "wtk/widget/radioband.h"
#include "wtk/window/iwindow.h"

// A check box or, with a band, a radio button. Its listeners get a WidgetEvent when the user or the program
// switches it. A key switches it on release, or before the next key acts, and only if it was also pressed on
// this box.
class CheckBox : public IWindow, public IStatic, public IEventSource {
public:
    static constexpr unsigned castId = 8;

    CheckBox(const string& caption, IRadioBand* bandOrNull);
    ~CheckBox() override;

    virtual void setTooltip(const string& text) { tooltip = text; }
    virtual void setChecked(bool newChecked);
    virtual bool isChecked() const { return checked; }
    virtual void setEditable(bool newEditable); // false: the box only shows a value
    virtual bool isEditable() const { return editable; }
    virtual void setIcons(IIcon* newMark, IIcon* newDisabledMark);
    void addListener(EventListener* listener) override { listeners.add(listener); }
    void removeListener(EventListener* listener) override { listeners.remove(listener); }

    string getText() override { return caption; }
    void setText(const string& newCaption) override;
    void setForeground(const Color& color) override;

    void realize(IWindow* parent) override { createLightweight(parent); }
    void* cast(unsigned id) override;
    Point computeSize(int width, int) override;
    void paint(IDC* dc) override;
    IWindow* getTooltipWindow(const Point&) override;
    void onFocus() override { invalidate(false); }
    void onFocusLost() override;
    bool onLButtonDown(int, const Point&) override;
    bool onLButtonDblClick(int keys, const Point& point) override { return onLButtonDown(keys, point); }
    bool onLButtonUp(int, const Point& point) override;
    bool onMouseMove(int keys, const Point& point) override;
    bool onKeyDown(int key, int flags) override;
    bool onKeyUp(int key, int) override;

private:
    bool isGreyed() const { return !isEnabled() && editable; }
    IIcon* getBox();
    IIcon* getMark();
    void notify();

    const Reference<IRadioBand> band;
    string caption, tooltip;
    Color foreground;
    Point measured; // 0, 0: not yet measured
    bool checked = false, editable = true;
    bool pressed = false, over = false;  // the mouse button went down on the box; the mouse is still over it
    vector<int> heldKeys;                // the switching keys (space, plus, minus) that are down
    Reference<IIcon> mark, disabledMark; // null: the standard marks
    Listeners listeners;
};

CheckBox* createCheckBox(const string& caption);
CheckBox* createRadioButton(const string& caption, IRadioBand* band);
