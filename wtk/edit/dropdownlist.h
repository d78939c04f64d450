#pragma once

#include "base/ienum.h"
#include "base/map.h"
#include "wtk/widget/scrollbar.h"

class ComboBox;

// The open list of a combo box: a window of its own, which captures the mouse while the combo box keeps the
// keys. Moving the mouse selects the row under it, and a click picks that row and closes the list.
class DropDownList : public IWindow {
public:
    DropDownList(ComboBox* combo, IEnum* choices, unsigned selected, bool sorted);

    unsigned getSelected() const { return selected; }
    void select(unsigned value);
    void showSelected(); // scrolls to the selected row
    void reload();       // if the selected value is gone, selects the value that is now in its row
    void reloadSoon();   // one reload for a burst of changes, before the next input or paint
    void valueChanged(unsigned value); // reloads only for a new name: an interface changes with each packet

    void realize(IWindow* parent) override;
    bool isTopWindow() override { return true; }
    bool onMsg(unsigned message, unsigned, long, long*) override;
    void layout() override;
    Point computeSize(int width, int height) override;
    void paint(IDC* dc) override;
    bool onLButtonDown(int keys, const Point& point) override;
    bool onLButtonDblClick(int keys, const Point& point) override { return onLButtonDown(keys, point); }
    bool onLButtonUp(int keys, const Point& point) override;
    void onCursorLost() override;
    bool onMouseMove(int keys, const Point& point) override;
    bool onMouseWheel(int, const Point&, int delta) override;

private:
    Rect getRows();
    int getVisibleRows();
    void paintRow(IDC* dc, const Rect& row, unsigned value);
    void selectAt(const Point& point);
    void selectIndex(unsigned index);
    void updateRange();
    void onScroll(ScrollEvent* event);
    void scrollBy(int rows);
    bool isOnCombo(const Point& point);

    ComboBox* const combo; // closes this list before it goes
    const Reference<IEnum> choices;
    const bool sorted;
    const Reference<ScrollBar> scrollBar; // its value is the first row to be seen
    const int rowHeight;
    vector<unsigned> values;
    map<unsigned, string> names; // by value, as they were read
    unsigned selected;
    bool stale = false; // `values` is out of date, and a message to reload is posted
    int wheelRest = 0;  // wheel distance that doesn't add up to a notch yet
    // Where the left button went down: `scrolling` on the scroll bar, `pressed` anywhere else but on the
    // combo box.
    bool pressed = false, scrolling = false;
};
