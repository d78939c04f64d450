#pragma once

#include "gen/type/cmap.h"
#include "gen/type/compoundtype.h"

class IObjectProvider;
class IObjectQuery;

// Something that runs on the router and answers with rows until it is stopped: a ping, a scan. It bundles
// three types. The slots added first are the arguments, the slots after reply() are the columns of the rows,
// and the slots after status() show the state of the run. No argument can be added after either call.
class CQuery : public CCompoundType<CQuery> {
public:
    CQuery();
    ~CQuery() override;

    CQuery& reply() { return goOnWith(results); }
    CQuery& status() { return goOnWith(statusType); }

    void realize() override;
    void init() override;

    void fillTable(ITablePane* pane) override;
    IBase* open(bool embedded) override;
    IObject* getObject(bool) override;         // the arguments
    IObject* findObject(unsigned id) override; // a row
    IBase* createWindow(IObject* record, bool embedded) override;

    IObjectQuery* getObjectQuery() const; // the type's own query, from init on
    IObjectQuery* createQuery();          // a new query beside the type's own; the caller closes it
    IBase* createWindow(IObjectQuery* shown);

    CMap* const results;
    CType* const statusType;
    bool noTable = false;        // the query has neither a window nor a button
    bool orderedResults = false; // the rows keep the router's order
    bool treeResults = false;    // the table shows rows under their parents
    unsigned queryArgument = 0;  // the most rows that are kept; 0 for all
    bool noCloseButton = false;  // the window has no Close button, and closes itself when the query stops
    bool resultsFlag = false;    // the table keeps the newest row in view
    unsigned startCommand = CMD_START;
    unsigned cancelCommand = CMD_CANCEL;
    unsigned pollPeriod = 1000; // in milliseconds
    unsigned pollArgument = 0;  // the STD_DETAILS bits that each poll asks for

private:
    Reference<IObjectQuery> query;
    Reference<IObjectProvider> provider; // reopens the "New Window" copies that the last session saved
};

CQuery& cquery(const char* name = nullptr);

// The query that fills these results: a type's own query, or that of a "New Window" copy. Null for any other
// map.
IObjectQuery* findQueryOf(IGenericMap* results);
