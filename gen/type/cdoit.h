#pragma once

#include "api/message/protocol.h"
#include "gen/type/ctype.h"

class ISingleOwner;

// A command to a path, whose slots are its arguments. There is one object of them, which keeps what was last
// typed. A command without slots has no window: opening it runs it, after its question.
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
    const char* buttonText = nullptr; // shown while it runs
    const char* question = nullptr;
    const char* errorTitle = nullptr; // of the message when the router refuses
    void (*beforeRun)() = nullptr;    // when it runs without its window
    bool resetOnOpen = false;         // the arguments are forgotten from one window to the next

protected:
    Reference<ISingleOwner> owner;
};

CDoit& cdoit(const char* name = nullptr);
