#pragma once

#include <xkbcommon/xkbcommon-compose.h>
#include <xkbcommon/xkbcommon.h>

#include "platform/x11/connection.h"

// Turns the server's key events into the client's: the key's VK_ number, whatever the layout and Shift, and
// the character that the key types in the user's layout, with dead keys.
class Keyboard {
public:
    explicit Keyboard(Connection& connection);

    int keyOf(const xcb_key_press_event_t& event); // 0: a key that has no VK_ number
    std::string textOf(const xcb_key_press_event_t& press, int key);

    bool handle(const xcb_generic_event_t& event); // true: the event says that the layouts changed

private:
    template<class T, void (*release)(T*)> struct Release {
        void operator()(T* object) const { release(object); }
    };
    template<class T, void (*release)(T*)> using Held = std::unique_ptr<T, Release<T, release>>;

    void loadLayouts();
    void loadDeadKeys();
    bool follow(const xcb_key_press_event_t& event); // false: there is no layout
    int namedKey(xkb_keysym_t symbol) const;
    int printedKey(xkb_keycode_t code, xkb_layout_index_t layout) const;
    char32_t compose(xkb_keysym_t symbol);

    Connection& connection;
    bool isStale = true; // the layouts have changed since they were loaded
    bool hasSoughtDeadKeys = false;
    int firstEvent = -1; // the event number of the keyboard extension; -1: the server has none
    Held<xkb_context, xkb_context_unref> context;
    Held<xkb_keymap, xkb_keymap_unref> keymap;
    Held<xkb_state, xkb_state_unref> state;
    Held<xkb_compose_table, xkb_compose_table_unref> composeTable;
    Held<xkb_compose_state, xkb_compose_state_unref> composing; // null: no dead keys
};
