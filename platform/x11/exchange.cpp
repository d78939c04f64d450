/*
 * Moves clipboard contents and dragged data between this program and other X clients: selections
 * carry the data, client messages steer the drag. For a drag that starts here, dragTo finds the
 * window under the mouse, enterTarget opens the exchange, and takeStatus records what the target
 * would do. For a drag from elsewhere, takeMessage passes the source's steps to the listener, and
 * answerDrag and finishDrop send the replies. The two directions keep separate state: target and
 * effect for ours, source and sourceTypes for the other.
 */
#include "platform/x11/exchange.h"

#include <algorithm>
#include <cstring>

#include "platform/exchange.h"
#include "platform/x11/contents.h"

using namespace std::chrono_literals;

static constexpr std::uint32_t protocolVersion = 5;

static Connection::Deadline within(std::chrono::milliseconds time) {
    return std::chrono::steady_clock::now() + time;
}

X11Exchange::X11Exchange(Connection& connection, std::function<bool(xcb_window_t)> isOurs)
    : connection(connection), isOurs(std::move(isOurs)) {}

// A destroyed source ends its drag here, but the event still goes on to the selections, whereas
// client messages stop at this class.
bool X11Exchange::handle(const xcb_generic_event_t& event) {
    if (kindOf(event) == XCB_CLIENT_MESSAGE) return takeStatus(event) || takeMessage(as<Message>(event));
    if (kindOf(event) == XCB_DESTROY_NOTIFY && as<xcb_destroy_notify_event_t>(event).window == source)
        forgetSource();
    return selections.handle(event);
}

// Data

std::vector<Content> X11Exchange::contentsOf(const std::vector<xcb_atom_t>& types) {
    std::vector<Content> contents;
    // The result follows the order of contentForms, not that of the types. Several forms may stand
    // for one content, which is listed once.
    for (auto& form : contentForms)
        if (std::find(types.begin(), types.end(), connection.atom(form.name)) != types.end() &&
            std::find(contents.begin(), contents.end(), form.content) == contents.end())
            contents.push_back(form.content);
    return contents;
}

std::optional<std::string> X11Exchange::read(const char* selection, const std::vector<xcb_atom_t>& types,
                                             Content content) {
    for (auto& form : contentForms) {
        if (form.content != content ||
            std::find(types.begin(), types.end(), connection.atom(form.name)) == types.end())
            continue;
        // Only the first offered form in table order is tried: if reading or decoding it fails,
        // the result is empty and no later form is asked for.
        auto data = selections.read(selection, form.name);
        if (data) data = form.decode(*data);
        return data;
    }
    return {};
}

std::vector<xcb_atom_t> X11Exchange::clipboardTypes() {
    if (!selections.isOffered("CLIPBOARD")) return {};
    std::string bytes = selections.read("CLIPBOARD", "TARGETS").value_or("");
    // The reply is a plain row of atoms. The division drops an incomplete last one: 10 bytes give
    // 2 atoms.
    std::vector<xcb_atom_t> types(bytes.size() / sizeof(xcb_atom_t));
    if (!types.empty()) std::memcpy(types.data(), bytes.data(), types.size() * sizeof(xcb_atom_t));
    return types;
}

std::vector<Content> X11Exchange::clipboard() { return contentsOf(clipboardTypes()); }

std::optional<std::string> X11Exchange::readClipboard(Content content) {
    return read("CLIPBOARD", clipboardTypes(), content);
}

// Our drag

// Descends from the root through the windows under the point, to the first that is ours or takes drops.
X11Exchange::Target X11Exchange::targetAt(POINT screen) {
    xcb_window_t window = connection.root;
    while (window) {
        // This test comes first, so a window of ours ends the search even if it announces
        // XdndAware itself.
        if (isOurs(window)) return {window, window, true};
        auto proxy = connection.numbers(window, "XdndProxy");
        xcb_window_t receiver = proxy.empty() ? window : proxy[0];
        if (!connection.numbers(receiver, "XdndAware").empty()) return {window, receiver};
        auto inside = connection.answer(xcb_translate_coordinates_reply,
                                        xcb_translate_coordinates(connection.xcb, connection.root, window,
                                                                  static_cast<std::int16_t>(screen.x),
                                                                  static_cast<std::int16_t>(screen.y)));
        // The reply names the child of this window that holds the point. With no child there it is
        // 0, which ends the loop without a target.
        window = inside ? inside->child : 0;
    }
    return {};
}

void X11Exchange::tell(const char* type, std::array<std::uint32_t, 4> data) {
    connection.send(target.receiver, target.window, type,
                    {selections.window, data[0], data[1], data[2], data[3]});
}

// Returns nothing while no other program's window takes the drop, which includes the time over our
// own windows. Otherwise it returns the latest known effect, which may belong to an earlier
// position while an answer is pending.
std::optional<DWORD> X11Exchange::dragTo(POINT screen, DWORD allowedEffects) {
    position = screen;
    allowed = allowedEffects;
    const Target now = targetAt(screen);
    if (now.window != target.window) {
        leaveDrag();
        if (!now.ours && now.window) enterTarget(now);
    } else if (target.window && !answerPending) {
        // While an answer is pending, only `position` is updated, and takeStatus sends the newest
        // one later. Of three moves made meanwhile, the target hears just the last.
        sendPosition();
    }
    return target.window ? std::optional(effect) : std::nullopt;
}

void X11Exchange::enterTarget(const Target& entered) {
    // The selection must be ours before the target hears of the drag, since it may ask for the
    // data at once.
    selections.own("XdndSelection", selections.now());
    target = entered;
    std::vector<std::uint32_t> types;
    const auto offered = selections.listener->offered(ExchangeListener::drag);
    for (auto& form : contentForms)
        if (std::find(offered.begin(), offered.end(), form.content) != offered.end())
            types.push_back(connection.atom(form.name));
    connection.setNumbers(selections.window, "XdndTypeList", "ATOM", types);
    // The message has room for three types, so missing ones are filled with 0. The lowest bit
    // sends the target to XdndTypeList for more: five types give 0x05000001, two give 0x05000000.
    types.resize(std::max<std::size_t>(types.size(), 3));
    tell("XdndEnter", {protocolVersion << 24 | (types.size() > 3), types[0], types[1], types[2]});
    sendPosition();
    // Wait briefly for the target's answer, so that a quick drop finds it: programs that are not busy answer
    // at once.
    connection.waitFor([&](const xcb_generic_event_t& event) { return takeStatus(event); }, within(100ms));
}

void X11Exchange::leaveTarget(const char* type, std::array<std::uint32_t, 4> data) {
    // The message must go out before the target is cleared, because tell() takes its addressee
    // from there.
    if (target.window) tell(type, data);
    target = {};
    effect = DROPEFFECT_NONE;
    answerPending = false;
}

void X11Exchange::sendPosition() {
    toldPosition = position;
    answerPending = true;
    // The mask keeps the sign bits of a negative y out of x: (100, -1) becomes 0x0064FFFF.
    const auto place = static_cast<std::uint32_t>(position.x) << 16 | (position.y & 0xFFFF);
    tell("XdndPosition", {0, place, connection.userTime,
                          connection.atom(allowed & DROPEFFECT_COPY ? "XdndActionCopy" : "XdndActionMove")});
}

bool X11Exchange::takeStatus(const xcb_generic_event_t& event) {
    auto& message = as<Message>(event);
    if (kindOf(event) != XCB_CLIENT_MESSAGE || message.type != connection.atom("XdndStatus")) return false;
    auto& data = message.data.data32;
    // A late answer from a window that the drag has left is consumed but changes nothing.
    if (!target.window || data[0] != target.window) return true;
    const DWORD before = effect;
    effect = !(data[1] & 1)                                 ? DROPEFFECT_NONE
             : data[4] == connection.atom("XdndActionMove") ? DROPEFFECT_MOVE
                                                            : DROPEFFECT_COPY;
    // A target may name an action that we didn't offer: a move, where only a copy is allowed,
    // becomes DROPEFFECT_NONE.
    effect &= allowed;
    answerPending = false;
    if (position.x != toldPosition.x || position.y != toldPosition.y) sendPosition();
    if (effect != before) selections.listener->dragAnswered();
    return true;
}

void X11Exchange::leaveDrag() { leaveTarget("XdndLeave", {}); }

void X11Exchange::drop() {
    // The target is forgotten at once, but the selection stays ours, so that the data can still be
    // fetched after the drop.
    leaveTarget("XdndDrop", {0, connection.userTime});
    xcb_flush(connection.xcb);
}

// Another program's drag

bool X11Exchange::takeMessage(const Message& message) {
    auto is = [&](const char* type) { return message.type == connection.atom(type); };
    auto& data = message.data.data32;
    if (message.format != 32 || !selections.listener) return false;
    if (is("XdndEnter")) {
        enter(message);
        return true;
    }
    // Drag messages from any source but the current one are swallowed. Other message types return
    // false, so that the caller can handle them.
    if (!source || data[0] != source) return is("XdndPosition") || is("XdndLeave") || is("XdndDrop");
    if (is("XdndPosition")) {
        sourceMoves = data[4] == connection.atom("XdndActionMove");
        // The casts to 16 bits restore the sign: a lower half of 0xFFFF is y = -1.
        const POINT screen{static_cast<std::int16_t>(data[2] >> 16), static_cast<std::int16_t>(data[2])};
        selections.listener->dragMoved(screen,
                                       sourceMoves ? DROPEFFECT_COPY | DROPEFFECT_MOVE : DROPEFFECT_COPY);
    } else if (is("XdndLeave")) {
        forgetSource();
    } else if (is("XdndDrop")) {
        // The source is kept, because finishDrop still has to send it the result.
        selections.listener->dragDropped();
    } else {
        return false;
    }
    return true;
}

void X11Exchange::enter(const Message& message) {
    // A source that never sent XdndLeave is dropped first, so the listener hears the end of the
    // old drag before anything of the new one.
    forgetSource();
    auto& data = message.data.data32;
    source = data[0];
    entered = message.window;
    sourceTypes = data[1] & 1 ? connection.numbers(source, "XdndTypeList")
                              : std::vector<xcb_atom_t>{data[2], data[3], data[4]};
    const std::uint32_t events = XCB_EVENT_MASK_STRUCTURE_NOTIFY; // to hear if the source dies mid-drag
    xcb_change_window_attributes(connection.xcb, source, XCB_CW_EVENT_MASK, &events);
}

void X11Exchange::forgetSource() {
    if (!source) return;
    // Cleared before the listener is called, so that an answerDrag or finishDrop from within
    // dragLeft sends nothing.
    source = 0;
    selections.listener->dragLeft();
}

std::vector<Content> X11Exchange::dragged() { return contentsOf(sourceTypes); }

std::optional<std::string> X11Exchange::readDragged(Content content) {
    return read("XdndSelection", sourceTypes, content);
}

// Only a source that offered to move the data hears that it was moved: the source then deletes its copy.
static const char* actionOf(DWORD effect, bool sourceMoves) {
    return effect == DROPEFFECT_MOVE && sourceMoves ? "XdndActionMove" : "XdndActionCopy";
}

void X11Exchange::answerDrag(DWORD answer) {
    if (!source) return;
    const std::uint32_t action = answer ? connection.atom(actionOf(answer, sourceMoves)) : 0;
    // Bit 0 accepts the drop and bit 1 asks for further positions, so 2 refuses here but keeps the
    // moves coming. The two zeros are an empty rectangle: there is no area in which the source may
    // stay silent.
    connection.send(source, source, "XdndStatus", {entered, answer ? 3u : 2u, 0, 0, action});
    xcb_flush(connection.xcb);
}

// Ends the drag, so the data must be read before: after XdndFinished the source may discard it.
// The source is cleared without dragLeft, since the drag ended in a drop.
void X11Exchange::finishDrop(DWORD result) {
    if (!source) return;
    const std::uint32_t action = result ? connection.atom(actionOf(result, sourceMoves)) : 0;
    connection.send(source, source, "XdndFinished", {entered, result != 0, action, 0, 0});
    xcb_flush(connection.xcb);
    source = 0;
}
