#pragma once

#include "ui/objwin/fieldviews.h"

class Conditions;
class FieldPane;
class IViewGroup;

// Makes a section and appends it to the page and to the group, which keeps it alive. The section's views join
// the same group later, so the section is loaded and stored before them.
CollapsibleSection* addCollapsibleSection(FieldPane* page, IViewGroup* group, Conditions* conditions,
                                          const string& title, bool* expandedOrNull);
