#pragma once

#include "api/object/iobjectowner.h"

namespace nv {
class message;
}

// The owner of the parameters of one command. Saving them runs it.
class ISingleOwner : public IObjectOwner {
public:
    static constexpr unsigned castId = 1013;

    virtual IObject* getObject() = 0;
    virtual void run(EventListener* done) = 0;
    virtual void cancel(EventListener* done) = 0;   // `done` hears nothing more; the command itself goes on
    virtual void setTitle(const string& title) = 0; // of the message when the router refuses
    virtual void setLabel(const string& question) = 0;
    virtual string getLabel() = 0;

    virtual void close() = 0; // a command that was sent is still answered
};

ISingleOwner* createDoitOwner(IObject* object, const unsigned* path, unsigned command);
// Sends nothing: the function opens a terminal with the packed parameters.
ISingleOwner* createTerminalOwner(IObject* object, void (*open)(const nv::message&));
