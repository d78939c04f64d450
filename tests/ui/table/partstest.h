#pragma once

#include "tests/print.h"
#include "tests/ui/table/items.h"
#include "tests/wtk/windowtest.h"
#include "ui/table/roworder.h"

namespace tabletest {

// The rows and columns of a table without its window: "Name" and "Size", 100 pixels each, sorted by name.
class PartsTest : public WindowTest {
protected:
    static constexpr int nameIndex = firstDeclaredColumn, sizeIndex = nameIndex + 1;

    PartsTest() {
        sources.setPrimary(items);
        columns[flagsColumn].width = columns[flagsColumn].defaultWidth = 0;
        addColumn("Name", names);
        addColumn("Size", new SizeColumn);
    }

    void addColumn(const string& name, IColumn* renderer, int width = 100) {
        columns.add({sources.getLastIndex(), renderer, name, {}, width, width, true, true, nullptr, nullptr});
    }
    void sortBy(const vector<SortKey>& keys) {
        columns.setSortKeys(keys);
        rows.sortAgain();
    }
    void load() {
        rows.load();
        rows.settle();
    }
    void loadRows(unsigned count) { // in the order of their keys
        items->fill(count);
        sortBy({{sizeIndex, true}});
        load();
    }

    // One thing of each row, from the top
    std::vector<int> each(int Row::*field) {
        rows.settle();
        std::vector<int> values;
        for (int index = 0; index < rows.size(); ++index) values.push_back(rows[index].*field);
        return values;
    }
    Keys keys() {
        rows.settle();
        Keys all;
        for (int index = 0; index < rows.size(); ++index) all.push_back(rows.keyAt(index));
        return all;
    }

    const Reference<Items> items = new Items;
    const Reference<NameColumn> names = new NameColumn;
    RowSources sources;
    ColumnLayout columns{sources};
    RowOrder rows{sources, columns};
};

} // namespace tabletest
