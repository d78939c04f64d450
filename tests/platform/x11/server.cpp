/*
 * Surrounds the X11 tests with what a desktop has: a server, a user, other programs and a window
 * manager. Server must come first, since it sets the DISPLAY that the later connections use. User
 * injects input and reads the screen over its own connection, while the display under test reports
 * to a Record, which runUntil and take fill by dispatching. Programs that need a process of their
 * own are forked by OtherProgram, which waits until they say that they are ready.
 */
#include "tests/platform/x11/server.h"

#include <poll.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>
#include <xcb/xtest.h>

#include <memory>

// Xvfb picks a free display number itself and writes it to the pipe when it is ready for clients,
// so reading the number is also the wait for the start.
Server::Server() {
    int number[2];
    if (pipe(number)) return;
    process = fork();
    if (process == 0) {
        // Ends the server even if the test process dies without running its destructors.
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        std::string descriptor = std::to_string(number[1]);
        freopen("/dev/null", "w", stderr);
        execlp("Xvfb", "Xvfb", "-displayfd", descriptor.c_str(), "-screen", "0", "800x600x24", "-nolisten",
               "tcp", "-noreset", nullptr);
        _exit(1);
    }
    // With this end open, the read below would never see the end of the pipe if Xvfb failed to
    // start.
    close(number[1]);
    char text[16] = "";
    ssize_t size = 0;
    // The number may come in pieces, so this reads on to the line's end: "99\n" becomes ":99". At
    // most 15 of the 16 bytes are filled, so a zero always ends the text.
    for (ssize_t more; size < 15 && (more = read(number[0], text + size, 15 - size)) > 0;)
        if (text[(size += more) - 1] == '\n') break;
    close(number[0]);
    std::string display = ":" + std::to_string(std::atoi(text));
    setenv("DISPLAY", display.c_str(), 1);
}

Server::~Server() { stop(); }

// May be called twice, as a test can stop the server before the destructor does. Waiting makes
// sure that the process is gone on return.
void Server::stop() {
    if (process <= 0) return;
    kill(process, SIGTERM);
    waitpid(process, nullptr, 0);
    process = 0;
}

User::User() : xcb(xcb_connect(nullptr, nullptr)) {
    root = xcb_setup_roots_iterator(xcb_get_setup(xcb)).data->root;
}

User::~User() { xcb_disconnect(xcb); }

// The server handles a connection's requests in order, so the answer to the harmless question
// behind the input shows that the input has taken place. It doesn't show that other clients have
// read their events.
void User::send(int type, int detail, int x, int y) {
    xcb_test_fake_input(xcb, static_cast<std::uint8_t>(type), static_cast<std::uint8_t>(detail),
                        XCB_CURRENT_TIME, root, static_cast<std::int16_t>(x), static_cast<std::int16_t>(y),
                        0);
    free(xcb_get_input_focus_reply(xcb, xcb_get_input_focus(xcb), nullptr)); // it has happened
}

void User::moveTo(int x, int y) { send(XCB_MOTION_NOTIFY, 0, x, y); }
void User::press(int button) { send(XCB_BUTTON_PRESS, button); }
void User::release(int button) { send(XCB_BUTTON_RELEASE, button); }
void User::keyDown(int code) { send(XCB_KEY_PRESS, code); }
void User::keyUp(int code) { send(XCB_KEY_RELEASE, code); }

void User::click(int x, int y, int button) {
    moveTo(x, y);
    press(button);
    release(button);
}

void User::stroke(int code) {
    keyDown(code);
    keyUp(code);
}

// Reads from the root, so the picture holds whatever windows are visible there. The area must lie
// within the screen, or the server refuses and there is no image to read.
static testdesk::Picture look(User& user, int x, int y, int width, int height) {
    testdesk::Picture picture{width, height, {}};
    auto size = [](int value) { return static_cast<std::uint16_t>(value); };
    auto cookie = xcb_get_image(user.xcb, XCB_IMAGE_FORMAT_Z_PIXMAP, user.root, static_cast<std::int16_t>(x),
                                static_cast<std::int16_t>(y), size(width), size(height), ~0u);
    std::unique_ptr<xcb_get_image_reply_t, decltype(&free)> image(
        xcb_get_image_reply(user.xcb, cookie, nullptr), free);
    auto* pixels = reinterpret_cast<const std::uint32_t*>(xcb_get_image_data(image.get()));
    // A pixel has 24 bits of color in 32, and the top byte is dropped so that tests can compare
    // plain colors.
    for (int i = 0; i < width * height; ++i) picture.pixels.push_back(pixels[i] & 0xFFFFFF);
    return picture;
}

xcb_window_t User::getFocus() {
    std::unique_ptr<xcb_get_input_focus_reply_t, decltype(&free)> answer(
        xcb_get_input_focus_reply(xcb, xcb_get_input_focus(xcb), nullptr), free);
    return answer->focus;
}

RECT User::getPlace(xcb_window_t window) {
    const auto sizeCookie = xcb_get_geometry(xcb, window);
    // Asked before the first answer is awaited, which saves a round trip. The geometry alone won't
    // do, as its corner counts from the parent, which under a manager may be a frame.
    const auto cornerCookie = xcb_translate_coordinates(xcb, window, root, 0, 0);
    const std::unique_ptr<xcb_get_geometry_reply_t, decltype(&free)> size(
        xcb_get_geometry_reply(xcb, sizeCookie, nullptr), free);
    const std::unique_ptr<xcb_translate_coordinates_reply_t, decltype(&free)> corner(
        xcb_translate_coordinates_reply(xcb, cornerCookie, nullptr), free);
    // One of the answers is missing if the window has gone, and the place is then empty.
    if (!size || !corner) return {};
    return {corner->dst_x, corner->dst_y, corner->dst_x + size->width, corner->dst_y + size->height};
}

void User::place(xcb_window_t window, const RECT& place) {
    // The values must stand in the order of the mask's bits: x, y, width, height. A negative
    // corner keeps its bits in the unsigned number.
    const std::uint32_t values[] = {std::uint32_t(place.left), std::uint32_t(place.top),
                                    std::uint32_t(place.right - place.left),
                                    std::uint32_t(place.bottom - place.top)};
    xcb_configure_window(xcb, window,
                         XCB_CONFIG_WINDOW_X | XCB_CONFIG_WINDOW_Y | XCB_CONFIG_WINDOW_WIDTH |
                             XCB_CONFIG_WINDOW_HEIGHT,
                         values);
    xcb_flush(xcb);
}

std::uint32_t User::pixel(int x, int y) { return look(*this, x, y, 1, 1).pixels[0]; }
// The size is that of the screen with which Server starts Xvfb.
testdesk::Picture User::photograph() { return look(*this, 0, 0, 800, 600); }

// Record

static std::string words(const POINT& point) {
    return std::to_string(point.x) + "," + std::to_string(point.y);
}

void Record::mouseMoved(POINT screen, DWORD) {
    // Movements are left out unless a test asks for them, as each click() moves the mouse first
    // and would add to the expected texts.
    if (mouse) events.push_back("mouse " + words(screen));
}
void Record::mouseLeft() {
    if (mouse) events.push_back("left");
}
void Record::buttonChanged(int button, bool down, POINT screen, DWORD) {
    events.push_back((down ? "press " : "release ") + std::to_string(button) + " at " + words(screen));
}
void Record::wheelTurned(int delta, POINT, DWORD) { events.push_back("wheel " + std::to_string(delta)); }
void Record::keyChanged(int key, bool down, const std::string& text, DWORD) {
    // Gives "down 65 a" with text and "up 65" without, so no space is left at the end.
    events.push_back((down ? "down " : "up ") + std::to_string(key) + (text.empty() ? "" : " " + text));
}
void Record::keyFoundHeld(int key) { events.push_back("held " + std::to_string(key)); }
void Record::focusChanged(HWND top) { events.push_back("focus " + std::to_string(top & 0xFF)); }
void Record::placeChanged(HWND, RECT now, bool maximized) {
    place = now;
    events.push_back(maximized ? "maximized" : "moved");
}
void Record::closeRequested(HWND) { events.push_back("close"); }
// Adds up the areas of all windows, each counted from its own corner, and nothing here empties it.
void Record::exposed(HWND, RECT area) { uncovered.add(area); }

// Dispatches before each look at the condition, so what has arrived counts. An event ends the 10
// ms wait early, so with many events the time is shorter than asked for: 100 means ten rounds, not
// always 100 ms. Below 10 there is no round at all, and the answer is false.
bool runUntil(Display& display, DisplayListener& listener, const std::function<bool()>& condition,
              int milliseconds) {
    for (int i = 0; i < milliseconds / 10; ++i) {
        display.dispatch(listener);
        if (condition()) return true;
        pollfd descriptor{display.descriptor(), POLLIN, 0};
        poll(&descriptor, 1, 10);
    }
    return false;
}

std::string take(Display& display, Record& record, std::size_t count) {
    // The result is ignored on purpose of the caller's comparison: after a timeout the text lacks
    // events, and the test shows which.
    runUntil(display, record, [&] { return record.events.size() >= count; });
    std::string all;
    for (auto& event : record.events) all += (all.empty() ? "" : "; ") + event;
    record.events.clear();
    return all;
}

// Other programs

static xcb_window_t openWindow(Connection& connection, bool isShown) {
    const xcb_window_t window = xcb_generate_id(connection.xcb);
    // Asks for key presses, as Terminal::type() waits for the one it has caused.
    const std::uint32_t events = XCB_EVENT_MASK_KEY_PRESS;
    xcb_create_window(connection.xcb, 0, window, connection.root, 0, 0, 100, 100, 0,
                      XCB_WINDOW_CLASS_INPUT_OUTPUT, 0, XCB_CW_EVENT_MASK, &events);
    if (isShown) xcb_map_window(connection.xcb, window);
    xcb_flush(connection.xcb);
    return window;
}

// The teller is the window on which type() writes the time of the last key: the terminal's own, a
// hidden second one, or none. With notWhereItSays the property names a hidden window, but the time
// is written on the terminal's own.
Terminal::Terminal(Telling telling)
    : window(openWindow(connection, true)), teller(telling == inAnotherWindow ? openWindow(connection, false)
                                                   : telling == nowhere       ? 0
                                                                              : window) {
    const xcb_window_t named = telling == notWhereItSays ? openWindow(connection, false) : teller;
    if (named && named != window)
        connection.setNumbers(window, "_NET_WM_USER_TIME_WINDOW", "WINDOW", {&named, 1});
    // Without a manager nobody gives a new window the keyboard, so it takes it itself.
    if (!connection.hasManager())
        xcb_set_input_focus(connection.xcb, XCB_INPUT_FOCUS_PARENT, window, XCB_CURRENT_TIME);
    xcb_flush(connection.xcb);
    for (int i = 0; i < 500 && !hasFocus(); ++i) usleep(10'000);
    EXPECT_TRUE(hasFocus());
}

// Under a manager the server's focus and the manager's published active window change at different
// moments. Both must name this window, so that tests don't act in between.
bool Terminal::hasFocus() {
    const auto active = connection.numbers(connection.root, "_NET_ACTIVE_WINDOW");
    return user.getFocus() == window && (!connection.hasManager() || active == std::vector{window});
}

void Terminal::type(int code) {
    user.stroke(code);
    // Also does the terminal's part when it finds the press: it publishes the time that the server
    // gave to that event.
    const auto isKey = [&](const xcb_generic_event_t& event) {
        if (kindOf(event) != XCB_KEY_PRESS || as<xcb_key_press_event_t>(event).detail != code) return false;
        if (teller)
            connection.setNumbers(teller, "_NET_WM_USER_TIME", "CARDINAL",
                                  {&as<xcb_key_press_event_t>(event).time, 1});
        return true;
    };
    // Without the focus the press goes elsewhere, so there is nothing to wait for.
    const auto moment = std::chrono::milliseconds(hasFocus() ? 5000 : 0);
    connection.waitFor(isKey, std::chrono::steady_clock::now() + moment);
    connection.succeeds(xcb_no_operation_checked(connection.xcb)); // the server has that time
}

// Set in the child alone, so that the static isReady() finds the pipe of its own process.
static int readyPipe;

// Runs the function in a forked copy of the test and returns when that copy has written its byte.
// A child that ends before doing so closes the pipe, and the expectation fails instead of hanging.
OtherProgram::OtherProgram(const std::function<void()>& run) {
    int ends[2];
    if (pipe(ends)) return;
    process = fork();
    if (process == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        readyPipe = ends[1];
        run();
        // Leaves without the exit handlers and static destructors that the child has inherited
        // from the test.
        _exit(0);
    }
    close(ends[1]);
    char byte;
    EXPECT_EQ(read(ends[0], &byte, 1), 1);
    close(ends[0]);
}

OtherProgram::~OtherProgram() {
    // The function may loop or pause forever, so it is not asked to end.
    kill(process, SIGKILL);
    waitpid(process, nullptr, 0);
}

void OtherProgram::isReady() {
    if (write(readyPipe, "", 1) != 1) _exit(1);
}

WindowManager::WindowManager()
    : program([] {
          // Told before the manager runs, as the program that replaces this one knows nothing of
          // the pipe. The loop at the end does the real waiting.
          OtherProgram::isReady();
          for (auto* stream : {stdout, stderr}) freopen("/dev/null", "w", stream);
          // Without settings it would show a box, which takes the focus.
          const std::string settings = "<openbox_config/>";
          // Without the close-on-exec flag the file stays open in the new program, which can then
          // read it under /dev/fd.
          const int file = memfd_create("settings", 0);
          if (write(file, settings.data(), settings.size()) < 0) return;
          const std::string path = "/dev/fd/" + std::to_string(file);
          execlp("openbox", "openbox", "--config-file", path.c_str(), nullptr);
      }) {
    // A new window gets the keyboard, but not while the manager starts.
    User user;
    const xcb_window_t window = xcb_generate_id(user.xcb);
    xcb_create_window(user.xcb, 0, window, user.root, 0, 0, 9, 9, 0, XCB_WINDOW_CLASS_INPUT_OUTPUT, 0, 0,
                      nullptr);
    // Shows the window anew each 20 rounds, about 200 ms, until it is given the focus, which
    // proves that the manager is at work. It gives up after about 5 seconds.
    for (int i = 0; i < 500 && user.getFocus() != window; ++i) {
        if (i % 20 == 0) {
            xcb_unmap_window(user.xcb, window);
            xcb_map_window(user.xcb, window);
        }
        usleep(10'000);
    }
}
