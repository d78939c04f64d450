#pragma once

#include "gen/type/ctype.h"

class ISetupManager;

// A wizard: its slots lie on pages, and the router says which page comes next.
class CSetup : public CTypeAtPath<CSetup> {
public:
    CSetup();
    ~CSetup() override;

    void realize() override;

    void fillTable(ITablePane* pane) override;
    IBase* open(bool embedded) override;
    IObject* getObject(bool) override;
    IBase* createWindow(IObject* record, bool embedded) override;

private:
    Reference<ISetupManager> manager;
};

CSetup& csetup(const char* name);
