/*
 * Trades data with other X programs through selections, with one invisible window as both owner
 * and receiver. Requests for our data come in as events; the listener supplies the content, which
 * is written into a property of the asking window before a notice is sent. Data too large for one
 * request stays in a list of transfers, and each deletion by the reader brings out the next piece.
 * Reading is the mirror image: it asks the owner to fill a property of our window, waits, and
 * collects the pieces by deleting them. The events must therefore keep reaching the handler until
 * the transfers are done.
 */
#include "platform/x11/selections.h"

#include <algorithm>

#include "platform/x11/contents.h"

static constexpr std::size_t pieceSize = 200'000; // below what every server takes in one request
// Limits a whole read, all pieces together, as well as a single property.
static constexpr std::size_t largestRead = 256 << 20;

Selections::Selections(Connection& connection)
    : window(xcb_generate_id(connection.xcb)), connection(connection) {
    // Both the clock and the reading of large data wait for property events on this window.
    const std::uint32_t events = XCB_EVENT_MASK_PROPERTY_CHANGE;
    xcb_create_window(connection.xcb, XCB_COPY_FROM_PARENT, window, connection.root, -1, -1, 1, 1, 0,
                      XCB_WINDOW_CLASS_INPUT_ONLY, XCB_COPY_FROM_PARENT, XCB_CW_EVENT_MASK, &events);
    // Lets requests and running transfers through, and leaves other kinds of event alone by
    // returning false. The function holds `this`, so the object must stay where it is for as long
    // as the connection may call it.
    connection.serve = [this](const xcb_generic_event_t& event) {
        return (kindOf(event) == XCB_SELECTION_REQUEST || kindOf(event) == XCB_PROPERTY_NOTIFY) &&
               handle(event);
    };
}

// We change a property of our window, and read the time from the event that reports it.
Selections::Time Selections::now() {
    // Remains the result if no report comes within a second.
    Time time = XCB_CURRENT_TIME;
    const xcb_atom_t property = connection.atom("KESTRUN_TIME");
    // Writing no data at all is still a change, so the server reports it with its time.
    xcb_change_property(connection.xcb, XCB_PROP_MODE_REPLACE, window, property, XCB_ATOM_INTEGER, 32, 0,
                        nullptr);
    connection.waitFor(
        [&](const xcb_generic_event_t& event) {
            auto& change = as<xcb_property_notify_event_t>(event);
            if (kindOf(event) != XCB_PROPERTY_NOTIFY || change.window != window || change.atom != property)
                return false;
            time = change.time;
            return true;
        },
        std::chrono::steady_clock::now() + std::chrono::seconds(1));
    return time;
}

bool Selections::isOwner(xcb_atom_t selection) {
    auto owner =
        connection.answer(xcb_get_selection_owner_reply, xcb_get_selection_owner(connection.xcb, selection));
    return owner && owner->owner == window;
}

// The server ignores a request that is older than the selection's last change.
bool Selections::own(const char* selection, Time since) {
    // This request has no reply. Whether it worked shows only when the server is asked for the
    // owner.
    xcb_set_selection_owner(connection.xcb, window, connection.atom(selection), since);
    if (!isOwner(connection.atom(selection))) return false;
    // Requests are answered only for selections listed here, and the time is what TIMESTAMP
    // returns.
    owned[connection.atom(selection)] = since;
    return true;
}

// Events

bool Selections::handle(const xcb_generic_event_t& event) {
    switch (kindOf(event)) {
    case XCB_SELECTION_REQUEST:
        answer(as<xcb_selection_request_event_t>(event));
        return true;
    case XCB_SELECTION_NOTIFY: { // an answer that came after its read had given up
        auto& late = as<xcb_selection_notify_event_t>(event);
        xcb_delete_property(connection.xcb, window, late.property);
        return true;
    }
    case XCB_SELECTION_CLEAR: {
        auto& clear = as<xcb_selection_clear_event_t>(event);
        // It may tell of an earlier copy. Times don't show that: the server's clock wraps around.
        if (!owned.contains(clear.selection) || isOwner(clear.selection)) return true;
        owned.erase(clear.selection);
        // Only the clipboard's loss is reported. For any other selection, dropping the entry is
        // enough to have later requests refused.
        if (listener && clear.selection == connection.atom("CLIPBOARD")) listener->clipboardTaken();
        return true;
    }
    case XCB_PROPERTY_NOTIFY:
        return continueTransfer(as<xcb_property_notify_event_t>(event));
    case XCB_DESTROY_NOTIFY:
        // The reader's window is gone and will delete no more properties, so its transfers would
        // never end. The event arrives because `put` asked for it; false leaves it to others as
        // well.
        std::erase_if(transfers, [&](const Transfer& transfer) {
            return transfer.to == as<xcb_destroy_notify_event_t>(event).window;
        });
        return false;
    }
    return false;
}

// Our data for others

void Selections::answer(const xcb_selection_request_event_t& request) {
    // Old programs name no property and mean the property with the target's name.
    const xcb_atom_t property = request.property ? request.property : request.target;
    xcb_selection_notify_event_t reply{};
    reply.response_type = XCB_SELECTION_NOTIFY;
    reply.time = request.time;
    reply.requestor = request.requestor;
    reply.selection = request.selection;
    reply.target = request.target;
    // The data must be in place before the notice goes out, since the notice tells the reader to
    // fetch it. A property of 0 means a refusal.
    reply.property = deliver(request, property) ? property : 0;
    xcb_send_event(connection.xcb, false, request.requestor, 0, reinterpret_cast<const char*>(&reply));
    xcb_flush(connection.xcb);
}

// Writes the requested form into the property. False, with nothing written, if the selection isn't
// ours, there is no listener, the form isn't offered or the listener has no data.
bool Selections::deliver(const xcb_selection_request_event_t& request, xcb_atom_t property) {
    auto since = owned.find(request.selection);
    if (since == owned.end() || !listener) return false;
    const auto place = request.selection == connection.atom("CLIPBOARD") ? ExchangeListener::clipboard
                                                                         : ExchangeListener::drag;
    auto putNumbers = [&](xcb_atom_t type, const std::vector<std::uint32_t>& numbers) {
        xcb_change_property(connection.xcb, XCB_PROP_MODE_REPLACE, request.requestor, property, type, 32,
                            static_cast<std::uint32_t>(numbers.size()), numbers.data());
        return true;
    };
    if (request.target == connection.atom("TIMESTAMP")) return putNumbers(XCB_ATOM_INTEGER, {since->second});

    const auto offered = listener->offered(place);
    auto has = [&](Content content) {
        return std::find(offered.begin(), offered.end(), content) != offered.end();
    };
    if (request.target == connection.atom("TARGETS")) {
        std::vector<std::uint32_t> targets{connection.atom("TARGETS"), connection.atom("TIMESTAMP")};
        // Lists only the forms whose content the listener has now. One content may appear under
        // several names.
        for (auto& form : contentForms)
            if (has(form.content)) targets.push_back(connection.atom(form.name));
        return putNumbers(XCB_ATOM_ATOM, targets);
    }
    for (auto& form : contentForms) {
        if (request.target != connection.atom(form.name) || !has(form.content)) continue;
        // The content is read and encoded only here, when a program really asks for it.
        auto data = listener->read(place, form.content);
        if (data) put(request.requestor, property, request.target, form.encode(*data));
        return data.has_value();
    }
    return false;
}

// Puts small data into the property at once. Large data is only announced (INCR): each piece then follows
// when the reader has deleted the property.
void Selections::put(xcb_window_t to, xcb_atom_t property, xcb_atom_t type, std::string data) {
    const auto size = static_cast<std::uint32_t>(data.size());
    // Exactly 200,000 bytes still go at once; one byte more starts a transfer.
    if (data.size() <= pieceSize) {
        xcb_change_property(connection.xcb, XCB_PROP_MODE_REPLACE, to, property, type, 8, size, data.data());
        return;
    }
    const std::uint32_t events = XCB_EVENT_MASK_PROPERTY_CHANGE | XCB_EVENT_MASK_STRUCTURE_NOTIFY;
    // This must come before the announcement: the reader may delete the property at once, and a
    // missed deletion would stall the transfer.
    xcb_change_window_attributes(connection.xcb, to, XCB_CW_EVENT_MASK, &events);
    xcb_change_property(connection.xcb, XCB_PROP_MODE_REPLACE, to, property, connection.atom("INCR"), 32, 1,
                        &size);
    // A repeated request for the same property starts afresh. The search for a transfer takes the
    // first match, so an old entry would send its remains instead.
    std::erase_if(transfers, [&](const Transfer& old) { return old.to == to && old.property == property; });
    transfers.push_back({to, property, type, std::move(data)});
}

// Sends one piece for each deletion. For 450,000 bytes, deleting the announcement brings 200,000
// bytes, the next deletions 200,000 and 50,000, and the fourth an empty piece, after which the
// transfer is forgotten. False if the event belongs to no transfer.
bool Selections::continueTransfer(const xcb_property_notify_event_t& event) {
    // Our own writing of a piece is reported too, as a new value, and must not set off the next
    // one.
    if (event.state != XCB_PROPERTY_DELETE) return false;
    auto transfer = std::find_if(transfers.begin(), transfers.end(), [&](const Transfer& transfer) {
        return transfer.to == event.window && transfer.property == event.atom;
    });
    if (transfer == transfers.end()) return false;
    const std::size_t size = std::min(transfer->rest.size(), pieceSize);
    xcb_change_property(connection.xcb, XCB_PROP_MODE_REPLACE, transfer->to, transfer->property,
                        transfer->type, 8, static_cast<std::uint32_t>(size), transfer->rest.data());
    transfer->rest.erase(0, size);
    if (size == 0) transfers.erase(transfer); // an empty piece was the end
    return true;
}

// Others' data for us

bool Selections::isOffered(const char* selection) {
    auto owner = connection.answer(xcb_get_selection_owner_reply,
                                   xcb_get_selection_owner(connection.xcb, connection.atom(selection)));
    // No owner is reported as 0, and our own data doesn't count as offered.
    return owner && owner->owner && owner->owner != window;
}

// Fetches the selection in the target's form. Nothing is returned on a refusal, a timeout or too
// much data; a partial result is thrown away. An empty string is a valid answer.
std::optional<std::string> Selections::read(const char* selection, const char* target) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    // A second from now, but never past the end of the ten: after 9.5 seconds, half a second is
    // left.
    const auto soon = [end] {
        return std::min(end, std::chrono::steady_clock::now() + std::chrono::seconds(1));
    };
    // Successive reads use different properties, so that a late answer to an older read isn't taken for this
    // one.
    const xcb_atom_t property = connection.atom("KESTRUN_DATA_" + std::to_string(reads++ % 16));
    // The names repeat after 16 reads, so data from an earlier one could still lie there.
    xcb_delete_property(connection.xcb, window, property);
    xcb_convert_selection(connection.xcb, window, connection.atom(selection), connection.atom(target),
                          property, XCB_CURRENT_TIME);

    bool refused = false;
    const bool answered = connection.waitFor(
        [&](const xcb_generic_event_t& event) {
            auto& notice = as<xcb_selection_notify_event_t>(event);
            // A refusal names no property, so 0 is accepted here as well as the property of this
            // read.
            if (kindOf(event) != XCB_SELECTION_NOTIFY || notice.selection != connection.atom(selection) ||
                notice.target != connection.atom(target) || (notice.property && notice.property != property))
                return false;
            refused = !notice.property;
            return true;
        },
        soon());
    std::string data;
    xcb_atom_t type = 0;
    // For large data this takes the announcement, and its deletion is what makes the owner send
    // the first piece.
    if (!answered || refused || !takePiece(property, data, type)) return {};
    if (type != connection.atom("INCR")) return data;

    // The announcement held only a size, which is not part of the data.
    data.clear();
    auto isNextPiece = [&](const xcb_generic_event_t& event) {
        auto& change = as<xcb_property_notify_event_t>(event);
        // Taking a piece deletes the property, which is reported as well; only a new value means
        // that another piece is there.
        return kindOf(event) == XCB_PROPERTY_NOTIFY && change.window == window && change.atom == property &&
               change.state == XCB_PROPERTY_NEW_VALUE;
    };
    // An empty piece ends the data and shows as an unchanged size. With pieces of 200,000, 50,000
    // and 0 bytes, the size goes from 0 to 200,000 to 250,000 and then stays. Each wait has its
    // own second.
    for (std::size_t before = 0; connection.waitFor(isNextPiece, soon()); before = data.size()) {
        if (!takePiece(property, data, type)) return {};
        if (data.size() == before) return data;
    }
    return {};
}

// Adds the property's bytes to the data and deletes the property, which asks for the next piece.
bool Selections::takePiece(xcb_atom_t property, std::string& data, xcb_atom_t& type) {
    // The length counts units of four bytes, hence the division. The server deletes the property
    // only if the reply reaches its end.
    auto reply =
        connection.answer(xcb_get_property_reply, xcb_get_property(connection.xcb, true, window, property,
                                                                   XCB_ATOM_ANY, 0, largestRead / 4));
    // A type of 0 means that the property doesn't exist; bytes left over mean that it is larger
    // than the limit.
    if (!reply || !reply->type || reply->bytes_after) return false;
    type = reply->type;
    const std::size_t size = xcb_get_property_value_length(reply.get());
    if (data.size() + size > largestRead) return false;
    data.append(static_cast<const char*>(xcb_get_property_value(reply.get())), size);
    return true;
}
