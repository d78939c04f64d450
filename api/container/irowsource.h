#pragma once

#include "api/container/iobjectmap.h"
#include "base/reference.h"
#include "wtk/drawing/drawingobjects.h"

class IFlag;

// How a table shows one row.
struct RowLook {
    vector<IFlag*> flags; // not counted: the code that adds a flag keeps it alive
    Reference<IIcon> icon;
    Color color;
    bool enabled = true;
};

// The rows of a table.
class IRowSource : public virtual IBase {
public:
    static constexpr unsigned castId = 205;

    virtual IObject* find(unsigned id) = 0;
    virtual unsigned getID(IObject* object) = 0;
    virtual unsigned getNextID(IObject* object) = 0; // noID: it is the last
    virtual unsigned getParentID(IObject* object) = 0;
    virtual int getLevel(IObject* object) = 0; // its place in an ordered map; -1 in others
    virtual unsigned getRowCount() = 0;        // how many rows the router has; maybe more than were fetched
    virtual IObjectIterator* iterate() = 0;

    virtual string getStatus(bool* isOverLimit) = 0; // why there are no rows; `isOverLimit` may be null
    virtual void reload() = 0;                       // fetches all rows, whatever the limit

    virtual void describeRow(IObject* object, RowLook& look) = 0;
    virtual string getComment(IObject* object) = 0;
    virtual void getAbout(IObject* object, void* texts) = 0; // fills a vector<string> with aboutAttribute

    virtual void addRowListener(EventListener* listener) = 0;
    virtual void removeRowListener(EventListener* listener) = 0;

    // The filters that are an IRouterPredicate (ifilterpredicate.h) are sent to the router with every fetch.
    virtual void setFilters(const vector<IBase*>& filters) = 0;
};
