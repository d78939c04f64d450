#include "gen/slots/commands/linktarget.h"

#include "api/message/protocol.h"
#include "api/object/iobject.h"
#include "api/object/savechange.h"
#include "api/owners/iobjectaction.h"
#include "api/owners/iobjectholder.h"
#include "api/owners/iobjectquery.h"
#include "api/owners/isingleowner.h"
#include "api/routing/showerror.h"
#include "base/log.h"
#include "base/map.h"
#include "gen/service/cservice.h"
#include "gen/service/typeservice.h"
#include "gen/slots/commands/linkconverters.h"
#include "gen/slots/commands/whentold.h"
#include "gen/slots/kit/neighbours.h"
#include "gen/type/cdoit.h"
#include "gen/type/citem.h"
#include "gen/type/formentry.h"
#include "gen/type/question.h"
#include "gen/type/views.h"
#include "values/convertors/enums.h"
#include "wtk/window/iwindow.h"

namespace {

constexpr const char* asker = "scontextMenu";

class TypeWindowProducer : public IWindowProducer {
public:
    explicit TypeWindowProducer(CType* type) : type(type) {}

    IBase* createWindow() override { return type->open(false); }
    IBase* createWindow(void*) override { return nullptr; }
    string getType() override { return name2key(type->typeName); }
    string getSubtype() override { return {}; }
    unsigned getID() override { return noID; }

private:
    CType* const type;
};

// The same producer for a type each time: by the producer, the window manager knows that the window is open.
IWindowProducer* producerOf(CType* type) {
    static auto& producers = *new map<CType*, Reference<IWindowProducer>>;
    Reference<IWindowProducer>& producer = producers[type];
    if (!producer) producer = new TypeWindowProducer(type);
    return producer;
}

// Collects the views whose edits the links take. False when an edit is invalid, which the user is told. A
// table passes no views, and a form may lack some: there the stored values count.
bool findEdits(const SContextMenu& entry, const Views* views, vector<IView*>& edits) {
    for (const SContextMenu::Link& link : entry.links) {
        if (!link.useEdited || !views) continue;
        IView* view = views->find(&slotNamed(entry.master, link.from, asker));
        if (!view || !view->isActive()) continue;
        if (!view->isValid()) {
            string title, text;
            view->reportError(title, text);
            if (!text.empty()) showError(title, text);
            return false;
        }
        edits.push_back(view);
    }
    return true;
}

// The object at which an entry aims.
class Target {
public:
    // `usual`: the producer through which the launcher or a button opens the same object's window; may be
    // null.
    Target(const SContextMenu& entry, IObject* object, IWindowProducer* usual)
        : entry(entry), object(object), usual(usual) {}

    void startOver();
    bool fillFrom(IObject* stored, IObject* edited); // false when the target has refused a value
    void run();
    void show();
    void enterInForm(IObject* stored, IObject* edited); // shows settings, and leaves the object alone

private:
    bool carry(const SContextMenu::Link& link, IObject* stored, IObject* edited, IObject* into) const;
    IWindow* findWindow();
    void runCommand(ISingleOwner* command);
    void save(IGenericMap* map);

    const SContextMenu& entry;
    const Reference<IObject> object;
    const Reference<IWindowProducer> usual;
    bool isBorrowed = false; // the object holds the entry's values for now, and must be reset afterwards
    Reference<IRecordCopy> unfilled; // the object without these
};

IWindow* Target::findWindow() {
    IWindow* window = getOpenedWindow(object, nullptr);
    return window || !usual ? window : getOpenedWindow(usual, nullptr);
}

// Resets the object and what a query has found for it, and first closes its window: left open, that would
// show one thing and send another. Settings of the router are no leftovers of an earlier entry: they stay,
// and so do the edits in their form.
void Target::startOver() {
    auto* const item = castTo<IObjectHolder>(object->getOwner());
    isBorrowed = item || castTo<ISingleOwner>(object->getOwner());
    if (item && !item->isCommand()) return;
    for (IWindowProducer* producer : {usual.get(), static_cast<IWindowProducer*>(object)})
        if (IWindow* window = producer ? getOpenedWindow(producer, nullptr) : nullptr) window->destroy();
    object->setToDefaults();
    if (auto* query = castTo<IObjectQuery>(object->getOwner())) query->forgetResults();
}

bool Target::carry(const SContextMenu::Link& link, IObject* stored, IObject* edited, IObject* into) const {
    Slot* from = link.from ? &slotNamed(entry.master, link.from, asker) : nullptr;
    Slot* to = &slotNamed(object->getCType(), link.to, asker);
    IObject* source = link.useEdited ? edited : stored;
    if (link.convert == conv_default) return carryPlainly(from, source, to, into);
    link.convert(from, source, to, into);
    return true;
}

bool Target::fillFrom(IObject* stored, IObject* edited) {
    unfilled = copyFields(object);
    bool isComplete = true;
    for (const SContextMenu::Link& link : entry.links) isComplete &= carry(link, stored, edited, object);
    if (!entry.links.empty() || entry.keySlot) object->getOwner()->changed(object);
    return isComplete;
}

// An action or a query is shown before it is started: a window that opened later would miss the start.
void Target::run() {
    const Reference<IObjectOwner> owner = object->getOwner();
    if (auto* command = castTo<ISingleOwner>(owner)) return runCommand(command);
    if (auto* map = castTo<IGenericMap>(owner)) return save(map);
    show();
    if (auto* action = castTo<IObjectAction>(owner)) action->start(nullptr);
    if (auto* query = castTo<IObjectQuery>(owner); query && !query->isRunning()) query->start(nullptr);
}

void Target::save(IGenericMap* map) {
    if (object->hasID() || !map->hasPolicies() || map->isAddPermitted())
        return saveChange(object, unfilled, nullptr);
    showError(entry.name, getErrorDescription(ERROR_NOTALLOWED, {}));
}

void Target::runCommand(ISingleOwner* command) {
    askFirst(object->getName(), command->getLabel(), [kept = Reference<ISingleOwner>(command)](bool yes) {
        if (yes) kept->run(nullptr);
        kept->getObject()->setToDefaults();
    });
}

// Opens the window through `usual` where there is one. Otherwise the launcher wouldn't know that the window
// is open, and would open a second.
void Target::show() {
    const bool isUsual = usual && !getOpenedWindow(object, nullptr);
    openWindow(isUsual ? usual.get() : static_cast<IWindowProducer*>(object), nullptr);
    IWindow* window = findWindow();
    if (!window || !isBorrowed) return;
    window->addDestroyListener(bindFunction([kept = object](IEvent*) {
        auto* const item = castTo<IObjectHolder>(kept->getOwner());
        if (item && !item->isCommand()) return;
        kept->setToDefaults();
        if (IObjectOwner* owner = kept->getOwner()) owner->refresh(kept, 0);
    }));
}

void Target::enterInForm(IObject* stored, IObject* edited) {
    show();
    FormEntry* const form = FormEntry::findFor(object);
    if (!form || entry.links.empty()) return; // a user who may only read has no such form
    std::vector<FormEntry::Value> values;
    for (const SContextMenu::Link& link : entry.links)
        values.push_back({&slotNamed(object->getCType(), link.to, asker),
                          [=, this, &link](IObject* into) { return carry(link, stored, edited, into); }});
    form->enter(values);
}

IObject* findByKey(const SContextMenu& entry, CType* type, IObject* source) {
    Slot* key = &slotNamed(entry.master, entry.keySlot, asker);
    const unsigned* id = memberPtr<unsigned>(source, key->getMbr());
    check(source && id);
    return type->findObject(*id);
}

bool followToType(const SContextMenu& entry, CTypeService* service, CType* type, IObject* source,
                  const Views* views) {
    IObject* const only = entry.keySlot ? nullptr : type->getObject(false);
    Reference<IObject> object = entry.keySlot ? findByKey(entry, type, source) : only;
    if (!object && entry.keySlot) return false;
    if (!object && !entry.links.empty()) object = type->newObject();
    if (!object) {
        openWindow(producerOf(type), nullptr);
        return true;
    }
    vector<IView*> edits;
    if (!findEdits(entry, views, edits)) return false;
    const Reference<IObject> edited = edits.empty() ? Reference(source) : copyOf(source, edits);

    auto* const item = castTo<IObjectHolder>(object->getOwner());
    const bool isInForm = item && !item->isOrder();
    // A command without arguments gets no `usual` producer: opening it as the launcher does would run it.
    const Target aimedAt(entry, object, only && !type->slots.empty() ? service->findProducer(type) : nullptr);
    const auto reach = [=, &entry, isOnly = only != nullptr, source = Reference(source)] {
        Target target = aimedAt;
        const bool runsUnseen = entry.runAtOnce && castTo<ISingleOwner>(object->getOwner());
        if (isOnly && (!entry.links.empty() || runsUnseen)) target.startOver();
        if (isInForm)
            target.enterInForm(source, edited);
        else if (target.fillFrom(source, edited) && entry.runAtOnce)
            target.run();
        else
            target.show();
    };
    isInForm && !entry.links.empty() ? whenTold(object, reach) : reach();
    return true;
}

} // namespace

bool followLink(const SContextMenu& entry, IObject* source, const Views* views) {
    CTypeService* service = getService(entry.group, entry.service);
    if (!service) {
        cout << "ERROR: no service " << (entry.service ? entry.service : "") << "!" << endl;
        return false;
    }
    if (!entry.type) {
        openWindow(service, nullptr);
        return true;
    }
    CType* type = service->findType(entry.type);
    if (!type) cout << "ERROR: no ctype " << entry.type << "!" << endl;
    return type && followToType(entry, service, type, source, views);
}

// A cterminal is a CDoit without a command number. It opens its session at once, so each row can have its
// own.
bool fillsOneForAll(const SContextMenu& entry) {
    CTypeService* service = getService(entry.group, entry.service);
    CType* type = service && entry.type && !entry.links.empty() ? service->findType(entry.type) : nullptr;
    const auto* doit = dynamic_cast<CDoit*>(type);
    return doit ? doit->command != noID : dynamic_cast<CItem*>(type) != nullptr;
}
