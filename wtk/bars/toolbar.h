#pragma once

#include "base/ievent.h"
#include "wtk/window/iwindow.h"

class IMenu;
class ToolbarButton;

// Buttons in a row, or in a column where all are equally wide. The owner gives each button a number, which
// names the button in later calls and orders it within its group: the leading buttons begin at the left or
// the top, the trailing buttons end at the right or the bottom. When several buttons have the same number,
// operations act on the first; an unknown number is ignored.
class Toolbar : public IWindow {
public:
    static constexpr unsigned castId = 3;

    Toolbar(bool vertical, unsigned cellSize);
    ~Toolbar() override;

    virtual void setDefaultButton(int id); // the button that Enter presses
    virtual void setMargins(const Insets& newMargins) { margins = newMargins; }

    virtual void addButton(int id, const string& text, IIcon* icon, IIcon* disabledIcon,
                           const string& tooltip);
    virtual void addTrailingButton(int id, const string& text, IIcon* icon, IIcon* disabledIcon,
                                   const string& tooltip);
    virtual void addIconButton(int id, const string& tooltip, IIcon* icon, IIcon* disabledIcon);
    virtual void addTrailingIconButton(int id, const string& tooltip, IIcon* icon, IIcon* disabledIcon);
    virtual void addSeparator(int id);
    virtual void addTrailingSeparator(int id);

    virtual void setButtonEnabled(int id, bool enabled);
    virtual void removeButton(int id);
    virtual void setButtonVisible(int id, bool visible);
    virtual void setButtonMenu(int id, IMenu* menu); // the menu opens whenever the button is pressed
    virtual void setButtonText(int id, const string& text);
    virtual void setButtonToggle(int id); // from now on each click switches the button between down and up
    virtual bool isButtonDown(int id);
    virtual void setButtonDown(int id, bool down);
    virtual void clickButton(int id); // unless it is hidden or disabled; doesn't switch a toggle button

    // A listener gets a ToolbarEvent for each click, or for each choice when the button has a menu.
    virtual void setButtonListener(int id, EventListener* listener);
    virtual void removeButtonListener(int id);
    virtual void removeAllListeners();
    virtual void setButtonTabStop(int id, bool stop);

    void swapButtons(int hiddenID, int shownID); // hides one button and shows another, which takes its focus

    void realize(IWindow* parent) override { createLightweight(parent); }
    void* cast(unsigned id) override { return id == castId ? this : IWindow::cast(id); }
    void layout() override;
    Point computeSize(int width, int height) override;

private:
    ToolbarButton* find(int id) const;
    void insert(ToolbarButton* button, unsigned first, unsigned last);
    void measureTexts();

    const bool vertical;
    const unsigned cellSize;
    Insets margins{2, 2, 2, 2};
    vector<Reference<ToolbarButton>> buttons; // the leading buttons first
    unsigned leadingCount = 0;
    bool measured = true; // the widths of all texts are known
};

Toolbar* createToolbar(bool vertical, unsigned cellSize);

class ToolbarEvent : public IEvent {
public:
    ToolbarEvent(IWindow* toolbar, int buttonId, int choice)
        : toolbar(toolbar), buttonId(buttonId), choice(choice) {}

    virtual IWindow* getToolbar() const { return toolbar; }
    virtual int getButtonId() const { return buttonId; }
    virtual int getChoice() const { return choice; } // the number of the menu's item, -1 for a click

private:
    Reference<IWindow> toolbar;
    int buttonId, choice;
};
