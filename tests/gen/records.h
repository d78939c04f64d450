#pragma once

#include <gtest/gtest.h>
#include <string>
#include <vector>

#include "api/object/iobject.h"
#include "demo/sample.h"
#include "gen/menu.h"
#include "tests/print.h"
#include "ui/columns/icolumn.h"
#include "values/filters/ifilter.h"

// Declared types without a router or a window: messages in, messages and texts out.

template<class Kind> Kind& realized(Kind& type) {
    type.realize();
    return type;
}

// A realized type of these rows. Its path leads nowhere.
CType& typeOf(SlotRows rows);

Reference<IObject> recordOf(CType& type, const sample::Fields& fromRouter); // has the id 1
nv::message sentBy(IObject* record);
testing::AssertionResult sendsExactly(IObject* record, const sample::Fields& expected);
std::string slotText(IObject* record, const char* slotName);

// The statement stops the process, and the log has a line that matches.
void sendLogToErrors();
#define EXPECT_REFUSED(statement, line) EXPECT_DEATH((sendLogToErrors(), statement), line)

// What a type hands to a table.
struct DeclaredColumn {
    Reference<IColumn> renderer; // null: it only offers its filter
    std::string name;
    int width = 0;
    std::string unit;
    bool visible = false;
    Reference<IFilter> filter;
};
std::vector<DeclaredColumn> columnsOf(CType& type);
DeclaredColumn columnOf(CType& type, const std::string& name); // the test fails when there is none
std::string cellText(IObject* record, const std::string& column);
