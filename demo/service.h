#pragma once

#include "api/message/protocol.h"
#include "demo/session.h"

// What a client asked, without its routing.
struct Request {
    Session& session;
    vector<unsigned> path;
    unsigned command;
    nv::message fields;
    vector<unsigned> sender; // the way back to whoever asked

    unsigned id() const { return fields.getU32(STD_ID, noID); }
};

struct Answer {
    unsigned error = ERROR_OK;
    string text = {}; // of an error; may be empty
    nv::message fields = {};
    unsigned delay = 0; // milliseconds until it is given
};

// Answers paths that do more than hold objects. One service may answer several.
class Service : public IBase {
public:
    // False: the request is for another service, or for the objects of its path.
    virtual bool answer(const Request& request, Answer& answer) = 0;
    virtual void sessionClosed(Session&) {}
};

// Adds to a reply to CMD_GETPOLICIES whether the user may run these commands.
void allowCommands(nv::message& policies, const vector<unsigned>& commands, bool allowed = true);

Service* createLoginService(DemoRouter& router);   // login, capabilities, preferences, default configuration
Service* createConsoleService(DemoRouter& router); // terminals
Service* createToolsService(DemoRouter& router);   // a query, an action, a wizard

const string& colouredText(); // lines in all colours, which the console prints again and again
