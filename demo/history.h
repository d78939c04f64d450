#pragma once

#include "demo/objects.h"
#include "demo/service.h"

// What users have changed, so that it can be undone and done again. If the connection that holds safe mode
// breaks, all changes made since it took safe mode are undone.
class History : public Service {
public:
    explicit History(DemoRouter& router) : router(router) {}

    void record(Section& section, unsigned id, const ObjectState& before, const string& user);
    void forget(); // drops all changes; call before their sections are destroyed

    bool answer(const Request& request, Answer& answer) override;
    void sessionClosed(Session& session) override;

private:
    struct Change {
        Section* section;
        unsigned id;
        ObjectState other; // what undoing, or doing again, brings back
        string user;
    };

    bool undo();
    bool redo();
    void exchange(unsigned index);
    string show(unsigned index);

    DemoRouter& router;
    vector<Change> changes;
    unsigned done = 0; // how many changes are in effect; the later ones have been undone

    Session* safeSession = nullptr; // only compared, never dereferenced
    unsigned safeID = 0;
    unsigned safeSince = 0;
};
