#pragma once

#include "ui/view/iview.h"

class IAccessor;
class IConvertor;
class IEnum;
class IObject;
struct NumberPair;
struct member_type;

// Every kind of field editor. `value` is the field in its record, which outlives the view. Widths count
// characters, and 0 leaves the widget its own; a height above 1 gives that many lines. A list of names may be
// null, which is an empty one.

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
// Also takes a host name, and gives the convertor its IPv4 address.
IView* ipAddressView(const string& name, void* value, IConvertor* convertor, unsigned width = 0);

// Texts that are only read. Their value is the field itself. One of many lines casts to its ITextEdit; the
// last two show nothing for a value that is not set, and answer IView::providedCastId with a copy.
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
// convertor reads.
IView* enumView(const string& name, unsigned* value, IEnum* names, bool sorted);
IView* radioView(const string& name, unsigned* value, IEnum* names, bool framed);
IView* comboView(const string& name, void* value, IConvertor* convertor, IEnum* names, bool sorted,
                 unsigned width);
IView* numberComboView(const string& name, void* value, IConvertor* convertor, IEnum* names, bool sorted,
                       unsigned width);

// Sets, with a check box for each name. The value is an unsigned: the bits of the ticked boxes.
IView* setView(const string& name, NumberPair* value, IEnum* names, unsigned columns);
IView* smallSetView(const string& name, NumberPair* value, IEnum* names, bool labelled);

// A value that may be left to the router; with an empty name they take the inner view's label. A default view
// asks the convertor whether there is one, and has the inner view's value; `type` is that of the whole field
// (mbr_type<T>()), of which it needs a copy. An optional view has a flag for it, and its value is a bool.
IView* defaultView(const string& name, void* value, IConvertor* convertor, IView* inner, member_type* type);
IView* ipAddressDefaultView(const string& name, void* value, IConvertor* convertor, member_type* type);
IView* optionalView(bool* flag, const string& name, IView* inner, const string& suffix);

// Makes the editor of one element of a list.
class IViewFactory : public virtual IBase {
public:
    virtual IView* createView(void* element) = 0;
};

// A list, with a line of its field pane for each element. With a maximum of 0 none can be added or removed,
// and with noMinCount besides it is only read. `shared`: another list edits the same field, so this one
// neither validates nor stores while it is hidden or disabled.
constexpr unsigned noMinCount = 0xFFFFFFFF;
IView* multiView(const string& name, void* value, IAccessor* accessor, IViewFactory* factory,
                 unsigned minCount, unsigned maxCount, bool shared = false);

// Two editors on one line. They share its width, or the one that `firstGrows` names takes what is spare.
IView* tupleView(const string& name, IView* first, IView* second, const string& separator);
IView* tupleView(const string& name, IView* first, IView* second, const string& separator, bool firstGrows);
