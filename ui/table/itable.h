#pragma once

#include "base/ievent.h"
#include "wtk/window/iwindow.h"

class IColumn;
class ICopyHooks;
class IFilter;
class IMenu;
class IMessage;
class IObject;
class IPasteHooks;
class IRowSource;
class IStatusText;
class ITable;

// The user did something to a row: opened it, dropped it somewhere, or asked for its menu.
class IRowEvent : public IEvent {
public:
    virtual IObject* getItem() const = 0; // the event keeps it alive; null: there was no row
    virtual int getColumn() const = 0;    // the declared column under the mouse, or -1
    virtual bool isOnComment() const = 0;
    virtual unsigned getTargetKey() const = 0; // moved rows go before this row; noID: to the end
    virtual ITable* getTable() const = 0;
};

// A key that the owner has asked for with addKeyHandler.
class IKeyEvent : public IEvent {
public:
    virtual void* getValue() const = 0;
    virtual int getKey() const = 0;
};

// The owner's part of a table's menu. If the row or the table goes while the menu is open, menuCommand is not
// called.
class ITableMenuHooks : public virtual IBase {
public:
    static constexpr int firstCommand = 0x1000; // lower ids belong to the table's own entries

    virtual void fillMenu(IRowEvent* target, IMenu* menu) = 0;
    virtual void menuCommand(IRowEvent* target, int id) = 0;
};

// A live list: the objects of a source as rows, which people sort, group, filter, search and select. It
// follows its sources only while it is shown. Rows are named by their keys, which are the objects' ids, and
// columns by their place among the declared ones.
//
// The table keeps its hooks and listeners alive until its window is destroyed.
class ITable : public IWindow {
public:
    static constexpr unsigned castId = 10;
    using RowTest = bool (*)(IObject* item, void* first, void* second);

    // A source must answer cast(IRowSource::castId), or it is ignored. The first source gives the rows;
    // further sources have objects of their own for the same keys. A column shows the objects of the source
    // that was added last before the column.
    virtual void setSource(IBase* source) = 0; // replaces all sources
    virtual void addSource(IBase* source) = 0; // null: the next columns show the first source again

    virtual void setMenuHooks(ITableMenuHooks* hooks) = 0;
    virtual void setCopyHooks(ICopyHooks* hooks) = 0;   // for `copy`, Ctrl+C and dragging rows out
    virtual void setPasteHooks(IPasteHooks* hooks) = 0; // for `paste`, Ctrl+V and drops
    virtual IRowSource* getSource() = 0;
    virtual void setStatusText(IStatusText* text) = 0; // gets "5 items out of 12 (2 selected)"
    virtual void copy() = 0;
    virtual void paste() = 0;
    virtual void setFindField(IWindow* field) = 0; // an ITextEdit

    // Modes
    virtual void setHierarchical(bool on) = 0;   // rows under their parents
    virtual void setStrictOrdering(bool on) = 0; // in the source's own order, with the column "#"
    virtual void setShowCategories(bool on) = 0;
    virtual bool isShowCategories() = 0;
    virtual void setFilterBarVisible(bool visible) = 0;
    virtual void setDetailMode(bool on) = 0;
    virtual bool isDetailMode() = 0;
    virtual void setCommentsAvailable(bool available) = 0;
    virtual void setInlineComments(bool on) = 0; // in a column, not on lines of their own
    virtual bool isInlineComments() = 0;

    // Which rows are shown, and in which order; after a change the owner must call reload. A sort code is a
    // column's number for ascending order, or 255 minus that number for descending.
    virtual void setSortOrder(const vector<unsigned>& codes) = 0;
    virtual void getSortOrder(vector<unsigned>& codes) = 0; // appends
    virtual void setRowFilter(RowTest test, void* first, void* second) = 0;
    virtual void reload() = 0;

    // Columns. The table sorts by the first column with a renderer until another sort order is set.
    virtual void addColumn(IColumn* renderer, const string& name, int width, const string& qualifier,
                           bool visible, IFilter* filter) = 0;
    virtual void insertColumn(const string& name, IFilter* filter) = 0; // for the filter bar only
    virtual void setColumnVisible(int index, bool visible) = 0;
    virtual void setColumnVisible(const string& name, bool visible) = 0;

    virtual bool scrollToKey(unsigned key) = 0; // whether it had to scroll
    virtual void setAutoScroll(bool on) = 0;    // a view that shows the last row follows new ones
    virtual void setPreferredRows(int rows) = 0;

    // The selection. The getters that fill a vector answer its size.
    virtual void setSingleSelection(bool on) = 0;
    virtual void selectAll() = 0;
    virtual bool hasSelection() = 0;
    virtual unsigned getSelection(vector<unsigned>& keys) = 0; // replaces the contents; ascending
    virtual bool hasSelectedComments() = 0;                    // always false: comments go with their rows
    virtual unsigned getSelectedComments(vector<unsigned>& keys) = 0;    // only empties the vector
    virtual unsigned keyAt(const Point& point, bool nearest) = 0;        // noID: no row; `nearest` is ignored
    virtual unsigned getSelectionInRowOrder(vector<unsigned>& keys) = 0; // appends

    // The listeners for activating (Enter, a double click) and moving get an IRowEvent, key handlers an
    // IKeyEvent. Setting a move listener switches strict ordering on.
    virtual void setActivateListener(EventListener* listener) = 0;
    virtual void removeActivateListener(EventListener* listener) = 0;
    virtual void setMoveListener(EventListener* listener) = 0;
    virtual void removeMoveListener(EventListener* listener) = 0;
    virtual void addSelectionListener(EventListener* listener) = 0;
    virtual void removeSelectionListener(EventListener* listener) = 0;
    // A key keeps its first handler; later handlers for it are ignored.
    virtual void addKeyHandler(int key, EventListener* listener, void* value) = 0;

    // Modes, widths, shown columns and sort order, kept in the record under "mode" and "cols". After
    // restoreState the owner must call reload.
    virtual void restoreState(IMessage* record) = 0;
    virtual void saveState(IMessage* record, unsigned mark) = 0;

    // Bits that paste hooks may add to the answer of canPaste, so that the table marks where the drop would
    // go.
    static constexpr unsigned dropsIntoRow = 0x40, dropsBetweenRows = 0x80;
};

ITable* createTable(bool strictOrdering);
