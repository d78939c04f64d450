#pragma once

#include "api/message/protocol.h"
#include "gen/type/ctype.h"

class ISingleOwner;

// A command that is sent to a path. The type's slots are the command's arguments, and a single object holds
// them and keeps what was last typed. A command without slots has no window: opening it asks its question, if
// it has one, and runs it.
class CDoit : public CTypeAtPath<CDoit> {
public:
    CDoit();
    ~CDoit() override;

    void realize() override;
    void init() override;

    void fillTable(ITablePane* pane) override;
    IBase* open(bool embedded) override;
    IObject* getObject(bool) override;
    IBase* createWindow(IObject* record, bool embedded) override;
    string getSubtype(IObject* record) override;

    void run(); // with the arguments as they are, and without the question

    unsigned command = noID;
    // Despite its name, this is shown in the window's status bar while the command runs.
    const char* buttonText = nullptr;
    const char* question = nullptr;   // the user must answer it with yes before the command runs
    const char* errorTitle = nullptr; // begins the error message when the router refuses
    void (*beforeRun)() = nullptr;    // called by run(), not when the command is run from its window
    bool resetOnOpen = false;         // the arguments are forgotten from one window to the next

protected:
    Reference<ISingleOwner> owner;
};

CDoit& cdoit(const char* name = nullptr);
