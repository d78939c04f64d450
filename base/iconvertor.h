#pragma once

#include "base/ieventsource.h"
#include "base/sortprefix.h"
#include "base/string.h"

// Who may read a value's text.
enum class Secrecy {
    None,     // everybody
    Hideable, // nobody while passwords are hidden
    Full,     // nobody at any time
};

// Knows one kind of field value: its text, which texts it takes, and how values order and group. The value
// belongs to the caller, who passes its address; only the convertor knows the type behind that address. A
// text goes through isValid before it goes to parse, and a refused text is explained with describe.
class IConvertor : public virtual IBase {
public:
    static constexpr unsigned castId = 210;

    void* cast(unsigned id) override { return id == castId ? this : nullptr; }

    virtual string toString(const void* value) = 0;
    virtual bool parse(void* value, const string& text) = 0;
    virtual bool isValid(const string& text) = 0;

    virtual bool isSet(const void* value) = 0;
    virtual bool hasOptValue(const void*) { return false; } // true: the value is optional, and absent
    virtual string getTooltip(const string&) { return {}; } // for a text that is being edited
    virtual void clear(void* value) = 0;
    virtual void setNoValue(void* value) { clear(value); } // marks the value as not set
    virtual string describe() = 0; // what a text must be: "Error in Name - " + describe() + " expected!"

    // The source that announces when a value's text has changed although the value has not; null when that
    // never happens.
    virtual IEventSource* getEventSource() = 0;

    virtual bool less(const void* a, const void* b) = 0;
    virtual int getCategory(const void*) { return -1; } // the value's group in a table; -1: no groups
    virtual string getCategoryName(const void* value) { return toString(value); }
    virtual unsigned getAttrs(const void*) { return 0; } // a TextAttrs: 1 bold, 2 italic

    virtual bool takesText() { return true; } // false: values are only shown, and no typed text is valid
    virtual SortPrefix getSortPrefix(const void*) { return {}; } // lets sorting skip most calls of `less`

    // False: the value is of a form that nobody can type, although other values can be typed. A field that
    // holds such a value isn't wrong as long as the user leaves it alone.
    virtual bool hasTypedForm(const void*) { return true; }
    virtual Secrecy getSecrecy() { return Secrecy::None; } // the strictest that any part of the text needs
};
