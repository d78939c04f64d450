#pragma once

#include <functional>
#include <string>
#include <vector>

#include "bench/menus/xserver.h"

// A simulated user of the real client library, which runs on the X server and is logged in to a demo router
// of its own. This program stands in for the host, so that it can look up where windows and buttons are. A
// process has one user. Each action returns once nothing has been drawn for `calm` milliseconds.
class User {
public:
    // Ends the process when `work` returns: with 0 for true, with 1 for false.
    [[noreturn]] static void run(const std::function<bool(User&)>& work);

    // The launcher's entries except "Exit", in the form "IP > Addresses"
    std::vector<std::string> listMenus();
    double open(const std::string& menu); // answers the milliseconds from the click to the last drawing

    // These act on the window in front, and do nothing if it has no such row, page or button.
    bool openFirstRow();
    void turnTo(const char* page);
    void turnAllPages();
    void start(); // clicks a tool's "Start" button

    int closeAll(); // closes all windows and message boxes, and answers how many there were
    void maximize();
    void rest(unsigned milliseconds); // waits, while the client's message loop runs

    XServer server;
    // Longer than views wait to gather changes, and shorter than the second between the router's updates.
    unsigned calm = 150;

private:
    User();
    void waitForCalm();
    double click(
        const Point& screen, const std::function<bool()>& hasWorked = [] { return true; });
};
