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
// something special have a service (service.h). Tests tell it how to behave, and see what it was asked.
class DemoRouter {
public:
    explicit DemoRouter(unsigned port = 0); // 0: any free one, for TCP and UDP alike
    ~DemoRouter();
    DemoRouter(const DemoRouter&) = delete;

    unsigned getPort() const { return port; } // 0: the port is taken
    unsigned getUptime() const;               // seconds
    unsigned getTime();                       // what its clock shows, in seconds since 1970

    // What takes a while. A reboot ends it, and so does the router's own end.
    void after(unsigned milliseconds, const std::function<void()>& deed);
    // In a moment it closes all links, does the deed, and its uptime starts again.
    void reboot(const std::function<void()>& whileDown = {});
    static constexpr unsigned timeToGoDown = 1000; // milliseconds
    void resetConfiguration();                     // while it is down: it holds again what it held at first

    // What it holds. A change reaches all who subscribed to the path.
    Objects objects;
    Section& add(const SectionPlan& plan, std::initializer_list<sample::Fields> samples = {});
    ObjectState change(Section& section, unsigned id, const ObjectState& state); // answers what was there
    unsigned insert(Section& section, const sample::Fields& fields);             // at the end; answers its id
    void set(Section& section, unsigned id, const sample::Fields& fields);       // keeps its other fields
    void log(const string& text, const vector<unsigned>& topics = {});           // none: system and info
    unsigned longestLog = 1000;                                                  // entries
    const Reference<FileStore> files = new FileStore(*this);

    // What runs until it is finished or cancelled. A path has one for each set of commands that it takes.
    struct Tool {
        Path path;
        unsigned start, poll, cancel;
        // What it says of itself when it is polled after so many seconds.
        std::function<void(const nv::message& arguments, unsigned seconds, nv::message& fields)> report;
    };
    std::vector<Tool> tools;
    void addService(Service* service) { services.push_back(service); }

    // What it says that it is built on. A model that the client doesn't know makes it an "x86".
    struct Board {
        string architecture = "mipsbe", model = "700", name = "Demo Office";
    } board;

    // Users
    string password; // of admin
    string& passwordOf(unsigned user);
    void forgetPasswords();
    bool knowsChallenges = true; // older routers take the password itself
    bool hasDefaultConfiguration = false;
    unsigned policy = 0x7ffe; // the most that a user may do; each group has its part of it
    static constexpr unsigned rebootPolicy = 0x20, writePolicy = 0x80; // the latter to change any object
    bool may(const Session& session, unsigned wanted) const {
        return (policy & session.policy & wanted) == wanted;
    }
    string manualAddress = "http://127.0.0.1/";
    string preferencesFile; // where the users' preferences outlive the router; empty: nowhere

    // What it was asked, oldest first
    struct Asked {
        Path path;
        unsigned command;
        nv::message message;
        unsigned error = ERROR_OK; // of the answer
    };
    vector<Asked> asked;
    vector<nv::message> getAsked(const Path& path, unsigned command) const;
    bool remembersRequests = true;
    nv::bytes crashReport; // what came on its channel

    // How it behaves, for the next request with that command
    void refuseNext(unsigned command, unsigned error, const string& text = {});
    void answerNext(unsigned command, const nv::message& fields, unsigned delay = 0); // in milliseconds
    void dropNext(unsigned command);
    void delayNext(unsigned command, unsigned milliseconds);

    // How it behaves from now on
    unsigned pageSize = noID;  // objects in one reply
    unsigned pieceSize = noID; // bytes that travel at once
    bool isSilent = false;     // it hears, and says nothing
    bool staysUp = false;      // it agrees to a reboot, and doesn't do it

    bool hasSubscribers(const Path& path) const;
    // To all who subscribed, but for those who have fetched another list than the one that it is about.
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
        const Section* listed = nullptr; // what it has fetched, of the lists at its path; only compared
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
    unsigned accessTo(const Section& section, const Session& session) const; // what is left of its access
    Answer edit(Section& section, unsigned id, const Request& request);
    Answer store(Section& section, unsigned id, const ObjectState& state, const Request& request);
    void sendNotes();

    void onConnection(MsgEvent*);
    void onPacket(MsgEvent*);

    vector<Reference<Service>> services;
    unsigned ownServices = 0;        // the first ones; the samples and tests add more
    map<unsigned, string> passwords; // of the other users
    vector<Reference<TcpSession>> sessions;
    vector<Reference<MacSession>> macSessions;
    vector<Subscription> subscriptions;
    std::vector<Treatment> treatments;
    vector<Note> notes; // of changes; they follow the reply to whoever made them
    bool answering = false;
    Reference<History> history;

    unsigned long long started;                          // milliseconds
    std::shared_ptr<int> life = std::make_shared<int>(); // from one boot to the next
    unsigned port = 0;
    SOCKET server = INVALID_SOCKET, packets = INVALID_SOCKET;
    Reference<IWindow> serverWindow, packetWindow;
};
