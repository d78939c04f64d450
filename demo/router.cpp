/*
 * Answers requests that come over TCP and MAC packets, and tells subscribers what has changed. A
 * message enters at receive(), which lets the services try it before the objects, sends the reply
 * and then the notes that changes have left. change() stores an object and queues its note;
 * outside a request it sends the note at once. A closing session must pass through
 * sessionClosed(), which clears it from the lists and subscriptions and tells the services.
 */
#include "demo/router.h"

#include "base/eventlistener.h"
#include "demo/data/office.h"
#include "platform/loop.h"
#include "wtk/window/nullwindow.h"

static constexpr unsigned socketMessage = WM_APP + 1;

// Sockets, sessions and reboots

static SOCKET openLocalSocket(int type, unsigned& port) {
    const SOCKET opened = socket(AF_INET, type, 0);
    SOCKADDR_IN address{AF_INET, htons(static_cast<WORD>(port)), {inet_addr("127.0.0.1")}, {}};
    int size = sizeof address;
    if (bind(opened, reinterpret_cast<SOCKADDR*>(&address), size) != 0) {
        closesocket(opened);
        return INVALID_SOCKET;
    }
    // With port 0 the system chooses a port in bind(), and getsockname() tells which. On failure
    // `port` keeps its value.
    getsockname(opened, reinterpret_cast<SOCKADDR*>(&address), &size);
    port = ntohs(address.sin_port);
    return opened;
}

DemoRouter::DemoRouter(unsigned wantedPort)
    : services{createLoginService(*this), createConsoleService(*this), createToolsService(*this)},
      history(new History(*this)), started(sleeplessMilliseconds()) {
    services.push_back(history.get());
    services.push_back(files.get());
    // Counted before the samples are made, so that resetConfiguration() can cut off whatever
    // services are appended from here on.
    ownServices = services.size();
    sample::addOffice(*this);

    // Looks for a port that is free for both TCP and UDP.
    for (int attempts = 0; attempts < 100 && port == 0; ++attempts) {
        // With 0 wanted, TCP gets some port, say 50123, and UDP must get the same one. If UDP
        // can't have it, the TCP socket is closed and the next round starts again from wantedPort.
        unsigned found = wantedPort;
        server = openLocalSocket(SOCK_STREAM, found);
        if (server == INVALID_SOCKET) break;
        packets = openLocalSocket(SOCK_DGRAM, found);
        if (packets != INVALID_SOCKET)
            port = found;
        else
            closesocket(server);
    }
    // `port` stays 0 unless both sockets are open; the destructor relies on that to know whether
    // there are sockets and windows to close.
    if (port == 0) return;
    listen(server, 10);
    serverWindow = createNullWindow(socketMessage, bindMember(this, &DemoRouter::onConnection));
    packetWindow = createNullWindow(socketMessage, bindMember(this, &DemoRouter::onPacket));
    WSAAsyncSelect(server, serverWindow->getHandle(), socketMessage, FD_ACCEPT);
    WSAAsyncSelect(packets, packetWindow->getHandle(), socketMessage, FD_READ);
}

DemoRouter::~DemoRouter() {
    closeConnections();
    if (port == 0) return;
    closesocket(server);
    closesocket(packets);
    serverWindow->destroy();
    packetWindow->destroy();
}

void DemoRouter::onConnection(MsgEvent*) {
    const SOCKET client = accept(server, nullptr, nullptr);
    if (client != INVALID_SOCKET) sessions.push_back(new TcpSession(*this, client));
}

void DemoRouter::onPacket(MsgEvent*) {
    unsigned char buffer[MacPacket::largestSize];
    SOCKADDR_IN client;
    int clientSize = sizeof client;
    MacPacket packet;
    const int size = recvfrom(packets, reinterpret_cast<char*>(buffer), sizeof buffer, 0,
                              reinterpret_cast<SOCKADDR*>(&client), &clientSize);
    if (size <= 0 || !packet.decode(buffer, size)) return;
    for (const Reference<MacSession>& session : macSessions)
        if (session->isFor(packet)) return session->handle(packet);
    macSessions.push_back(new MacSession(*this, packets, client, packet));
    macSessions.back()->handle(packet);
}

// Each loop relies on close() to reach sessionClosed(), which takes the session out of its list;
// otherwise it would never end.
void DemoRouter::closeConnections() {
    while (!sessions.empty()) sessions.back()->close();
    while (!macSessions.empty()) macSessions.back()->close();
}

template<class Sessions> static void remove(Sessions& sessions, Session& gone) {
    for (unsigned i = sessions.size(); i-- > 0;)
        if (sessions[i] == &gone) sessions.erase(sessions.begin() + i);
}

void DemoRouter::sessionClosed(Session& session) {
    // Keeps the session alive while the lists below drop their references to it.
    const Reference<Session> kept = &session;
    session.isOpen = false;
    remove(sessions, session);
    remove(macSessions, session);
    for (unsigned i = subscriptions.size(); i-- > 0;)
        if (subscriptions[i].session == &session) subscriptions.erase(subscriptions.begin() + i);
    for (const Reference<Service>& service : services) service->sessionClosed(session);
}

unsigned DemoRouter::getUptime() const {
    // 2500 ms after the start this is 2 + 100 = 102. It is above 0 from the start, because 0 tells
    // a section's `update` that no time was given.
    return static_cast<unsigned>((sleeplessMilliseconds() - started) / 1000) + 100;
}

void DemoRouter::after(unsigned milliseconds, const std::function<void()>& deed) {
    // The timer fires in any case, but the weak pointer has expired if `life` was replaced
    // meanwhile. A shared pointer would keep the old life going.
    addTimer(milliseconds, bindFunction([deed, begunIn = std::weak_ptr(life)](IEvent*) {
                 if (!begunIn.expired()) deed();
             }),
             nullptr, false);
}

void DemoRouter::reboot(const std::function<void()>& whileDown) {
    if (staysUp) return;
    // Of two reboots that wait at the same time, the first to run replaces `life` and so cancels
    // the other. What `whileDown` schedules already belongs to the new life.
    after(timeToGoDown, [this, whileDown] {
        closeConnections();
        life = std::make_shared<int>();
        started = sleeplessMilliseconds();
        if (whileDown) whileDown();
        log("router rebooted");
    });
}

void DemoRouter::resetConfiguration() {
    history->forget();
    files->forget();
    services.resize(ownServices);
    tools.clear();
    // Destroys the sections, to which waiting notes hold plain pointers, so this mustn't happen
    // while a request is being answered.
    objects = {};
    sample::addOffice(*this);
}

// For tests: what the router was asked, and how it treats the next requests

vector<nv::message> DemoRouter::getAsked(const Path& path, unsigned command) const {
    vector<nv::message> found;
    for (const Asked& request : asked)
        if (request.path == path && request.command == command) found.push_back(request.message);
    return found;
}

// A treatment with an answer replaces the normal handling, so the request changes no objects; one
// with only a delay still lets it run.
void DemoRouter::refuseNext(unsigned command, unsigned error, const string& text) {
    treatments.push_back({.command = command, .answer = Answer{error, text}});
}
void DemoRouter::answerNext(unsigned command, const nv::message& fields, unsigned delay) {
    treatments.push_back({.command = command, .delay = delay, .answer = Answer{ERROR_OK, {}, fields}});
}
void DemoRouter::dropNext(unsigned command) { treatments.push_back({.command = command, .drop = true}); }
void DemoRouter::delayNext(unsigned command, unsigned milliseconds) {
    treatments.push_back({.command = command, .delay = milliseconds});
}

DemoRouter::Treatment DemoRouter::takeTreatment(unsigned command) {
    // Takes the oldest treatment for the command, and only once: after refuseNext(c, e) and
    // delayNext(c, 300), the first such request is refused and the second is answered late.
    const auto found = std::ranges::find(treatments, command, &Treatment::command);
    if (found == treatments.end()) return {};
    const Treatment taken = *found;
    treatments.erase(found);
    return taken;
}

// Requests and replies

void DemoRouter::receive(Session& session, const nv::message& message) {
    Request request{session, message.getU32Array(SYS_TO), message.getU32(SYS_CMD, noID), message,
                    message.getU32Array(SYS_FROM)};
    request.fields.erase(0xff0000, 0xff0000); // drops the routing fields
    if (remembersRequests) asked.push_back({request.path, request.command, message});

    // Taken after the request is recorded, so a dropped one also appears in `asked`, with
    // ERROR_OK.
    const Treatment treatment = takeTreatment(request.command);
    if (treatment.drop) return;
    answering = true;
    const Answer given = treatment.answer ? *treatment.answer : answer(request);
    answering = false;
    if (remembersRequests && !asked.empty()) asked.back().error = given.error;
    if (message.getBool(SYS_REPLYEXP)) {
        nv::message reply = given.fields;
        reply.setU32Array(SYS_TO, request.sender);
        reply.setU32(SYS_TYPE, TYPE_REPLY);
        reply.setU32(SYS_REQID, message.getU32(SYS_REQID));
        reply.setU32(SYS_STATUS, given.error ? STATUS_ERROR : STATUS_OK);
        if (given.error) reply.setU32(SYS_ERRNO, given.error);
        if (!given.text.empty()) reply.setString(SYS_ERRSTR, given.text);
        // The delays add up: 300 from delayNext() and 200 from the answer make 500. The timer
        // isn't tied to `life`, and its reference keeps the session object until then. The notes
        // below don't wait for a delayed reply.
        if (const unsigned delay = treatment.delay + given.delay)
            addTimer(delay, bindFunction([kept = Reference<Session>(&session), reply](IEvent*) {
                         kept->send(reply);
                     }),
                     nullptr, false);
        else
            session.send(reply);
    }
    sendNotes();
}

Answer DemoRouter::answer(Request& request) {
    Answer answer;
    // The first service that takes the request ends the search. Services see the path as it was
    // sent, since the parent is resolved afterwards.
    for (const Reference<Service>& service : services)
        if (service->answer(request, answer)) return answer;
    resolveParent(request);
    return answerFromObjects(request);
}

// A path that is a list's path plus one number means the objects of that list whose parent is that number.
// Such a request is rewritten to the list's path, with the number in the parent field.
void DemoRouter::resolveParent(Request& request) {
    // If a list at {20, 3} has a parentField and nothing is at {20, 3, 7}, a request to the latter
    // goes to {20, 3} with 7 in that field. A path with a section of its own is left alone.
    if (request.path.empty() || !objects.findAll(request.path).empty()) return;
    Path path = request.path;
    path.erase(path.end() - 1);
    const Section* section = objects.find(path, false);
    if (!section || !section->parentField) return;
    request.fields.setU32(section->parentField, request.path.back());
    request.path = path;
}

// Telling the subscribers

void DemoRouter::notify(const Path& path, nv::message fields, const Section* about) {
    fields.setU32(SYS_CMD, CMD_NOTIFY);
    // A copy, so that the loop stays valid if the subscriptions change while messages are sent.
    const vector<Subscription> told = subscriptions;
    const nv::message object(fields.messageArraySize(STD_OBJS) ? fields.getMessageArray(STD_OBJS)[0]
                                                               : nv::bytes());
    for (const Subscription& subscription : told) {
        if (!(subscription.path == path)) continue;
        if (about && subscription.listed && subscription.listed != about) continue;
        // For a removed object change() sends little more than its id and STD_DEAD, so there is
        // nothing to compare with the wanted fields and the filter is skipped.
        if (!object.getU32(STD_DEAD) && !object.includes(subscription.wanted)) continue;
        fields.setU32Array(SYS_TO, subscription.subscriber);
        subscription.session->send(fields);
    }
}

bool DemoRouter::hasSubscribers(const Path& path) const {
    return std::ranges::any_of(subscriptions, [&](const Subscription& each) { return each.path == path; });
}

void DemoRouter::sendNotes() {
    vector<Note> sent;
    // Emptied before sending, so that a change made meanwhile sends just its own notes and none
    // goes out twice.
    sent.swap(notes);
    for (const Note& note : sent) notify(note.section->path, note.fields, note.section);
}

ObjectState DemoRouter::change(Section& section, unsigned id, const ObjectState& state) {
    const ObjectState before = section.put(id, state);
    const ObjectState after = section.get(id, getUptime());
    nv::message object = after.fields;
    if (!after.exists) {
        object.setU32(STD_ID, id);
        object.setU32(STD_DEAD, 1);
    }
    if (after.next != noID) object.setU32(STD_NEXTID, after.next);
    nv::bytes flat;
    object.flatten(flat);
    Note note{&section, {}};
    note.fields.setMessageArray(STD_OBJS, {flat});
    if (section.kind != Section::item) note.fields.setU32(STD_TOTAL, section.size());
    // Queued before `changed` runs, so the notes about what it changes in other sections come
    // after this one.
    notes.push_back(note);
    if (section.changed) section.changed(*this, section, id, before);
    if (!answering) sendNotes();
    return before;
}

unsigned DemoRouter::insert(Section& section, const sample::Fields& fields) {
    const unsigned id = section.newID();
    change(section, id, {true, fields});
    return id;
}

void DemoRouter::set(Section& section, unsigned id, const sample::Fields& fields) {
    // This also reads `next`, which keeps the object's place: in {1, 2, 3}, setting 2 takes it out
    // and puts it back before 3.
    ObjectState object = section.get(id);
    object.fields.merge(fields);
    if (object.exists) change(section, id, object);
}

Section& DemoRouter::add(const SectionPlan& plan, std::initializer_list<sample::Fields> samples) {
    Section& section = objects.add(plan);
    for (const sample::Fields& fields : samples) {
        const unsigned* id = fields.findU32(STD_ID);
        // Stored directly, so neither `changed` nor a subscriber hears of it. Samples of an
        // ordered list keep the order in which they are given; if the highest id so far is 5, one
        // without an id gets 6. Outside lists, a later sample replaces the one before.
        section.put(!section.isList() ? itemID : id ? *id : section.newID(), {true, fields});
    }
    return section;
}
