#include "gen/slots/commands/command.h"

#include "api/container/irowsource.h"
#include "api/object/iobject.h"
#include "api/object/savechange.h"
#include "api/owners/iobjectholder.h"
#include "api/routing/handler.h"
#include "api/routing/inturn.h"
#include "api/routing/refusals.h"
#include "api/routing/showerror.h"
#include "base/listeners.h"
#include "gen/slots/commands/rowcommand.h"
#include "gen/slots/kit/neighbours.h"
#include "gen/type/cdoit.h"
#include "gen/type/question.h"
#include "ui/objwin/objectpanewindow.h"
#include "ui/table/itable.h"
#include "ui/tablepane/tablepaneevent.h"

namespace {

string failureOf(const SDoit& doit) { return doit.failText ? doit.failText : textOf(doit.title) + " Error"; }

EventListener* createReplyListener(const SDoit& doit) {
    const auto onReply = [&doit](const nv::message& reply) { showError(failureOf(doit), reply); };
    return CommandOnRows::join(bindReply(onReply));
}

bool isAtRouter(IObject* objectOrNull) {
    return !objectOrNull || objectOrNull->hasID() || isBeingAdded(objectOrNull);
}

// An object that is still being added has its id when the command's turn comes, and one that has gone by then
// has none. `fills`: the declaration's own function makes the request.
void sendAbout(const SDoit& doit, IObject* objectOrNull, bool fills = false) {
    const auto sendNow = [=, &doit, object = Reference(objectOrNull)](EventListener* answered) {
        if (object && !object->hasID()) return tell(answered, createMessageEvent(makeError(ERROR_UNKNOWNID)));
        nv::message request;
        if (fills)
            doit.fillMessage(request, object);
        else if (object)
            request.setU32(STD_ID, object->getID());
        getGlobalHandler()->request(doit.cmd, doit.cmdPath, request, answered, 0);
    };
    const void* const about = objectOrNull ? static_cast<const void*>(objectOrNull) : doit.cmdPath;
    sendInTurn(doit.endsRun ? Deed::endOfRun : Deed::command, sendNow, createReplyListener(doit), ERROR_OK,
               about);
}

// An object that the user hasn't added, or that is removed before he has answered, gets no command.
EventListener* createSender(const SDoit& doit, IObject* objectOrNull) {
    return bindFunction([&doit, object = Reference<IObject>(objectOrNull)](IEvent*) {
        if (!isAtRouter(object)) return;
        askFirst(textOf(doit.title), textOf(doit.question), [&doit, object](bool yes) {
            if (yes && isAtRouter(object)) sendAbout(doit, object);
        });
    });
}

class RowsSender : public RowCommand {
public:
    RowsSender(const SDoit& doit, ITablePane* pane) : RowCommand(pane, doit.cond), doit(doit) {}

private:
    unsigned getMostRows() override { return doit.maxObjects ? doit.maxObjects : SDoit::anyObjects; }

    void run(const Rows& rows) override {
        askFirst(textOf(doit.title), textOf(doit.question), [&doit = doit, rows](bool yes) {
            const CommandOnRows command(failureOf(doit));
            for (IObject* row : rows)
                if (yes && row->hasID()) sendAbout(doit, row, doit.fillMessage && !doit.menuEntry);
        });
    }

    const SDoit& doit;
};

} // namespace

// Declaring

SDoit& sdoit(const char* name) { return declareSlot<SDoit>(name); }

SDoit& SDoit::path(unsigned first, unsigned second, unsigned third) {
    cmdPath = ::path(first, second, third);
    return *this;
}

SDoit& SDoit::icon(const void* module, int resourceId, unsigned key) {
    icons.add(module, resourceId, key);
    return *this;
}

SDoit& SDoit::icon(int resourceId, unsigned key) {
    icons.add(resourceId, key);
    return *this;
}

SDoit& SDoit::add(Slot& argument) {
    if (!params) params = &cdoit();
    params->add(argument);
    return *this;
}

void SDoit::realize(SlotMaster* master) {
    if (!cmdPath) cmdPath = master->getType()->routerPath;
    if (!cmdPath && cmd != noID) refuseDeclaration({"sdoit <", name, "> has no path"});
    if (!title) title = name;
    if (params) realizeArguments();
}

void SDoit::realizeArguments() {
    params->command = cmd;
    params->title = title;
    params->path(cmdPath);
    params->typeName = typeName ? typeName : name;
    if (question) params->question = question;
    if (failText) params->errorTitle = failText;
    params->resetOnOpen |= resetOnOpen;
    params->realize();
}

IObject* SDoit::getArguments() {
    if (!params->getObject(false)) params->init();
    return params->getObject(false);
}

// An open window would keep what was proposed to it before.
void SDoit::openArguments(IObject* proposedOrNull) {
    const Reference<IObject> arguments = getArguments();
    if (proposedFor && proposedOrNull && proposedOrNull->hasID()) {
        if (IWindow* window = getOpenedWindow(arguments, nullptr)) window->destroy();
        slotNamed(params, proposedFor, "sdoit").valueIn<unsigned>(arguments.get()) = proposedOrNull->getID();
    }
    openWindow(arguments, nullptr);
}

static IObject* findSelected(ITablePane* pane) {
    vector<unsigned> keys;
    pane->getTable()->getSelectionInRowOrder(keys);
    IRowSource* const rows = pane->getTable()->getSource();
    return rows && !keys.empty() ? rows->find(keys[0]) : nullptr;
}

// Buttons and menu entries

void SDoit::addView(IObjectPane* pane, void* record, bool, Views&) {
    auto* window = castTo<ObjectPaneWindow>(pane);
    if (!window) return;
    if (params) {
        if (maxObjects > 1) return;
        const auto open = [this, object = Reference(static_cast<IObject*>(record))](IEvent*) {
            openArguments(object);
        };
        window->addButton(bindFunction(open), label(), 0);
    } else if (cmd != noID) {
        auto* object = static_cast<IObject*>(record);
        const bool namesObject = maxObjects && !castTo<IObjectHolder>(object->getOwner());
        window->addButton(createSender(*this, namesObject ? object : nullptr), label(), 0);
    }
}

void SDoit::addColumn(ITablePane* pane) {
    if (isOmitted(nullptr)) return;
    if (menuEntry) {
        if (!params && cmd != noID) (new RowsSender(*this, pane))->addMenuItem(label());
    } else if (params) {
        const auto open = [this](IEvent* event) {
            openArguments(findSelected(binding::expect<TablePaneEvent>(event)->getTablePane()));
        };
        pane->addButton(bindFunction(open), label(), icons.lookup(0));
    } else if (cmd == noID && !*label()) {
        pane->addSeparator();
    } else if (cmd == noID) {
        pane->addButton(static_cast<EventListener*>(nullptr), label(), nullptr);
    } else if (maxObjects == 0) {
        pane->addButton(createSender(*this, nullptr), label(), icons.lookup(0));
    } else {
        (new RowsSender(*this, pane))->addButton(label(), icons.lookup(0));
    }
}
