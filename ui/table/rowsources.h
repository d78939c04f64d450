#pragma once

#include "api/container/irowsource.h"
#include "base/eventlistener.h"
#include "ui/table/columnrecord.h"
#include "ui/table/row.h"

// Where a table's objects come from. The primary source, number 0, gives the rows. Further sources have
// objects of their own under the same keys, which their columns show. Any source may be null.
class RowSources {
public:
    ~RowSources() { stopListening(); }

    IRowSource* getPrimary() const { return sources[0]; }
    unsigned getLastIndex() const { return sources.size() - 1; }
    IObject* find(unsigned index, unsigned key) const;
    IObject* getCell(const ColumnRecord& column, const Row& row) const {
        return column.sourceIndex ? find(column.sourceIndex, row.key) : row.item.get();
    }

    void setPrimary(IRowSource* source); // also drops the further sources and stops listening
    void add(IRowSource* source);

    bool isListening() const { return primaryListener; }
    void listen(EventListener* toPrimary, EventListener* toFurther);
    void stopListening();

private:
    bool isFurther(IRowSource* source) const { return source && source != getPrimary(); }

    vector<Reference<IRowSource>> sources{nullptr};
    Reference<EventListener> primaryListener, furtherListener;
};

// The objects that the cells of one row show. Neighbouring columns with the same source share one look-up.
class RowCells {
public:
    RowCells(const RowSources& sources, const Row& row) : sources(sources), row(row), object(row.item) {}

    IObject* get(const ColumnRecord& column); // null: there is nothing to show, or no renderer to show it

private:
    const RowSources& sources;
    const Row& row;
    unsigned sourceIndex = 0;
    IObject* object;
};
