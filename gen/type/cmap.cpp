#include "gen/type/cmap.h"

#include "api/container/derivedmaps.h"
#include "api/container/iobjectmap.h"
#include "api/message/message.h"
#include "api/object/iobject.h"
#include "base/ienum.h"
#include "base/log.h"
#include "base/map.h"
#include "base/predicate.h"
#include "gen/type/formcheck.h"
#include "gen/type/genericpacker.h"
#include "ui/tablepane/itablewindow.h"
#include "wtk/winmgr/provider.h"

static map<string, CMap*>& families() {
    static auto& generics = *new map<string, CMap*>;
    return generics;
}

// Makes the records of a map. `kind` here is an index into CMap::family(), where 0 is the map itself; it is
// not the discriminator's number.
class CMapFactory : public IObjectFactory {
public:
    explicit CMapFactory(CMap* type) : type(type) {}

    void addKind(unsigned, const string&, ObjectMaker, bool) override {}
    void setDefaultMaker(ObjectMaker) override {}
    IPacker* getPacker() override { return type->getPacker(); }

    IObject* create(const nv::message& message) override {
        IObject* record = type->createFor(message);
        if (!record) record = type->create();
        record->unpack(message);
        return record;
    }

    IObject* createKind(unsigned kind) override {
        const vector<CMap*> family = type->family();
        return (kind < family.size() ? family[kind] : type)->create();
    }

    void listKinds(vector<KindName>& kinds) override {
        const vector<CMap*> family = type->family();
        const unsigned before = kinds.size();
        for (unsigned i = 0; i < family.size(); ++i)
            if (family[i]->isOffered() && family[i]->typeName) kinds.push_back({family[i]->typeName, i});
        if (kinds.size() == before + 1) kinds.back().name.clear(); // one choice needs no menu
    }

private:
    CMap* const type;
};

namespace {

class KindPredicate : public Predicate {
public:
    explicit KindPredicate(const CMap* type) : type(type) {}
    bool test(const void* record) override { return type->isOfKind(record); }

private:
    const CMap* const type;
};

// Several maps may be declared at one path, each for other routers. Which of them applies is known only after
// the login, so this provider stands in for them all, and picks the map when a saved window asks for its
// object.
class Variants : public IObjectProvider {
public:
    static void add(CMap* type, IObjectMap* live) {
        static auto& byName = *new map<string, Reference<Variants>>;
        const string name = live->getObjectType();
        Reference<Variants>& ofPath = byName[name];
        if (!ofPath) ofPath = new Variants;
        auto* provider = dynamic_cast<IObjectProvider*>(live);
        ofPath->all.push_back({type, provider});
        unregisterProvider(name, provider);
        registerProvider(name, ofPath);
    }

    void provide(const string& subtype, unsigned id, IObjectConsumer* consumer) override {
        for (const Variant& each : all)
            if (each.type->typeName && each.type->isAvailable())
                return each.provider->provide(subtype, id, consumer);
        consumer->lookupFailed();
    }

private:
    struct Variant {
        CMap* type; // never freed; its live map keeps the provider alive
        IObjectProvider* provider;
    };
    vector<Variant> all;
};

} // namespace

CMap& cmap(const char* name) { return declareType<CMap>(name); }

CMap::CMap() = default;
CMap::~CMap() = default;

// Families

CMap& CMap::generic(const char* familyName, const char* discriminatorSlot) {
    CMap*& first = families()[familyName];
    if (!first) first = this;
    discriminatorName = discriminatorSlot;
    return *this;
}

CMap& CMap::inherit(const char* familyName, unsigned kindNumber) {
    CMap* found = families()[familyName];
    if (!found) cout << "no generic map <" << familyName << ">" << endl;
    check(found);
    CType::inherit(found);
    number = kindNumber;
    return *this;
}

vector<CMap*> CMap::family() {
    vector<CMap*> members = {this};
    for (CMap* kind : subMaps)
        for (CMap* member : kind->family()) members.push_back(member);
    return members;
}

bool CMap::canAddAnyKind() {
    const vector<CMap*> members = family();
    return isAddable() ||
           std::any_of(members.begin(), members.end(), [](CMap* kind) { return kind->isOffered(); });
}

IObject* CMap::create() {
    IObject* record = CType::create();
    for (const CMap* kind = this; kind->base; kind = kind->genericMap())
        if (Slot* telling = kind->genericMap()->discriminator; telling && kind->number != anyKind)
            telling->valueIn<unsigned>(record) = kind->number;
    return record;
}

IObject* CMap::createFor(const nv::message& message) {
    if (!discriminator) return create();
    unsigned told = anyKind;
    if (discriminator->binder) discriminator->binder->unpack(message, &told);
    for (CMap* kind : subMaps) {
        if (kind->number == told) return kind->createFor(message);
        if (IObject* record = kind->number == anyKind ? kind->createFor(message) : nullptr) return record;
    }
    return nullptr;
}

bool CMap::isOfKind(const void* record) const {
    // The router may have changed the object's kind since the record was made. Such a record lacks the
    // members of this kind, whatever its discriminator says.
    const CType* made = static_cast<IObject*>(const_cast<void*>(record))->getCType();
    while (made && made != this) made = made->base;
    if (!made) return false;

    for (const CMap* kind = this; kind->base; kind = kind->genericMap()) {
        const Slot* telling = kind->genericMap()->discriminator;
        if (telling && kind->number != anyKind && telling->valueIn<unsigned>(record) != kind->number)
            return false;
    }
    return !discriminator || std::any_of(subMaps.begin(), subMaps.end(), [&](const CMap* kind) {
        return kind->number == discriminator->valueIn<unsigned>(record);
    });
}

string CMap::getSubtype(IObject* record) {
    const string inherited = base ? base->getSubtype(record) : string();
    return number ? inherited + toRaw(number) : inherited;
}

// Realizing and starting

void CMap::realize() {
    CType::realize();
    if (discriminatorName) findDiscriminator();
    factory = new CMapFactory(this);
    if (base) genericMap()->subMaps.push_back(this);
    if (namesObjects()) checkForm(FormWindow::object, {this});
}

void CMap::findDiscriminator() {
    discriminator = slot(discriminatorName);
    for (Slot* each : slots)
        if (each && !discriminator) cout << "<" << each->label() << "> " << each->isAlias() << endl;
    check(discriminator && discriminator->getMbr().type == mbr_type<unsigned>());
    if (packer && discriminator->binder) packer->addStored(discriminator);
}

void CMap::init() {
    container = base ? genericMap()->container.get() : createContainer();
    if (predicate && !base) Variants::add(this, container);
    if (base && container)
        filtered = createFilteredMap(container, &declare<KindPredicate>(this), factory, canAddAnyKind());
}

void CMap::start() {
    if (!autoStart || !isAvailable() || !getMap()) return;
    // A map fetches only when it has a listener, so it gets a listener that does nothing. Listening to the
    // map's names, unlike showing its table, doesn't start the polling. But a map that polls without
    // refreshFlags polls for any listener: there the listener is removed again, and the first fetch must do.
    IEventSource* names = container->getEnum()->getEventSource();
    const Reference<EventListener> idle = bindFunction([](IEvent*) {});
    names->addListener(idle);
    if (refreshPeriod && !refreshFlags) names->removeListener(idle);
}

IObjectMap* CMap::createContainer() {
    check(routerPath && factory);
    IObjectMap* live =
        ordered ? createOrderedObjectMap(factory, routerPath, canAddAnyKind(), movable && !readOnly)
                : createObjectMap(factory, routerPath, canAddAnyKind());
    live->setMarked(readOnly);
    if (listArgument) live->setFetchArgument(listArgument, listText ? listText : "");
    if (removable) live->setRemoveCommand(CMD_REMOVEOBJ, true);
    if (refetchEach) live->setRefetchAfterSave(true);
    if (refreshPeriod)
        live->setRefresh(refreshPeriod, refreshFlags);
    else if (refreshFlags)
        live->setRefreshFlags(refreshFlags);
    if (listCommand != noID) live->setGetAllCommand(listCommand, true);
    return live;
}

// Objects

IObjectFactory* CMap::getFactory() const { return factory; }

IObjectMap* CMap::getMap() {
    if (container) container->activate();
    return container;
}

IGenericMap* CMap::getGenericMap() { return getMap(); }

string CMap::uniqueName(const string& stem) { return getMap() ? container->makeUniqueName(stem) : stem; }

IObject* CMap::newObject() {
    if (!container) return nullptr;
    IObject* record = create();
    record->setOwner(container);
    return record;
}

IObject* CMap::findObject(unsigned id) { return container ? container->find(id) : nullptr; }

// Windows

bool CMap::isTable() { return typeName && !noTable && isAvailable(); }

void CMap::fillTable(ITablePane* pane) {
    if (noTable || !isAvailable()) return;
    getMap();
    if (!typeName) return;
    pane->setMap(filtered ? filtered.get() : container.get());
    if (treeSlot || discriminatorName) pane->setHierarchical(true);
    addColumns(pane);
}

IBase* CMap::open(bool) {
    if (!isTable()) return nullptr;
    ITableWindow* window = createTableWindow(windowTitle ? windowTitle : typeName, false);
    fillTable(window);
    return window;
}

IBase* CMap::createWindow(IObject* record, bool embedded) {
    if (!isAvailable()) return nullptr;
    if (openArgument && container && record->hasID()) container->refresh(record, openArgument);
    return CType::createWindow(record, embedded);
}
