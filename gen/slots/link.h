#pragma once

#include "gen/type/slot.h"

class IWindow;

// Carries one value from a record into another. The source slot is null where the link names none, and so is
// the source where nothing was clicked on.
using LinkConverter = void (*)(Slot* from, void* source, Slot* to, void* target);

// A way from an object to another menu: an entry in the menu of a table's rows, and a button in the object's
// form. It finds or makes an object of the target type, fills that through its links, and then runs it: it
// starts a query or an action, sends a command, adds a new row. Whatever isn't run, opens.
//
// Most target types have one object for all who use them. So an entry first closes the window that shows it,
// and leaves no values behind in a command or an item.
class SContextMenu : public Slot {
public:
    struct Link {
        const char* from; // null: the object as a whole
        const char* to;
        LinkConverter convert;
        bool useEdited; // takes what the form shows, although it isn't saved
    };

    // Without a type, the service's own window opens.
    SContextMenu& open(const char* ofGroup, const char* ofService, const char* ofType = nullptr);
    // Without a converter the value travels as text, or without `from` the object's id does. When the target
    // refuses a text, its window opens and nothing is run.
    SContextMenu& link(const char* from, const char* to, LinkConverter convert = nullptr,
                       bool edited = false);
    SContextMenu& linkEdited(const char* from, const char* to) { return link(from, to, nullptr, true); }

    void realize(SlotMaster* declaring) override { master = declaring; }
    void addView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;
    void addColumn(ITablePane* pane) override;

    // The record, the views of its form and the window in which the user asked may each be null.
    void activate(void* record, const Views* views, IWindow* window);

    const char* group = nullptr;
    const char* service = nullptr;
    const char* type = nullptr;
    const char* keySlot = nullptr; // its value is the id of the target, which exists already
    bool runAtOnce = true;
    bool closeSource = false;
    bool tableButton = false;
    bool useEdited = false; // one of its links does
    bool noButton = false;  // in forms and toolbars
    vector<Link> links;
    SlotMaster* master = nullptr;
};

SContextMenu& scontextMenu(const char* name = nullptr);

void conv_default(Slot* from, void* source, Slot* to, void* target);
void conv_u32_u32(Slot* from, void* source, Slot* to, void* target);
void conv_u32_network(Slot* from, void* source, Slot* to, void* target); // one host, or all for 0.0.0.0
void conv_id_str(Slot* from, void* source, Slot* to, void* target);      // the object's name
// The beginning of a list; 0 for what it lacks.
void conv_u32vector_u32(Slot* from, void* source, Slot* to, void* target);
void conv_u32vector_u32pair(Slot* from, void* source, Slot* to, void* target);
