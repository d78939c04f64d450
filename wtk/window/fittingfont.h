#pragma once

#include <string_view>

class IDC;
class IFont;

// Selects one of the shared fonts, or its narrow form when the text is wider than the room: a number that is
// read with a little effort tells more than its first digits and an ellipsis.
void selectFontToFit(IDC& dc, IFont* font, std::string_view text, int room);
