#pragma once

#include "api/message/protocol.h"
#include "gen/type/ctype.h"

class IObjectHolder;

// A single object of settings at a path of its own, with the holder that keeps it current. Nothing is fetched
// until somebody asks for the object, and never before start(), which follows the login.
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

    unsigned refreshPeriod = 0;   // in milliseconds; not 0: the object is polled while it is watched
    unsigned refreshArgument = 0; // the STD_DETAILS bits that each poll asks for
    unsigned setCommand = noID;   // in place of CMD_SET
    unsigned getCommand = noID;   // in place of CMD_GET
    bool pending = false;         // the object is fetched by start(), without waiting to be asked for
    // The object is an order to the router, not a copy of the router's settings: OK sends it even when
    // nothing was edited.
    bool isOrder = false;
    // False: windows of this path that the last session saved are not reopened by this item, but by another
    // type at the same path, if there is one.
    bool reopens = true;

private:
    Reference<IObjectHolder> holder;
    bool started = false;
};

CItem& citem(const char* name = nullptr);
