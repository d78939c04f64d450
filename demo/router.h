#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "base/reference.h"
#include "demo/files.h"
#include "demo/history.h"
#include "demo/objects.h"
#include "demo/sample.h"
#include "demo/service.h"
#include "platform/sockets.h"

// A small router that answers the client's protocol, on 127.0.0.1 alone, over TCP and over the packets of MAC
// links. It runs in the message loop of whoever makes it. It holds the objects of data/; paths that do
// something special have a service (service.h). Tests can tell the router how to behave, and see what it was
// asked.
class DemoRouter {
public:
    explicit DemoRouter(unsigned port = 0); // 0: any port that is free for both TCP and UDP
    ~DemoRouter();
    DemoRouter(const DemoRouter&) = delete;

    unsigned getPort() const { return port; } // 0: the port is taken
    unsigned getUptime() const;               // seconds
    unsigned getTime();                       // what its clock shows, in seconds since 1970

    // Runs `deed` after a delay, unless the router has rebooted or been destroyed by then.
    void after(unsigned milliseconds, const std::function<void()>& deed);
    // After timeToGoDown, closes all connections, restarts the uptime and calls `whileDown`.
    void reboot(const std::function<void()>& whileDown = {});
    static constexpr unsigned timeToGoDown = 1000; // milliseconds
    void resetConfiguration();                     // restores the sample objects; call from `whileDown`

    // The router's objects. `change`, `insert` and `set` tell all who subscribed to the path.
    Objects objects;
    Section& add(const SectionPlan& plan, std::initializer_list<sample::Fields> samples = {});
    ObjectState change(Section& section, unsigned id, const ObjectState& state); // answers what was there
    unsigned insert(Section& section, const sample::Fields& fields);             // at the end; answers its id
    void set(Section& section, unsigned id, const sample::Fields& fields);       // keeps its other fields
    void log(const string& text, const vector<unsigned>& topics = {});           // no topics: system, info
    unsigned longestLog = 1000;                                                  // entries
    const Reference<FileStore> files = new FileStore(*this);

    // A query or an action, which runs until it is finished or cancelled. A path may have several tools, each
    // with its own commands.
    struct Tool {
        Path path;
        unsigned start, poll, cancel;
        // Fills in the reply to a poll that comes `seconds` after the start.
        std::function<void(const nv::message& arguments, unsigned seconds, nv::message& fields)> report;
    };
    std::vector<Tool> tools;
    void addService(Service* service) { services.push_back(service); }

    // The hardware that the router reports. The client treats a model that it doesn't know as an "x86".
    struct Board {
        string architecture = "mipsbe", model = "700", name = "Demo Office";
    } board;

    // Users
    string password; // of admin
    string& passwordOf(unsigned user);
    void forgetPasswords();
    bool knowsChallenges = true; // false: like older routers, it expects the plain password
    bool hasDefaultConfiguration = false;
    unsigned policy = 0x7ffe; // the rights that any user can have at most; a user's group narrows them
    // writePolicy is needed to change any object.
    static constexpr unsigned rebootPolicy = 0x20, writePolicy = 0x80;
    bool may(const Session& session, unsigned wanted) const {
        return (policy & session.policy & wanted) == wanted;
    }
    string manualAddress = "http://127.0.0.1/";
    string preferencesFile; // keeps the users' preferences between runs; empty: they aren't saved

    // The requests that the router has received, oldest first
    struct Asked {
        Path path;
        unsigned command;
        nv::message message;
        unsigned error = ERROR_OK; // of the answer
    };
    vector<Asked> asked;
    vector<nv::message> getAsked(const Path& path, unsigned command) const;
    bool remembersRequests = true;
    nv::bytes crashReport; // the bytes received on the crash channel

    // How the router treats the next request with the given command
    void refuseNext(unsigned command, unsigned error, const string& text = {});
    void answerNext(unsigned command, const nv::message& fields, unsigned delay = 0); // in milliseconds
    void dropNext(unsigned command);
    void delayNext(unsigned command, unsigned milliseconds);

    // How the router behaves from now on
    unsigned pageSize = noID;  // objects in one reply
    unsigned pieceSize = noID; // bytes that travel at once
    bool isSilent = false;     // it handles requests, but sends no messages
    bool staysUp = false;      // it agrees to a reboot, and doesn't do it

    bool hasSubscribers(const Path& path) const;
    // Sends `fields` to the subscribers of the path. Where several lists share the path, `about` names the
    // list that has changed, and subscribers that have fetched another list are skipped.
    void notify(const Path& path, nv::message fields, const Section* about = nullptr);
    void closeConnections();

    // For sessions and services
    void receive(Session& session, const nv::message& message);
    void sessionClosed(Session& session);

private:
    struct Treatment {
        unsigned command = noID;
        unsigned delay = 0;
        bool drop = false;
        std::optional<Answer> answer = {};
    };
    struct Subscription {
        Reference<Session> session;
        vector<unsigned> subscriber;
        Path path;
        nv::message wanted;              // fields that the objects must have
        const Section* listed = nullptr; // which of the path's lists it has fetched; only compared
    };

    struct Note {
        const Section* section;
        nv::message fields;
    };

    Treatment takeTreatment(unsigned command);
    Answer answer(Request& request);
    void resolveParent(Request& request);
    Answer answerFromObjects(const Request& request);
    Answer answerFromList(Section& section, const Request& request);
    Answer listObjects(Section& section, const Request& request);
    Answer listPolicies(const Request& request);
    // The section's access, or read-only if the user has no right to write.
    unsigned accessTo(const Section& section, const Session& session) const;
    Answer edit(Section& section, unsigned id, const Request& request);
    Answer store(Section& section, unsigned id, const ObjectState& state, const Request& request);
    void sendNotes();

    void onConnection(MsgEvent*);
    void onPacket(MsgEvent*);

    vector<Reference<Service>> services;
    // How many of `services` are the router's own; addService appends more.
    unsigned ownServices = 0;
    map<unsigned, string> passwords; // by user id, for all users but admin
    vector<Reference<TcpSession>> sessions;
    vector<Reference<MacSession>> macSessions;
    vector<Subscription> subscriptions;
    std::vector<Treatment> treatments;
    vector<Note> notes; // notifications of changes, held back until the request's reply is sent
    bool answering = false;
    Reference<History> history;

    unsigned long long started; // milliseconds
    // Replaced at each reboot, which cancels the deeds that wait in `after`.
    std::shared_ptr<int> life = std::make_shared<int>();
    unsigned port = 0;
    SOCKET server = INVALID_SOCKET, packets = INVALID_SOCKET;
    Reference<IWindow> serverWindow, packetWindow;
};
