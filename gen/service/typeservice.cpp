/*
 * Keeps the declared menus and opens their windows. A service registers itself when constructed
 * and then collects its types. init() prepares them and makes the producers, and start() does what
 * has to wait for the login, such as testing the predicate. Windows come from createWindow(), or
 * from a producer that getProducer() finds by its key. `types` and `producers` share their indexes
 * once init() has run, so no type may be added after that.
 */
#include "gen/service/typeservice.h"

#include "api/message/protocol.h"
#include "app/launcher/launcher.h"
#include "base/predicate.h"
#include "gen/service/cservice.h"
#include "gen/type/cdoit.h"
#include "gen/type/ctype.h"
#include "ui/objwin/objectpanewindow.h"
#include "ui/tablepane/itablewindow.h"
#include "values/convertors/enums.h"

namespace {

// Opens the window of one of a service's types other than the first.
class TypeProducer : public IWindowProducer {
public:
    // A service key "a" and a type key "b" give "a/b", the name by which getProducer() finds this
    // producer.
    TypeProducer(const string& serviceKey, CType* type)
        : key(serviceKey + "/" + name2key(type->typeName)), type(type) {}

    IBase* createWindow() override { return type->open(false); }
    IBase* createWindow(void*) override { return nullptr; }
    string getType() override { return "srvc"; }
    string getSubtype() override { return key; }
    unsigned getID() override { return noID; }

private:
    const string key;
    CType* const type;
};

// In the order in which they were declared.
vector<Reference<CTypeService>>& declaredServices() {
    // Made at the first call, so that services declared during static initialization find it ready
    // in whatever order they come. It is never destroyed.
    static auto& services = *new vector<Reference<CTypeService>>;
    return services;
}

// Whether the type has no window: opening it asks the user at once whether to do something.
bool isCommandOnly(CType* type) {
    const auto* doit = dynamic_cast<CDoit*>(type);
    return doit && doit->slots.empty();
}

// Two nulls count as the same text, but a null never equals a real one; strcmp() accepts no null.
bool isSameText(const char* a, const char* b) { return a && b ? std::strcmp(a, b) == 0 : a == b; }

} // namespace

CTypeService* getService(const char* group, const char* entry) {
    for (CTypeService* service : declaredServices())
        if (service->isEntry(group, entry)) return service;
    return nullptr;
}

void disableService(const char* group, const char* entry) {
    if (CTypeService* service = getService(group, entry)) service->disable();
}

CTypeService::CTypeService(const char* group, const char* entry, const char* title, unsigned order)
    : group(group), entry(entry), title(title), order(order), key(freeKey(title)) {
    // freeKey() has already run in the initializers, so the service didn't meet itself in the
    // list.
    declaredServices().push_back(this);
}

// The key is made from the beginning of the title, or from the whole title if another service has that key.
string CTypeService::freeKey(const char* title) {
    const string usual = name2key(title);
    // A disabled service doesn't block its key, so the one that replaces it can get the same key.
    for (CTypeService* other : declaredServices())
        if (!other->disabled && other->key == usual) return name2key(title, string::npos);
    return usual;
}

bool CTypeService::isEntry(const char* ofGroup, const char* named) const {
    // A service without an entry can't be found this way, even when asked for a null entry.
    return entry && isSameText(entry, named) && isSameText(group, ofGroup);
}

void CTypeService::addType(CType* type) {
    types.push_back(type);
    type->realize();
}

CType* CTypeService::findType(const char* name) {
    // The check for a name keeps a null `name` from matching a type that has none.
    for (CType* type : types)
        if (type->typeName && isSameText(type->typeName, name)) return type;
    return nullptr;
}

// Needs at least one type. The service itself opens the first type, unless that is a table. An
// unknown type gets a place past the end: with three types it is 3, which isn't below 3, so the
// result is null.
IWindowProducer* CTypeService::findProducer(CType* type) {
    if (type == types[0]) return type->isTable() ? nullptr : this;
    const unsigned place = std::find(types.begin(), types.end(), type) - types.begin();
    return place < producers.size() && !type->unlisted ? producers[place].get() : nullptr;
}

// The predicate gets no value, so it must be one that ignores it, such as a test of the router.
bool CTypeService::exists() const { return !disabled && (!predicate || predicate->test(nullptr)); }

void CTypeService::addEntry() {
    if (nonpublic || !entry) return;
    if (group)
        addToLauncherGroup(this, group, entry, order);
    else
        addToLauncher(this, entry, order);
}

void CTypeService::init() {
    if (disabled) return;
    for (CType* type : types) type->init();
    // A predicate may depend on what the login tells, so an entry with one waits for start().
    if (!predicate) addEntry();
    producers.resize(types.size());
    // Place 0 stays empty, as the service is the producer for its first type. If that is a table,
    // the other types get no producers at all.
    for (unsigned i = 1; i < types.size(); ++i)
        if (types[i]->typeName && !types[0]->isTable()) producers[i] = new TypeProducer(key, types[i]);
    if (initHook) initHook();
}

void CTypeService::start() {
    if (!exists()) return;
    if (predicate) addEntry();
    for (CType* type : types) type->start();
    if (startHook) startHook();
}

// A saved layout, which others may have written, can ask for any name. It must get windows only.
IWindowProducer* CTypeService::getProducer(const string& name) {
    if (disabled) return nullptr; // its saved windows go to the service that replaces it
    if (name == key) {
        // createWindow() begins with the first type that has a name, so that type decides whether
        // the service's own key may be used.
        const auto first = std::ranges::find_if(types, [](CType* type) { return type->typeName; });
        return first != types.end() && isCommandOnly(*first) ? nullptr : this;
    }
    for (unsigned i = 0; i < producers.size(); ++i)
        if (producers[i] && producers[i]->getSubtype() == name && !isCommandOnly(types[i]))
            return producers[i];
    return nullptr;
}

// Tries the named types in order. A table leads to the window for all tables; otherwise the first
// type that gives a window wins, and the types after it become its buttons.
IBase* CTypeService::createWindow() {
    if (!exists()) return nullptr;
    for (unsigned i = 0; i < types.size(); ++i) {
        if (!types[i]->typeName) continue;
        if (types[i]->isTable()) return createTables();
        IBase* window = types[i]->open(false);
        if (auto* form = castTo<ObjectPaneWindow>(window)) addButtons(form, i + 1);
        if (window) return window;
    }
    return nullptr;
}

IBase* CTypeService::createTables() {
    // Tabs are used only for two or more tables.
    const bool tabbed =
        std::count_if(types.begin(), types.end(), [](CType* type) { return type->isTable(); }) > 1;
    ITableWindow* window = createTableWindow(title, tabbed);
    for (CType* type : types) {
        if (type->unlisted) continue;
        // The new tab must exist before fillTable(), which fills it with this table; the types up
        // to the next table then go to the same tab.
        if (tabbed && type->isTable()) window->addPane(type->typeName);
        if (window->getPane()) type->fillTable(window);
    }
    return window;
}

void CTypeService::addButtons(ObjectPaneWindow* window, unsigned firstType) {
    for (unsigned i = firstType; i < producers.size(); ++i) {
        // Types without a name have no producer, and so no button. Availability is asked each time
        // a window opens.
        if (!producers[i] || types[i]->unlisted || !types[i]->isAvailable()) continue;
        // The handler keeps its own copy of the producer for clicks that come long after this
        // loop.
        auto open = [producer = producers[i]](IEvent*) { openWindow(producer, nullptr); };
        window->addButton(bindFunction(open), types[i]->typeName, 0);
    }
}
