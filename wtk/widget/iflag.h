#pragma once

#include "base/ibase.h"
#include "base/string.h"
#include "wtk/drawing/geometry.h"

class IDC;
class IIcon;

// A small mark in front of a table's row: a letter or an icon that shows one state of an object ("D" for
// dynamic). Rows share them.
class IFlag : public virtual IBase {
public:
    // Answers the width it took, 0 when it doesn't fit. A letter takes the context's font and colours.
    virtual int draw(IDC* dc, const Rect& cell) = 0;
    virtual string getText() = 0;
    virtual Color getColor() = 0; // for its letter
    virtual string getTooltipText() = 0;
    virtual int getNumber() = 0;
};

IFlag* createFlag(char letter, const string& text, const Color& color, int number); // letter 0: shows nothing
IFlag* createFlag(IIcon* icon, unsigned width, const string& text);
