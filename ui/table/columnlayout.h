#pragma once

#include "ui/table/columnrecord.h"

class RowSources;

struct SortKey {
    int column;
    bool ascending;

    bool operator==(const SortKey&) const = default;
};

// A table's columns: which are shown, how wide they are, and which the table sorts by. A column is named by
// its index, counting the built-in columns. An x position is the distance from the left edge of the first
// column.
class ColumnLayout {
public:
    explicit ColumnLayout(const RowSources& sources); // for the built-in columns; outlives the layout

    const vector<ColumnRecord>& getAll() const { return columns; }
    int size() const { return columns.size(); }
    ColumnRecord& operator[](int index) { return columns[index]; }
    const ColumnRecord& operator[](int index) const { return columns[index]; }
    int getCommentColumn() const { return size() - 1; }
    bool isDeclared(int index) const { return index >= firstDeclaredColumn && index < getCommentColumn(); }
    int findDeclared(const string& name) const; // the first of that name, or noColumn

    // Inserts the column before "Comment". The first column with a renderer becomes the sort key.
    void add(const ColumnRecord& column);
    void releaseRenderers(); // also the filters; what saveLayout needs stays

    // In detail mode a row shows the declared columns as pairs of name and value, several to a line, and
    // these columns have no cell in the header.
    bool isDetailMode() const { return detailMode; }
    void setDetailMode(bool on);
    int getPairsPerLine() const { return pairsPerLine; }
    bool fitPairs(int viewWidth); // answers whether the number of pairs per line has changed
    bool isInlineComments() const { return inlineComments; }
    void setInlineComments(bool on);

    // Positions. Only the columns that are in the header take room.
    bool isInHeader(int index) const {
        return columns[index].visible && (!detailMode || index < firstDeclaredColumn);
    }
    int getRoom(int index) const { return isInHeader(index) ? columns[index].width : 0; }
    int getLeft(int index) const;
    int findAt(int x) const;     // or noColumn
    int findEdgeAt(int x) const; // the column whose right edge is within reach, or noColumn
    // The sum of all widths. When the columns don't fit it is somewhat more, so that a view scrolled to the
    // end begins with a whole column.
    int getScrollRange(int viewWidth) const;

    // Sorting. The first key has the highest priority. A column is a key at most once, and only if it has a
    // renderer.
    const vector<SortKey>& getSortKeys() const { return sortKeys; }
    const SortKey* findMarkedKey(int index) const; // null unless among the first two keys
    // Ignores unusable keys. If none is left, the first declared column with a renderer becomes the key.
    void setSortKeys(const vector<SortKey>& keys);
    // Makes the column the first key; if it is that already, reverses its direction.
    void sortBy(int index);

private:
    void fitNameColumn();

    vector<ColumnRecord> columns;
    vector<SortKey> sortKeys;
    bool detailMode = false, inlineComments = false;
    int pairsPerLine = 1;
};
