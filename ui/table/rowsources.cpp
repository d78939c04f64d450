/*
 * Keeps the sources and attaches one listener to the primary and another to the further ones.
 * `listen` comes after `setPrimary`, which detaches both; a source added later is attached at
 * once.
 */
#include "ui/table/rowsources.h"

IObject* RowSources::find(unsigned index, unsigned key) const {
    return index < sources.size() && sources[index] ? sources[index]->find(key) : nullptr;
}

void RowSources::setPrimary(IRowSource* source) {
    // Must come before the list is replaced, since the listeners are removed from the sources in
    // it.
    stopListening();
    sources = {source};
}

void RowSources::add(IRowSource* source) {
    sources.push_back(source);
    if (isListening() && isFurther(source)) source->addRowListener(furtherListener);
}

void RowSources::listen(EventListener* toPrimary, EventListener* toFurther) {
    stopListening();
    primaryListener = toPrimary;
    furtherListener = toFurther;
    if (getPrimary()) getPrimary()->addRowListener(primaryListener);
    for (IRowSource* source : sources)
        if (isFurther(source)) source->addRowListener(furtherListener);
}

void RowSources::stopListening() {
    if (!isListening()) return;
    if (getPrimary()) getPrimary()->removeRowListener(primaryListener);
    for (IRowSource* source : sources)
        if (isFurther(source)) source->removeRowListener(furtherListener);
    primaryListener = furtherListener = nullptr;
}

IObject* RowCells::get(const ColumnRecord& column) {
    if (!column.renderer) return nullptr;
    // A null result is remembered as well. The initial index 0 goes with the row's own item, so
    // primary columns need no look-up.
    if (column.sourceIndex != sourceIndex) {
        sourceIndex = column.sourceIndex;
        object = sources.getCell(column, row);
    }
    return object;
}
