#pragma once

#include "wtk/panes/ifieldtable.h"
#include "wtk/window/iwindow.h"

// A form. A row has a label, a field and an extra window to the right of the field, or else one window across
// the full width. The labels are right-aligned in one column, whose width nested panes share. A row whose
// field is hidden takes no room. No operation here lays the pane out again: the caller does that, with
// relayout().
class FieldPane : public IWindow, public IFieldTable {
public:
    static constexpr unsigned castId = 103;

    virtual void setMargins(const Insets& newMargins) { margins = newMargins; }
    virtual void setFill(bool newFill) { fill = newFill; } // take all the room offered; on by default

    // The new row goes after or before the row whose field or extra window is `reference`, or at the end when
    // there is no such row. Any of label, field and extra may be null.
    virtual void addRowAfter(IWindow* label, IWindow* field, IWindow* extra, IWindow* reference);
    virtual void addWideRowAfter(IWindow* window, IWindow* reference);
    virtual void addRowBefore(IWindow* label, IWindow* field, IWindow* extra, IWindow* reference);
    virtual void addWideRowBefore(IWindow* window, IWindow* reference);
    virtual void setLabel(IWindow* field, IWindow* label); // the caller adds and removes the label window
    void setLeastFieldWidth(int width) { leastFieldWidth = width; } // the column right of the labels
    unsigned minimumColumnWidth() override;
    void setColumnWidth(unsigned width) override { columnWidth = width; }

    void realize(IWindow* parent) override { createLightweight(parent); }
    void* cast(unsigned id) override;
    void remove(IWindow* window) override; // a row is removed with its last window
    void layout() override;
    Point computeSize(int width, int height) override;

private:
    struct Row {
        Reference<IWindow> label, field, extra; // without label and field, `extra` takes the full width
        bool isWide() const { return !label && !field; }
        IWindow* main() const;
    };
    struct Sizes {
        Point label, extra;
    };

    unsigned findRow(IWindow* window);
    void insertRow(unsigned index, IWindow* label, IWindow* field, IWindow* extra);
    void insertWideRow(unsigned index, IWindow* window);
    int alignLabels(); // returns the width of the label column, and passes it on to nested panes
    Sizes measure(const Row& row);
    // Both return the height of the row.
    int placeRow(const Row& row, const Rect& area, int labels, IBoundsContext* batch);
    int placeWide(IWindow* window, const Rect& area, bool isLast, IBoundsContext* batch);

    vector<Row> rows;
    Insets margins{12, 12, 11, 11};
    unsigned columnWidth = 0; // the least width of the label column, set by the surrounding pane
    int extraWidth = 0;       // of the widest extra window beside a field, when last measured
    int leastFieldWidth = 0;
    bool fill = true;
};

FieldPane* createFieldPane();
