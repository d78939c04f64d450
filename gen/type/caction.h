#pragma once

#include "api/message/protocol.h"
#include "gen/type/compoundtype.h"

class IObjectAction;

// Something that runs on the router for a while, and whose single answer keeps changing, such as a bandwidth
// test. The type's own slots are the arguments; the slots added after reply() make up the answer, which is
// read-only.
class CAction : public CCompoundType<CAction> {
public:
    CAction();
    ~CAction() override;

    CAction& reply() { return goOnWith(replyType); }

    void realize() override;
    void init() override;

    void fillTable(ITablePane* pane) override;
    IBase* open(bool embedded) override;
    IObject* getObject(bool) override; // the arguments
    IBase* createWindow(IObject* record, bool embedded) override;

    IObjectAction* createAction(); // a new action beside the type's own; the caller closes it
    IBase* createWindow(IObjectAction* shown);

    CType* const replyType;
    const char* stampSlotName = nullptr; // a slot of the answer that gets the router's uptime at the start
    unsigned pollPeriod = 1000;          // in milliseconds
    unsigned startCommand = CMD_START;
    unsigned pollCommand = CMD_POLL;
    unsigned cancelCommand = CMD_CANCEL;
    bool windowFlag = false; // the window closes when the action stops

private:
    Slot* stampSlot = nullptr;
    Reference<IObjectAction> action;
};

CAction& caction(const char* name = nullptr);
