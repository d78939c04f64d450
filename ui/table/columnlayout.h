#pragma once

#include "ui/table/columnrecord.h"

class RowSources;

struct SortKey {
    int column;
    bool ascending;

    bool operator==(const SortKey&) const = default;
};

// A table's columns: which are shown and how wide, and by which it sorts. Columns are named by their index,
// the built-in ones included, and places by their distance from the left edge of the first.
class ColumnLayout {
public:
    explicit ColumnLayout(const RowSources& sources); // for the built-in columns; they outlive it

    const vector<ColumnRecord>& getAll() const { return columns; }
    int size() const { return columns.size(); }
    ColumnRecord& operator[](int index) { return columns[index]; }
    const ColumnRecord& operator[](int index) const { return columns[index]; }
    int getCommentColumn() const { return size() - 1; }
    bool isDeclared(int index) const { return index >= firstDeclaredColumn && index < getCommentColumn(); }
    int findDeclared(const string& name) const; // the first, or noColumn

    void add(const ColumnRecord& column); // before "Comment"; the first with a renderer becomes the sort key
    void releaseRenderers();              // and the filters; what can be saved stays

    // In detail mode the declared columns are pairs of a name and a value, several to a line, and have no
    // cell in the header.
    bool isDetailMode() const { return detailMode; }
    void setDetailMode(bool on);
    int getPairsPerLine() const { return pairsPerLine; }
    bool fitPairs(int viewWidth); // whether their number has changed
    bool isInlineComments() const { return inlineComments; }
    void setInlineComments(bool on);

    // Places. Only the columns that are in the header take room.
    bool isInHeader(int index) const {
        return columns[index].visible && (!detailMode || index < firstDeclaredColumn);
    }
    int getRoom(int index) const { return isInHeader(index) ? columns[index].width : 0; }
    int getLeft(int index) const;
    int findAt(int x) const;     // or noColumn
    int findEdgeAt(int x) const; // the column whose right edge is within reach, or noColumn
    // More than all widths when they don't fit: scrolled to the end, the view begins with a whole column.
    int getScrollRange(int viewWidth) const;

    // Sorting, by the first key before all others. A column is a key once at most, and needs a renderer.
    const vector<SortKey>& getSortKeys() const { return sortKeys; }
    const SortKey* findMarkedKey(int index) const; // the header marks the first two
    void setSortKeys(const vector<SortKey>& keys); // without any that will do: the first declared column
    void sortBy(int index);                        // the first key turns round; another column goes first

private:
    void fitNameColumn();

    vector<ColumnRecord> columns;
    vector<SortKey> sortKeys;
    bool detailMode = false, inlineComments = false;
    int pairsPerLine = 1;
};
