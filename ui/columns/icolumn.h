#pragma once

#include "base/ibase.h"
#include "base/sortprefix.h"
#include "base/string.h"
#include "wtk/drawing/geometry.h"

class IDC;
class IEventSource;
class IFont;
class IWindow;

// All that a table knows of the cells of one column. A row is the record that a cell shows: the address of
// an IObject, from which a member's offset counts. It is never null, and only borrowed for the call.
class IColumn : public virtual IBase {
public:
    static constexpr int noCategory = -1;

    // Draws in the context's text colour, and answers the width that it took. `find` comes in lower case.
    virtual int paint(IDC& dc, void* row, const Rect& cell, Color background, const string& find,
                      bool leftAligned) = 0;
    // Null for none.
    virtual IWindow* createCellTooltip(IBase* table, IDC& dc, void* row, const Point& mouse,
                                       const Rect& cell) = 0;

    virtual bool alwaysHasValue() = 0;
    virtual bool hasValue(void* row) = 0;
    virtual string getText(void* row) = 0;
    virtual bool less(void* a, void* b) = 0;

    // A source that fires when cells look different although no row has changed; or null. It may be newly
    // made, so the caller must hold it.
    virtual IEventSource* getEventSource(void*) { return nullptr; }
    virtual int getCategory(void*) { return noCategory; }
    virtual string getCategoryName(void*) { return {}; }
    virtual IFont* getFont(void* row); // unless overridden, the default GUI font

    // Whether the column masks its values while passwords are hidden; nobody may filter by it then. A column
    // that wraps other columns is secret if any of them is.
    virtual bool isSecret() { return false; }
    virtual SortPrefix getSortPrefix(void*) { return {}; } // lets sorting skip most calls of `less`
};

// Draws one line in the context's font, with the first match of `find` on a darker background. A text that
// doesn't fit ends in an ellipsis. Answers the width that it took.
int drawCellText(IDC& dc, const string& text, const Rect& cell, Color background, const string& find,
                 bool leftAligned);

// The whole text as a tooltip when it is wider than the cell in the context's font; otherwise null.
IWindow* createTooltipIfCut(IDC& dc, const string& text, const Rect& cell);
