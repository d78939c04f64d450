#pragma once

#include "wtk/window/idc.h"
#include "wtk/window/iwindow.h"

// Helpers that the widgets share. Widgets fill their area with the face colour and write in the default font.
namespace widgets {

Point measureText(IWindow* window, const string& text);
string fitText(IWindow* window, const string& text, int width); // cut with "..." when it is wider
int getIndent(const string& text); // the extra left indent: 1 pixel if the text starts with "W"

void fillFace(IDC* dc, const Rect& area);
// The outline of a raised or sunken thing, one pixel wide.
void drawBevel(IDC* dc, const Rect& rect, const Color& topLeft, const Color& bottomRight);
void drawSunkenFrame(IDC* dc, const Rect& rect); // around a field
void startText(IDC* dc, const Color& color);     // selects the default font and a transparent background

// Whether anybody holds the widget, so that it may send events. An event holds its source, so releasing the
// event would delete a new widget that nobody holds yet.
inline bool isHeld(const IWindow* widget) { return widget->getCount() > 0; }
IWindow* createTooltipFor(const string& text); // null for an empty text

} // namespace widgets
