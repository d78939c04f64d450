#pragma once

#include "gen/type/cmap.h"
#include "gen/type/compoundtype.h"

class IObjectProvider;
class IObjectQuery;

// Something that runs on the router and answers with rows until it is stopped: a ping, a scan. It bundles
// three types: its own slots are the arguments, then come those of the rows, then those of the status.
// Declaring goes to the one that was named last, and there is no way back.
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

    IObjectQuery* getObjectQuery() const; // its own, from init on
    IObjectQuery* createQuery();          // one more, for the caller to close
    IBase* createWindow(IObjectQuery* shown);

    CMap* const results;
    CType* const statusType;
    bool noTable = false;        // it offers neither a window nor a button
    bool orderedResults = false; // the rows keep the router's order
    bool treeResults = false;
    unsigned queryArgument = 0; // the most rows that are kept; 0 for all
    bool noCloseButton = false;
    bool resultsFlag = false; // the table keeps the newest row in view
    unsigned startCommand = CMD_START;
    unsigned cancelCommand = CMD_CANCEL;
    unsigned pollPeriod = 1000; // in milliseconds
    unsigned pollArgument = 0;  // the details that each poll asks for

private:
    Reference<IObjectQuery> query;
    Reference<IObjectProvider> provider; // of the further windows that were open when the client last ended
};

CQuery& cquery(const char* name = nullptr);

// Whose results a table shows: a type's own query, or that of one of its further windows. Null for others.
IObjectQuery* findQueryOf(IGenericMap* results);
