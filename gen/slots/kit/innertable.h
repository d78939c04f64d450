#pragma once

#include "api/container/iobjectmap.h"
#include "gen/slots/kit/passiveview.h"
#include "ui/table/itable.h"

class CMap;
class ITablePane;

// Declares the type for the rows of a table inside a form: read-only, without a window, and with an empty
// path.
CMap& declareInnerRows();

// A table inside a form, in a frame when it has a title. It has a map of its own, which is closed with the
// view.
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
