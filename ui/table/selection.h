#pragma once

#include "base/map.h"
#include "ui/table/roworder.h"

// The selected rows, the row with the focus frame, and the anchor that ranges begin at. All are kept by key,
// so they stay on their objects. Indexes are those of the settled rows.
class Selection {
public:
    struct Modifiers {
        bool shift = false, control = false;
    };

    explicit Selection(const RowOrder& rows) : rows(rows) {} // they outlive it

    void setSingle(bool on) { single = on; }

    const set<unsigned>& getKeys() const { return keys; }
    bool has(unsigned key) const { return keys.count(key); }
    int getFocusRow() const { return rows.indexOf(focus); } // or noRow
    unsigned getAnchorKey() const { return anchor; }        // or noID
    bool liesAt(int gap) const; // moving the selected rows before that row would leave the order as it is

    // What the user does. The row may be noRow.
    void setFocusRow(int row) { focus = rows.keyAt(row); }
    void selectOnly(unsigned key);
    bool selectAll(); // false when only one may be selected
    void toggleFocusRow() { toggle(focus); }
    void followFocus(Modifiers held); // after a key has moved the frame
    // A selected row that is pressed keeps the others, so that all can be dragged. True in that case: it is
    // to be selected alone when it is released instead.
    bool press(int row, Modifiers held);

    // What the rows do. Commands act on the selection, so nothing stays in it that has no row.
    void forget(unsigned key) { hasLost |= keys.erase(key) > 0; }
    void forgetMissing();
    void reset();
    bool takeLoss() { return std::exchange(hasLost, false); } // whether these took something since last asked

    // When its row goes, the frame stays where it was, and so does the anchor: take their places before the
    // rows settle, and bring them back afterwards.
    struct Places {
        int focus, anchor;
    };
    Places getPlaces() const { return {getFocusRow(), rows.indexOf(anchor)}; }
    void fallBackTo(Places places);

private:
    void add(unsigned key);
    void toggle(unsigned key);
    void extendTo(int row);

    const RowOrder& rows;
    set<unsigned> keys;
    unsigned focus = noID, anchor = noID;
    bool single = false, hasLost = false;
};
