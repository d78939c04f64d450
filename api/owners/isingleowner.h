#pragma once

#include "api/object/iobjectowner.h"

namespace nv {
class message;
}

// The owner of the parameters of one command. Saving the parameters runs the command.
class ISingleOwner : public IObjectOwner {
public:
    static constexpr unsigned castId = 1013;

    virtual IObject* getObject() = 0;
    virtual void run(EventListener* done) = 0;
    virtual void cancel(EventListener* done) = 0;   // `done` hears nothing more; the command itself goes on
    virtual void setTitle(const string& title) = 0; // what the error box says has failed
    virtual void setLabel(const string& question) = 0; // what the user is asked before the command runs
    virtual string getLabel() = 0;

    virtual void close() = 0; // a command that was sent is still answered
};

ISingleOwner* createDoitOwner(IObject* object, const unsigned* path, unsigned command);
// An owner that sends nothing: running it calls `open` with the packed parameters, to open a terminal.
ISingleOwner* createTerminalOwner(IObject* object, void (*open)(const nv::message&));
