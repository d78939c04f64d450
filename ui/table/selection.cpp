/*
 * Turns clicks and key moves into a set of selected keys, a focus key and an anchor key. Row
 * indexes become keys on entry, so what is stored doesn't depend on the order of the rows.
 * Additions go through `add`, which drops a key that has no row, so callers needn't check what
 * `keyAt` gives them.
 */
#include "ui/table/selection.h"

void Selection::add(unsigned key) {
    if (rows.has(key)) keys.insertUnique(key);
}

void Selection::toggle(unsigned key) {
    if (!keys.erase(key)) add(key);
}

// Adds the rows from the anchor to `row`. The anchor's own row keeps its state, and no row is unselected.
void Selection::extendTo(int row) {
    const int from = rows.indexOf(anchor);
    if (from == noRow) return add(rows.keyAt(row));
    if (row == noRow) return;
    // Walks back towards the anchor and stops before it: with the anchor at row 4 and `row` at 7,
    // it adds 7, 6 and 5.
    for (; row != from; row += row < from ? 1 : -1) add(rows.keyAt(row));
}

void Selection::selectOnly(unsigned key) {
    keys.clear();
    add(key);
}

bool Selection::selectAll() {
    if (single) return false;
    for (int row = 0; row < rows.size(); ++row) add(rows.keyAt(row));
    return true;
}

void Selection::followFocus(Modifiers held) {
    if (single || (!held.shift && !held.control))
        selectOnly(focus);
    else if (held.shift)
        extendTo(getFocusRow());
    anchor = focus;
}

Selection::Click Selection::press(int row, Modifiers held) {
    const unsigned key = rows.keyAt(row);
    const bool isPlain = single || (!held.shift && !held.control), wasSelected = has(key);
    // This comes before the test for noRow, so that a plain press on the empty space unselects
    // everything.
    if (isPlain && !wasSelected) {
        keys.clear();
        anchor = noID;
    }
    if (row == noRow) return Click::isDone;

    const bool extends = held.shift && !single && anchor != noID;
    if (extends)
        extendTo(row);
    else
        add(key);
    anchor = focus = key;
    if (extends || !wasSelected) return Click::isDone;
    if (held.control) return Click::unselects;
    return isPlain && keys.size() > 1 ? Click::selectsOnly : Click::isDone;
}

void Selection::finishClick(Click click, unsigned key) {
    if (click == Click::selectsOnly) selectOnly(key);
    if (click == Click::unselects) keys.erase(key);
}

bool Selection::selectShown(const vector<unsigned>& wanted) {
    set<unsigned> before;
    before.swap(keys);
    for (unsigned key : wanted) add(key);
    return !std::equal(before.begin(), before.end(), keys.begin(), keys.end());
}

void Selection::forgetMissing() {
    // The keys are collected first because erasing from the set inside its own loop could
    // invalidate the iterator.
    vector<unsigned> missing;
    for (unsigned key : keys)
        if (!rows.has(key)) missing.push_back(key);
    for (unsigned key : missing) forget(key);
}

void Selection::reset() {
    hasLost |= !keys.empty();
    keys.clear();
    focus = anchor = noID;
}

void Selection::fallBackTo(Places places) {
    if (!rows.has(focus)) focus = rows.keyAt(places.focus);
    if (!rows.has(anchor)) anchor = rows.keyAt(std::min(places.anchor, rows.size() - 1));
}

bool Selection::liesAt(int gap) const {
    int first = gap, end = gap;
    while (first > 0 && has(rows.keyAt(first - 1))) --first;
    while (end < rows.size() && has(rows.keyAt(end))) ++end;
    // With rows 2, 3 and 4 selected, gap 3 grows to 2 and 5, and 5 - 2 matches the 3 keys. A
    // selected row elsewhere makes the count larger.
    return end - first == int(keys.size());
}
