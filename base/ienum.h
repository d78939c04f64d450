#pragma once

#include "base/ievent.h"
#include "base/ieventsource.h"
#include "base/string.h"
#include "base/vector.h"

// The named values behind a choice. The list may change while a window shows it: its event source then sends
// an IEnumEvent.
class IEnum : public virtual IBase {
public:
    static constexpr unsigned castId = 200;

    // Lists the values in the order in which people see them. The caller passes `out` empty.
    virtual void values(vector<unsigned>& out) = 0;
    // Whether the value has a name. `out` may be null, and is left alone when the value has no name.
    virtual bool name(unsigned value, string* out) = 0;
    virtual string tooltip(unsigned) { return {}; }
    virtual unsigned attrs(unsigned) { return 0; }             // a TextAttrs
    virtual IEventSource* getEventSource() { return nullptr; } // null: the list never changes

    // Whether `values` lists this value; a value can have a name without being listed. Sorting a table calls
    // this for every comparison, so a long list should override it to answer without listing all its values.
    virtual bool offers(unsigned value);
};

class IEnumEvent : public IEvent {
public:
    enum EventType : unsigned {
        Added,
        Changed,
        Removed,
        Moved,
        Settled, // the whole list may have changed: read it again
        Failed,
    };

    virtual EventType getType() const = 0;
    virtual unsigned getValue() const = 0; // 0xFFFFFFFF when no single value is meant
    virtual bool isMore() const = 0;       // further events of the same change follow
};

IEnumEvent* createEnumEvent(IEnumEvent::EventType type, unsigned value, bool more = false);
