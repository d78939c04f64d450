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

    explicit Selection(const RowOrder& rows) : rows(rows) {} // the rows outlive the selection

    void setSingle(bool on) { single = on; }

    const set<unsigned>& getKeys() const { return keys; }
    bool has(unsigned key) const { return keys.count(key); }
    int getFocusRow() const { return rows.indexOf(focus); } // or noRow
    unsigned getAnchorKey() const { return anchor; }        // or noID
    bool liesAt(int gap) const; // whether moving the selected rows before that row would change nothing

    // What the user does. The row may be noRow.
    void setFocusRow(int row) { focus = rows.keyAt(row); }
    void selectOnly(unsigned key);
    bool selectAll(); // false in single selection mode
    void toggleFocusRow() { toggle(focus); }
    void followFocus(Modifiers held); // after a key has moved the focus frame
    // Pressing a selected row keeps all rows selected, so that they can be dragged. `press` answers what is
    // left for `finishClick` to do when the button is released without a drag.
    enum class Click { isDone, selectsOnly, unselects };
    Click press(int row, Modifiers held);
    void finishClick(Click click, unsigned key);
    // Selects just those of the rows that are still there. Answers whether that has changed the selection.
    bool selectShown(const vector<unsigned>& wanted);

    // When rows go. Commands act on the selection, so a key without a row must not stay in it.
    void forget(unsigned key) { hasLost |= keys.erase(key) > 0; }
    void forgetMissing();
    void reset();
    // Whether the three operations above have unselected a row since the last call.
    bool takeLoss() { return std::exchange(hasLost, false); }

    // When the row with the focus frame or the anchor goes, the frame or anchor stays at the same index. Call
    // getPlaces before the rows settle, and fallBackTo afterwards.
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
