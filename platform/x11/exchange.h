#pragma once

#include "platform/x11/selections.h"

struct ContentForm;

// Exchanges data with the other programs on the server: the clipboard by the CLIPBOARD selection, drags by
// the XDND protocol, in which the source tells the window under the mouse where the mouse is, and that window
// answers what it would do with the data.
class X11Exchange final : public OtherPrograms {
public:
    X11Exchange(Connection& connection, std::function<bool(xcb_window_t)> isOurs);

    void setListener(ExchangeListener* listener) override { selections.listener = listener; }
    DWORD getTime() override { return selections.now(); }
    bool takeClipboard(DWORD copiedAt) override { return selections.own("CLIPBOARD", copiedAt); }
    std::vector<Content> clipboard() override;
    std::optional<std::string> readClipboard(Content content) override;

    std::optional<DWORD> dragTo(POINT screen, DWORD allowed) override;
    void leaveDrag() override;
    void drop() override;

    std::vector<Content> dragged() override;
    std::optional<std::string> readDragged(Content content) override;
    void answerDrag(DWORD effect) override;
    void finishDrop(DWORD effect) override;

    bool handle(const xcb_generic_event_t& event);

private:
    using Message = xcb_client_message_event_t;
    std::vector<xcb_atom_t> clipboardTypes();
    std::optional<std::string> read(const char* selection, const std::vector<xcb_atom_t>& types,
                                    Content content);
    std::vector<Content> contentsOf(const std::vector<xcb_atom_t>& types);

    // Our drag
    struct Target {
        xcb_window_t window = 0, receiver = 0; // messages go to the receiver: the window, or its proxy
        bool ours = false;
    };
    Target targetAt(POINT screen);
    void enterTarget(const Target& entered);
    void leaveTarget(const char* type, std::array<std::uint32_t, 4> data); // sends this last message
    void tell(const char* type, std::array<std::uint32_t, 4> data);
    void sendPosition();
    bool takeStatus(const xcb_generic_event_t& event);

    // Another program's drag
    bool takeMessage(const Message& message);
    void enter(const Message& message);
    void forgetSource();

    Connection& connection;
    std::function<bool(xcb_window_t)> isOurs;
    Selections selections{connection};

    Target target;
    POINT position{}, toldPosition{};
    DWORD allowed = 0, effect = 0; // what we offer, and what the target would do
    bool answerPending = false;

    xcb_window_t source = 0, entered = 0; // the source of another program's drag, and our window under it
    std::vector<xcb_atom_t> sourceTypes;
    bool sourceMoves = false; // the user wants to move the data, not to copy it
};
