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

// Sends one command to the router. It is a button in a form, and a button or a menu entry of a table. The
// command is about the form's object, about each selected row, or about no object. A command with arguments
// opens a window for them, and sends no object's id. An SDoit with neither name nor command is a gap between
// a table's buttons.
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

    const unsigned* cmdPath = nullptr; // where the command is sent; null: the path of the slot's type
    unsigned cmd = noID;
    // Fills the request that a table's button sends for a row, in place of the row's id.
    void (*fillMessage)(nv::message&, IObject*) = nullptr;
    // How many objects the command is about: 0, 1 or anyObjects. A command with arguments has a button in the
    // form only with 0 or 1.
    unsigned maxObjects = anyObjects;
    CIconList icons;
    const char* title = nullptr;    // of the question box and of the arguments' window; null: the slot's name
    const char* question = nullptr; // the user must answer it with yes before the command is sent
    const char* failText = nullptr; // begins the message when the router refuses; null: the title and "Error"
    const char* typeName = nullptr; // the label of the button in the arguments' window; null: the slot's name
    CDoit* params = nullptr;        // the type of the arguments; made by the first add()
    bool menuEntry = false;         // a table offers it in the menu of its rows, not as a button
    bool resetOnOpen = false;       // the arguments are forgotten from one window to the next
    // The argument that starts with the form's object, or with the selected row; null: none
    const char* proposedFor = nullptr;
    // Stops what another command of its type has started, and waits for nothing but that one.
    bool endsRun = false;

private:
    void realizeArguments();
    IObject* getArguments();
    void openArguments(IObject* proposedOrNull);
};

SDoit& sdoit(const char* name = nullptr);
