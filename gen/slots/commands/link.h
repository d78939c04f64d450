#pragma once

#include "gen/type/slot.h"

class IWindow;

// Carries one value from a record into another. `from` is null where the link names no source slot, and
// `source` is null where the link isn't followed from an object (calias).
using LinkConverter = void (*)(Slot* from, void* source, Slot* to, void* target);

// A way from an object to another menu: an entry in the menu of a table's rows, and a button in the object's
// form. It finds or makes an object of the target type, fills that object through its links, and then runs
// it: it starts a query or an action, sends a command, or adds a new row. A target that isn't run is opened
// in its window.
//
// Most target types have a single object, which all their users share. So before an entry fills that object
// it closes the object's window; and it resets a command afterwards, so that the entry's values don't stay
// there. The router's settings keep what they have: once the router has told them, their form opens and takes
// the entry's values as the user's edits.
class SContextMenu : public Slot {
public:
    struct Link {
        const char* from; // the source slot's name; null: the object as a whole
        const char* to;   // the target slot's name
        LinkConverter convert;
        bool useEdited; // takes the value that the form shows, even if it isn't saved yet
    };

    // Names the target: a service by its group and entry in the launcher, and one of its types by typeName.
    // Without a type, the service's own window opens.
    SContextMenu& open(const char* ofGroup, const char* ofService, const char* ofType = nullptr);
    // Fills the target's slot `to` from the source's slot `from`. Without a converter the value travels as
    // text; if `from` is null too, the source object's id travels. When the target refuses a text, its window
    // opens and nothing is run.
    SContextMenu& link(const char* from, const char* to, LinkConverter convert = nullptr,
                       bool edited = false);
    SContextMenu& linkEdited(const char* from, const char* to) { return link(from, to, nullptr, true); }

    void realize(SlotMaster* declaring) override { master = declaring; }
    void addView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;
    void addColumn(ITablePane* pane) override;

    // The record, the views of its form and the window in which the user asked may each be null.
    void activate(void* record, const Views* views, IWindow* window);

    const char* group = nullptr; // these three name the target, as given to open()
    const char* service = nullptr;
    const char* type = nullptr;
    const char* keySlot = nullptr; // the source's slot that holds the id of an existing target object
    bool runAtOnce = true;         // false: the target is only filled and opened
    bool closeSource = false;      // the window whose button was pressed closes once the link is followed
    bool tableButton = false;      // a table gets a button as well as the menu entry
    bool useEdited = false;        // at least one of the links has useEdited
    bool noButton = false;         // forms and stoolbar get no button for the entry
    vector<Link> links;
    SlotMaster* master = nullptr; // the source's type, in which the links' `from` slots are looked up
};

SContextMenu& scontextMenu(const char* name = nullptr);

// Converters for link(), named conv_<source>_<target>. conv_default is what a link without a converter uses.
void conv_default(Slot* from, void* source, Slot* to, void* target);
void conv_u32_u32(Slot* from, void* source, Slot* to, void* target);
void conv_u32_network(Slot* from, void* source, Slot* to, void* target); // a /32, or /0 for 0.0.0.0
void conv_id_str(Slot* from, void* source, Slot* to, void* target);      // the source object's name
// These take the first number of a list, or its first two; 0 stands in for a number that the list lacks.
void conv_u32vector_u32(Slot* from, void* source, Slot* to, void* target);
void conv_u32vector_u32pair(Slot* from, void* source, Slot* to, void* target);
