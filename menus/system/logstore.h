#pragma once

#include <optional>

#include "api/routing/handler.h"
#include "base/map.h"

// One entry of the router's log. It never changes, and whoever shows it may keep it after it has left the
// log.
struct LogEntry : IBase {
    explicit LogEntry(const nv::message& fields);

    const unsigned id;
    const unsigned time; // seconds since 1970
    const string logName;
    const vector<unsigned> topics;
    const string message;
};

// The client's copy of the router's log. It fetches all entries, and then follows the router's notifications.
// A fetch fills a list of its own, which replaces the old list once the fetch is complete.
//
// Entries are kept by serial numbers, which only grow: so an observer finds what is new without looking at
// the rest, however long the log is.
class LogStore {
public:
    using Serial = unsigned long long;
    using Entries = map<Serial, Reference<LogEntry>>;

    LogStore() = default;
    LogStore(const LogStore&) = delete;
    ~LogStore();

    void startFollowing();
    void setPaused(bool pause);                           // what is missed meanwhile is fetched afterwards
    const Entries& getEntries() const { return entries; } // in the order in which they came

    // The single listener that is told of every change. Setting it also ends a pause that the old observer
    // began.
    void setObserver(EventListener* observerOrNull);
    EventListener* getObserver() const { return observer; }
    // The serials of the entries that the router has dropped since the observer last asked. Entries that a
    // fetch has replaced aren't listed: the observer knows them by serials below the first entry's.
    vector<Serial> takeDropped() { return std::move(dropped); }

private:
    struct Fetch {
        unsigned pageID; // asked for last
        vector<Reference<LogEntry>> entries;
        vector<nv::message> changes; // notifications that came during the fetch
    };

    void fetchAll();
    void requestPage(unsigned pageID);
    void onFetchReply(IMessageEvent* event);
    void onFetchError();
    void endFetch();
    void catchUp();
    void onNotify(IMessageEvent* event);

    void apply(const nv::message& change);
    void append(LogEntry* entry);
    bool has(unsigned id) const;
    void drop(unsigned id);

    const Reference<IHandler> handler = createHandler(nullptr);
    const Reference<EventListener> notifyListener = bindMember(this, &LogStore::onNotify);
    const Reference<EventListener> replyListener = bindMember(this, &LogStore::onFetchReply);
    Reference<EventListener> observer;

    Entries entries;
    set<std::pair<unsigned, Serial>> byID;
    Serial lastSerial = 0;
    vector<Serial> dropped;

    std::optional<Fetch> fetch; // empty while no fetch is running
    bool isFirstPage = false;
    bool paused = false;
    bool pending = false; // changes were missed, so the log must be fetched again
};
