#pragma once

#include <gtest/gtest.h>
#include <xcb/xcb.h>

#include <deque>
#include <functional>

#include "platform/display.h"
#include "platform/testing.h"
#include "platform/x11/connection.h"

// An X server of its own for each test, and a user in front of it.
class Server {
public:
    Server();
    ~Server();
    void stop();

private:
    int process = 0;
};

// Works the mouse and the keyboard as hardware does, and sees the screen as it is shown.
class User {
public:
    User();
    ~User();

    void moveTo(int x, int y);
    void press(int button = 1);
    void release(int button = 1);
    void click(int x, int y, int button = 1);
    void keyDown(int code); // a place on the keyboard: 38 is the A of the American one
    void keyUp(int code);
    void stroke(int code);

    xcb_window_t getFocus();            // the window that gets the keys
    RECT getPlace(xcb_window_t window); // on the screen, without the manager's frame
    void place(xcb_window_t window, const RECT& place);
    std::uint32_t pixel(int x, int y);
    testdesk::Picture photograph();

    xcb_connection_t* const xcb;
    xcb_window_t root;

private:
    void send(int type, int detail, int x = 0, int y = 0);
};

// Writes down what a display reports, in words.
class Record : public DisplayListener {
public:
    std::deque<std::string> events;
    bool mouse = false; // whether moves are written down too

    void mouseMoved(POINT screen, DWORD time) override;
    void mouseLeft() override;
    void buttonChanged(int button, bool down, POINT screen, DWORD time) override;
    void wheelTurned(int delta, POINT screen, DWORD time) override;
    void keyChanged(int key, bool down, const std::string& text, DWORD time) override;
    void keyFoundHeld(int key) override;
    void focusChanged(HWND topOrNone) override;
    void placeChanged(HWND top, RECT place, bool maximized) override;
    void closeRequested(HWND top) override;
    void exposed(HWND top, RECT area) override;

    RECT place{};
    Region uncovered;
};

// Runs the display until the condition holds, for a few seconds at most.
bool runUntil(Display& display, DisplayListener& listener, const std::function<bool()>& condition,
              int milliseconds = 5000);

// The next events, told in words, once as many have come
std::string take(Display& display, Record& record, std::size_t count);

// Another program on the same display. It ends with the test.
class OtherProgram {
public:
    explicit OtherProgram(const std::function<void()>& run); // returns when `run` has said that it is ready
    ~OtherProgram();
    static void isReady(); // for `run`

private:
    int process = 0;
};

// Another program's window, in which the user types. Most tell the window manager when he did so last, some
// of them in a window that is there for that alone. Others name such a window, and yet use their own.
class Terminal {
public:
    enum Telling { inItsWindow, inAnotherWindow, notWhereItSays, nowhere };
    explicit Terminal(Telling telling = inItsWindow);
    void type(int code = 38);
    bool hasFocus(); // also says the window manager

private:
    User user;
    Connection connection;
    const xcb_window_t window, teller; // teller is 0 if it tells nothing
};

// A real window manager, which works when the constructor returns
class WindowManager {
public:
    WindowManager();

private:
    OtherProgram program;
};
