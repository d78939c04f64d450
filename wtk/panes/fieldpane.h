#pragma once

#include "wtk/panes/ifieldtable.h"
#include "wtk/window/iwindow.h"

// A form: rows of a label, a field and an extra window behind it, or of one window across the full width. The
// labels stand against the fields in one column, which nested panes share. A row without its field visible
// takes no place. Nothing here lays the pane out again: the caller does, with relayout().
class FieldPane : public IWindow, public IFieldTable {
public:
    static constexpr unsigned castId = 103;

    virtual void setMargins(const Insets& newMargins) { margins = newMargins; }
    virtual void setFill(bool newFill) { fill = newFill; } // take all that is offered, as by default

    // Beside the row whose field or extra window is `reference`; at the end when there is none. Any of the
    // three windows may be null.
    virtual void addRowAfter(IWindow* label, IWindow* field, IWindow* extra, IWindow* reference);
    virtual void addWideRowAfter(IWindow* window, IWindow* reference);
    virtual void addRowBefore(IWindow* label, IWindow* field, IWindow* extra, IWindow* reference);
    virtual void addWideRowBefore(IWindow* window, IWindow* reference);
    virtual void setLabel(IWindow* field, IWindow* label);          // the caller adds and removes the labels
    void setLeastFieldWidth(int width) { leastFieldWidth = width; } // of the column behind the labels
    unsigned minimumColumnWidth() override;
    void setColumnWidth(unsigned width) override { columnWidth = width; }

    void realize(IWindow* parent) override { createLightweight(parent); }
    void* cast(unsigned id) override;
    void remove(IWindow* window) override; // a row goes with its last window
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
    int alignLabels(); // answers the width of their column, which nested panes then know
    Sizes measure(const Row& row);
    int placeRow(const Row& row, const Rect& area, int labels, IBoundsContext* batch); // both: its height
    int placeWide(IWindow* window, const Rect& area, bool isLast, IBoundsContext* batch);

    vector<Row> rows;
    Insets margins{12, 12, 11, 11};
    unsigned columnWidth = 0; // at least, for the labels: set by the pane around
    int extraWidth = 0;       // the widest extra window behind a field, when last measured
    int leastFieldWidth = 0;
    bool fill = true;
};

FieldPane* createFieldPane();
