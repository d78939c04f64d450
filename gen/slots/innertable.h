#pragma once

#include "api/container/iobjectmap.h"
#include "gen/slots/passiveview.h"
#include "ui/table/itable.h"

class CMap;
class ITablePane;

// The type of the rows of a table inside a form: read-only, without a window, and at no path yet.
CMap& declareInnerRows();

// Such a table, in a frame when it has a title. It has a map of its own, which ends with the view.
class InnerTableView : public WideView {
public:
    bool isActive() override { return false; }

protected:
    InnerTableView(CMap* rowType, const char* titleOrNull);
    ~InnerTableView() override;

    const Reference<IObjectMap> map;
    const Reference<ITable> table;

private:
    InnerTableView(CMap* rowType, const char* titleOrNull, ITablePane* pane);
};
