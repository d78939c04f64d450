#pragma once

#include "ui/objwin/fieldviews.h"

class Conditions;
class FieldPane;
class IViewGroup;

// Appends itself to the page and to the group, so that it is loaded and stored before its views, which join
// the same group. The group keeps it.
CollapsibleSection* addCollapsibleSection(FieldPane* page, IViewGroup* group, Conditions* conditions,
                                          const string& title, bool* expandedOrNull);
