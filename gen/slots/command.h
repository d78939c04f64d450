#pragma once

#include "api/message/protocol.h"
#include "gen/holders/iconlist.h"
#include "gen/holders/path.h"
#include "gen/type/slot.h"

class CDoit;
class IObject;
namespace nv {
class message;
}

// A button in a form, and a button or a menu entry of a table, that sends one command to the router: about
// the form's object, about each selected row, or about nothing. One with arguments opens a window for them,
// and names no object. One without a name and a command is a gap between a table's buttons.
class SDoit : public Slot {
public:
    static constexpr unsigned anyObjects = noID;

    SDoit& path(unsigned first, unsigned second = endOfPath, unsigned third = endOfPath);
    SDoit& icon(const void* module, int resourceId, unsigned key = 0);
    SDoit& icon(int resourceId, unsigned key = 0);
    SDoit& add(Slot& argument);

    void realize(SlotMaster* master) override;
    void addView(IObjectPane* pane, void* record, bool readOnly, Views& views) override;
    void addColumn(ITablePane* pane) override;

    const unsigned* cmdPath = nullptr; // null: its type's
    unsigned cmd = noID;
    void (*fillMessage)(nv::message&, IObject*) = nullptr; // for a table's button, in place of the row's id
    unsigned maxObjects = anyObjects; // 0, 1 or any; a form offers arguments only with 0 or 1
    CIconList icons;
    const char* title = nullptr; // of the question and of the arguments' window; null: its name
    const char* question = nullptr;
    const char* failText = nullptr; // without one, only a table's button waits for a refusal
    const char* typeName = nullptr; // of the arguments, and so their window's button; null: its name
    CDoit* params = nullptr;        // made by the first argument
    bool menuEntry = false;         // a table offers it in the menu of its rows, not as a button
    bool resetOnOpen = false;       // the arguments are forgotten from one window to the next

private:
    void realizeArguments();
    IObject* getArguments();
};

SDoit& sdoit(const char* name = nullptr);
