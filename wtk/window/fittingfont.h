#pragma once

#include <string_view>

class IDC;
class IFont;

// Selects `font`, which must be a shared font, or its narrow form when the text is wider than `room`: a
// cramped number tells the reader more than its first digits and an ellipsis.
void selectFontToFit(IDC& dc, IFont* font, std::string_view text, int room);
