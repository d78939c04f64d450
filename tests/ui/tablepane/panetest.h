#pragma once

#include "tests/ui/tablepane/desktest.h"
#include "ui/table/itable.h"
#include "ui/tablepane/itablewindow.h"
#include "wtk/winmgr/provider.h"

class IComboBox;

// A table window of hosts on the desktop, opened as a menu would, and worked with the mouse and the keys.
class PaneTest : public HostDeskTest {
protected:
    using Fill = std::function<void(ITableWindow*)>;

    PaneTest();
    ~PaneTest() override;

    // Name, Load (a bar), Zone (named values), Network (which the router can filter by), and Password.
    static void addColumns(ITablePane* pane);
    static IEnum* createZones(); // 0 "inside", 1 "border", 2 "outside"

    void open();                               // the last map, with those columns
    void open(Fill fill, bool tabbed = false); // fills it again whenever it comes back
    void reopen();

    // What is shown. Buttons are listed by their labels, disabled ones in brackets.
    IWindow* frame() { return findFrame("Hosts"); }
    ITable* table() { return findAll<ITable>(frame())[0]; }
    string rows(); // the names, from the top
    string buttons();
    string status();
    IComboBox* selector(); // the choice above the table

    Point placeOf(const string& name); // on the screen, in the last line of the row
    void clickRow(const string& name, int heldKey = 0);
    IWindow* button(const string& label); // not one of the filter bar
    void clickButton(const string& label) { click(button(label)); }
    void clickHeader(int x);
    void press(int key); // and lets the router answer
    void chooseFromMenu(const Point& place, int id);
    static void choose(IComboBox* combo, const string& name); // with the keys

    Reference<ITableWindow> window; // the last one

private:
    class Menu;

    const Reference<Menu> menu;
};
