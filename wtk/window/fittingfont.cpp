#include "wtk/window/fittingfont.h"

#include "base/map.h"
#include "wtk/window/idc.h"

// A font as high as the selected font, whose average letter is one pixel narrower.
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
    // The keys are shared fonts, which live to the end of the process, as this map does.
    static auto& narrowForms = *new map<IFont*, Reference<IFont>>;
    Reference<IFont>& narrow = narrowForms[font];
    if (!narrow) narrow = createNarrowForm(dc, font);
    dc.selectFont(narrow);
}
