#include "menus/system/logstore.h"

#include "api/routing/silence.h"
#include "base/listeners.h"
#include "base/log.h"
#include "wtk/window/events.h"

static constexpr unsigned logPath[] = {3, 4, noID};
enum : unsigned { timeField = 1, logNameField, messageField, topicsField };

LogEntry::LogEntry(const nv::message& fields)
    : id(fields.getU32(STD_ID)), time(fields.getU32(timeField)), logName(fields.getString(logNameField)),
      topics(fields.getU32Array(topicsField)), message(fields.getString(messageField)) {}

LogStore::~LogStore() { handler->unsubscribe(notifyListener, logPath); }

void LogStore::startFollowing() {
    if (handler->subscribe(notifyListener, logPath)) fetchAll();
}

void LogStore::setPaused(bool pause) {
    paused = pause;
    catchUp();
}

void LogStore::setObserver(EventListener* observerOrNull) {
    observer = observerOrNull;
    dropped.clear();
    setPaused(false);
}

// Fetching

// Fetches the log again if something was missed. A running fetch finishes first: if every change restarted
// the fetch, it might never end.
void LogStore::catchUp() {
    if (pending && !paused && !fetch) fetchAll();
}

void LogStore::fetchAll() {
    pending = false;
    fetch.emplace();
    requestPage(noID);
}

void LogStore::requestPage(unsigned pageID) {
    isFirstPage = pageID == noID;
    fetch->pageID = pageID;
    nv::message request;
    if (!isFirstPage) request.setU32(STD_GETALLID, pageID);
    handler->request(CMD_GETALL, logPath, request, replyListener, longestSilence);
}

void LogStore::onFetchReply(IMessageEvent* event) {
    const nv::message reply = event->getMessage();
    if (unsigned error; isError(reply, &error)) {
        pending |= isLost(reply) || (error == ERROR_UNKNOWNID && !isFirstPage);
        return onFetchError();
    }
    for (const nv::bytes& flat : *reply.findMessageArray(STD_OBJS))
        fetch->entries.push_back(new LogEntry(nv::message(flat)));
    const unsigned next = reply.getU32(STD_GETALLID, noID);
    const bool leadsNowhere = next == fetch->pageID && reply.findMessageArray(STD_OBJS)->empty();
    if (next != noID && !leadsNowhere) return requestPage(next);

    entries.clear();
    byID.clear();
    dropped.clear();
    for (LogEntry* entry : fetch->entries) append(entry);
    endFetch();
}

// A later page fails if the entry with which it begins has left the log; then the fetch is tried again, as
// after a lost answer. A refused first page is not tried again: it names no entry, so it would fail for ever.
// Either way the changes that came meanwhile go into the old list, because under a flood of entries no fetch
// may ever succeed.
void LogStore::onFetchError() {
    cout << "LOG::CMD_GETALL ERROR" << endl;
    endFetch();
}

// Applies the changes that came during the fetch. A new entry may also have been on one of the fetched pages,
// and is then skipped.
void LogStore::endFetch() {
    const vector<nv::message> changes = std::move(fetch->changes);
    fetch.reset();
    for (const nv::message& change : changes)
        if (change.getU32(STD_DEAD) || !change.hasU32(STD_ID) || !has(change.getU32(STD_ID))) apply(change);
    tell(observer, createEvent());
    catchUp();
}

// Following

void LogStore::onNotify(IMessageEvent* event) {
    const nv::message note = event->getMessage();
    if (paused || !note.hasArray(STD_OBJS)) {
        pending = true;
        return catchUp();
    }
    for (const nv::bytes& flat : *note.findMessageArray(STD_OBJS)) {
        if (fetch)
            fetch->changes.push_back(nv::message(flat));
        else
            apply(nv::message(flat));
    }
    if (!fetch) tell(observer, createEvent());
}

void LogStore::apply(const nv::message& change) {
    if (change.getU32(STD_DEAD))
        drop(change.getU32(STD_ID));
    else
        append(new LogEntry(change));
}

void LogStore::append(LogEntry* entry) {
    entries.insertUnique(entries.end(), {++lastSerial, entry});
    byID.insertUnique(byID.end(), {entry->id, lastSerial});
}

bool LogStore::has(unsigned id) const {
    const auto first = byID.lowerBound({id, 0});
    return first != byID.end() && first->first == id;
}

void LogStore::drop(unsigned id) {
    if (!has(id)) return;
    const auto first = byID.lowerBound({id, 0});
    if (observer) dropped.push_back(first->second);
    entries.erase(first->second);
    byID.erase(first);
}
