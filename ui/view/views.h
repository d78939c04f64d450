#pragma once

#include "ui/view/iview.h"

class IAccessor;
class IConvertor;
class IEnum;
class IObject;
struct NumberPair;
struct member_type;

// Every kind of field editor. `value` points to the field in its record, which outlives the view. A width is
// in characters, and 0 keeps the widget's default; a height above 1 gives that many lines. A null list of
// names counts as empty. "The value" of a view, below, is what its getValue points to.

// Texts. The value of a notifying view is a string.
IView* textView(const string& name, void* value, IConvertor* convertor, unsigned width, unsigned height);
IView* notifyingTextView(const string& name, void* value, IConvertor* convertor, unsigned width);
IView* passwordView(const string& name, void* value);
IView* scriptView(const string& name, void* value);
// Masked while passwords are hidden.
IView* secretView(const string& name, void* value, IConvertor* convertor, bool readOnly = false);
// These two set `edited`, unless it is null, whenever they store a text.
IView* passwordView(const string& name, void* value, bool* edited);
IView* secretView(const string& name, void* value, IConvertor* convertor, bool readOnly, bool* edited);
// For a password that only the object's add carries. While that add is on its way, another text is refused.
IView* firstPasswordView(const string& name, void* value, bool* edited, IObject* object);
// Also accepts a host name: it looks the name up and gives the convertor the IPv4 address.
IView* ipAddressView(const string& name, void* value, IConvertor* convertor, unsigned width = 0);

// Read-only texts. Their value is the field itself. A view with several lines casts to its ITextEdit.
// slotTextAreaView and optTextAreaView show nothing for an unset value, and answer IView::providedCastId with
// a copy of the flag. The value of optTextAreaView is `present`.
IView* textAreaView(const string& name, void* value, IConvertor* convertor, unsigned width, unsigned height);
IView* textAreaViewOf(void* value, IBase* convertorSource);
IView* slotTextAreaView(const string& name, void* value, IConvertor* convertor, unsigned width);
IView* optTextAreaView(const string& name, bool* present, void* value, IConvertor* convertor);

// Check boxes. The value of the notifying and the "Not" views is a bool.
IView* checkBoxView(const string& name, bool* value); // read-only
IView* notifyingCheckBoxView(const string& name, bool* value);
IView* notView(const string& text, bool* value);
IView* notView(bool* value, IView* inner);
IView* offView(const string& name, NumberPair* onAndOffMasks, unsigned bit);

// Choices. The value is an unsigned, but comboView has none. Combo views also take any text that their
// convertor reads. `nameReader` reads what is picked from the list, where the convertor could take a name for
// something else; null: the convertor does.
IView* enumView(const string& name, unsigned* value, IEnum* names, bool sorted);
IView* radioView(const string& name, unsigned* value, IEnum* names, bool framed);
IView* comboView(const string& name, void* value, IConvertor* convertor, IEnum* names, bool sorted,
                 unsigned width, IConvertor* nameReader = nullptr);
IView* numberComboView(const string& name, void* value, IConvertor* convertor, IEnum* names, bool sorted,
                       unsigned width);

// Sets, with a check box for each name. The value is an unsigned: the bits of the ticked boxes.
IView* setView(const string& name, NumberPair* value, IEnum* names, unsigned columns);
IView* smallSetView(const string& name, NumberPair* value, IEnum* names, bool labelled);

// Fields that may be left unset, for the router to decide. With an empty name these views use the inner
// view's label. A default view asks the convertor whether the field is set, and its value is the inner
// view's; `type` is the type of the whole field (mbr_type<T>()), with which the view saves and restores the
// field. An optional view keeps in `flag` whether the field is set, and its value is a bool.
IView* defaultView(const string& name, void* value, IConvertor* convertor, IView* inner, member_type* type);
IView* ipAddressDefaultView(const string& name, void* value, IConvertor* convertor, member_type* type);
IView* optionalView(bool* flag, const string& name, IView* inner, const string& suffix);

// Makes the editor of one element of a list.
class IViewFactory : public virtual IBase {
public:
    virtual IView* createView(void* element) = 0;
};

// A list, with one line of the field pane for each element. With a maxCount of 0 no element can be added or
// removed; if minCount is also noMinCount, the list is read-only. `shared`: another list view edits the same
// field, so this view leaves the field alone while it is hidden or disabled.
constexpr unsigned noMinCount = 0xFFFFFFFF;
IView* multiView(const string& name, void* value, IAccessor* accessor, IViewFactory* factory,
                 unsigned minCount, unsigned maxCount, bool shared = false);

// Two editors on one line. They share the line's width; in the second form the spare width goes to the first
// editor if `firstGrows`, else to the second.
IView* tupleView(const string& name, IView* first, IView* second, const string& separator);
IView* tupleView(const string& name, IView* first, IView* second, const string& separator, bool firstGrows);
