#pragma once

class IObject;
class IObjectPane;
class IView;

// The view of the form's field of that name, for a value list of `object` that depends on it. Where the form
// has no such view, because a condition or the user's rights leave it out, this makes one that shows the
// value in the record. Null: neither `object` nor an object around it has that field. The slots bring the
// code (slots/kit/fieldview.cpp).
IView* findFieldView(IObjectPane* pane, IObject* object, const char* name);
