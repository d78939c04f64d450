#pragma once

#include "api/message/protocol.h"
#include "gen/type/ctype.h"

class IObjectHolder;

// A single object of settings at a path of its own, with the holder that keeps it current. Nothing is fetched
// until somebody asks for the object, and never before the start.
class CItem : public CTypeAtPath<CItem> {
public:
    CItem();
    ~CItem() override;

    void realize() override;
    void init() override;
    void start() override;

    void fillTable(ITablePane* pane) override;
    IBase* open(bool embedded) override;
    IObject* getObject(bool) override; // null before init
    IObjectHolder* getHolder() const;

    unsigned refreshPeriod = 0;   // in milliseconds, while the object is watched
    unsigned refreshArgument = 0; // the details that each refresh asks for
    unsigned setCommand = noID;   // in place of CMD_SET
    unsigned getCommand = noID;   // in place of CMD_GET
    bool pending = false;         // it is fetched at the start
    bool isOrder = false;         // to the router, and no copy of its settings: OK sends it also unedited
    bool reopens = true; // false: it leaves the saved windows of its path to another owner, if there is one

private:
    Reference<IObjectHolder> holder;
    bool started = false;
};

CItem& citem(const char* name = nullptr);
