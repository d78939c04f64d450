#pragma once

#include "platform/otherprograms.h"
#include "platform/x11/connection.h"

// Data that moves between programs by way of the server: we offer our data under the name of a selection, or
// read what another program offers. Large data goes in pieces.
class Selections {
public:
    using Time = xcb_timestamp_t;
    explicit Selections(Connection& connection);

    ExchangeListener* listener = nullptr; // supplies our data; outlives this object

    // Makes the selection ours, until another program takes it. False if one has taken it after that time.
    bool own(const char* selection, Time since);
    Time now(); // on the server's clock

    // Another program's selection. That program has a second for each answer, and ten for all of its data;
    // later answers are dropped.
    bool isOffered(const char* selection);
    std::optional<std::string> read(const char* selection, const char* target);

    bool handle(const xcb_generic_event_t& event);

    const xcb_window_t window; // owns our selections and receives data; never shown

private:
    struct Transfer {
        xcb_window_t to;
        xcb_atom_t property, type;
        std::string rest;
    };

    bool isOwner(xcb_atom_t selection); // as the server knows it
    void answer(const xcb_selection_request_event_t& request);
    bool deliver(const xcb_selection_request_event_t& request, xcb_atom_t property);
    void put(xcb_window_t to, xcb_atom_t property, xcb_atom_t type, std::string data);
    bool continueTransfer(const xcb_property_notify_event_t& event);
    bool takePiece(xcb_atom_t property, std::string& data, xcb_atom_t& type);

    Connection& connection;
    std::map<xcb_atom_t, Time> owned; // our selections, and since when we own each
    std::vector<Transfer> transfers;
    unsigned reads = 0;
};
