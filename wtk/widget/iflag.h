#pragma once

#include "base/ibase.h"
#include "base/string.h"
#include "wtk/drawing/geometry.h"

class IDC;
class IIcon;

// A small mark in front of a table's row: a letter or an icon that shows one state of an object ("D" for
// dynamic). Many rows may share one flag.
class IFlag : public virtual IBase {
public:
    // Returns the width used, 0 when the flag doesn't fit. A letter is drawn in the context's font and
    // colours.
    virtual int draw(IDC* dc, const Rect& cell) = 0;
    virtual string getText() = 0;
    virtual Color getColor() = 0; // for its letter
    virtual string getTooltipText() = 0;
    virtual int getNumber() = 0; // the flag's group, of which an object shows one flag at a time; 0: none
};

IFlag* createFlag(char letter, const string& text, const Color& color, int number); // letter 0: shows nothing
IFlag* createFlag(IIcon* icon, unsigned width, const string& text);
