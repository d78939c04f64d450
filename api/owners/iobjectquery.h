#pragma once

#include "api/container/iobjectmap.h"

// Runs a command whose results arrive as a list: ping, torch. The result map fetches its rows again and again
// until the router has finished or somebody stops the query.
class IObjectQuery : public IObjectOwner {
public:
    static constexpr unsigned castId = 1011;

    virtual void setRefresh(unsigned milliseconds, unsigned details) = 0;
    virtual void setStateListener(EventListener* listener) = 0; // an IRunningEvent at each start and end
    virtual void clearStateListener() = 0;
    virtual bool isRunning() = 0;

    virtual IObject* getArguments() = 0;
    virtual IObjectMap* getResultMap() = 0;
    virtual IObject* getSubject() = 0; // a status object, filled from the latest row; may be null

    virtual void setStartCommand(unsigned command, bool allowed) = 0;
    virtual void setCancelCommand(unsigned command, bool allowed) = 0;

    virtual void start(EventListener* done) = 0;
    virtual void stop() = 0;
    virtual void addResultListener(EventListener* listener) = 0;
    virtual void removeResultListener(EventListener* listener) = 0;

    virtual void close() = 0; // stops the query for good and closes its result map; no listener is told
    virtual void forgetResults() = 0; // each start does so
};

// `maxRows`: when there are more rows than this, the oldest rows are dropped; 0 for no limit.
IObjectQuery* createObjectQuery(IObject* arguments, IObjectFactory* factory, IObject* subject,
                                const unsigned* path, bool ordered, unsigned maxRows);
