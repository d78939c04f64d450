#pragma once

#include "wtk/window/idc.h"
#include "wtk/window/iwindow.h"

// What the widgets share. They fill their area with the face colour and write in the default font.
namespace widgets {

Point measureText(IWindow* window, const string& text);
string fitText(IWindow* window, const string& text, int width); // cut with "..." when it is wider
int getIndent(const string& text);                              // a "W" at the start needs a pixel more

void fillFace(IDC* dc, const Rect& area);
// The outline of a raised or sunken thing, one pixel wide.
void drawBevel(IDC* dc, const Rect& rect, const Color& topLeft, const Color& bottomRight);
void drawSunkenFrame(IDC* dc, const Rect& rect); // around a field
void startText(IDC* dc, const Color& color);     // what is written next lets the background through

// Whether a widget can send events: one that is still being put together would go with its first.
inline bool isHeld(const IWindow* widget) { return widget->getCount() > 0; }
IWindow* createTooltipFor(const string& text); // none for an empty text

} // namespace widgets
