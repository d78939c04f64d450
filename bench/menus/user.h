#pragma once

#include <functional>
#include <string>
#include <vector>

#include "bench/menus/xserver.h"

// Somebody at the client, which is the library that people start, on the X server and logged in at a demo
// router of its own. This program stands in for the host, so that it can see where things are. A process has
// one user. Each deed lasts until nothing was drawn for `calm` milliseconds.
class User {
public:
    [[noreturn]] static void run(const std::function<bool(User&)>& work); // false: the process ends with 1

    // The launcher's entries, but for the one that ends the client, as "IP > Addresses"
    std::vector<std::string> listMenus();
    double open(const std::string& menu); // answers the milliseconds from the click to the last drawing

    // In the window in front. Each does nothing where there is no such thing.
    bool openFirstRow();
    void turnTo(const char* page);
    void turnAllPages();
    void start(); // a tool

    int closeAll(); // also a message box; answers how many there were
    void maximize();
    void rest(unsigned milliseconds); // the client lives on

    XServer server;
    unsigned calm = 150; // longer than views wait to gather changes, shorter than the router's second

private:
    User();
    void waitForCalm();
    double click(
        const Point& screen, const std::function<bool()>& hasWorked = [] { return true; });
};
