#include "wtk/window/fittingfont.h"

#include "base/map.h"
#include "wtk/window/idc.h"

// As high, with an average letter one pixel narrower.
static IFont* createNarrowForm(IDC& dc, IFont* selected) {
    TEXTMETRICA metrics{};
    dc.getTextMetrics(&metrics);
    LOGFONTA description{};
    GetObjectA(selected->getHandle(), sizeof description, &description);
    description.lfWidth = metrics.tmAveCharWidth - 1;
    return createFont(CreateFontIndirectA(&description));
}

void selectFontToFit(IDC& dc, IFont* font, std::string_view text, int room) {
    dc.selectFont(font);
    if (dc.getTextExtent(text).x <= room) return;
    static auto& narrowForms = *new map<IFont*, Reference<IFont>>; // both live to the end of the process
    Reference<IFont>& narrow = narrowForms[font];
    if (!narrow) narrow = createNarrowForm(dc, font);
    dc.selectFont(narrow);
}
