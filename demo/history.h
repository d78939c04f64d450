#pragma once

#include "demo/objects.h"
#include "demo/service.h"

// What users have changed, so that it can be undone and done again. In safe mode, what was changed since is
// undone when the connection breaks.
class History : public Service {
public:
    explicit History(DemoRouter& router) : router(router) {}

    void record(Section& section, unsigned id, const ObjectState& before, const string& user);
    void forget(); // all changes: their sections are about to go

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
    unsigned done = 0; // the changes behind it are undone

    Session* safeSession = nullptr; // compared, never used: it may be gone
    unsigned safeID = 0;
    unsigned safeSince = 0;
};
