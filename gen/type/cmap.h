#pragma once

#include "api/message/protocol.h"
#include "gen/type/ctype.h"

class IGenericMap;
class IObjectFactory;
class IObjectMap;
namespace nv {
class message;
}

// A table of objects at one path, with the live map that follows them.
//
// Maps form families. A generic map (all interfaces) has a discriminator: a slot whose number tells each
// object's kind. A kind (VLAN) is a map that inherits from the generic map under one such number. It has the
// generic map's slots and its own, makes the records of that kind, and shows only the generic map's objects
// of that kind. The generic map must be realized before its kinds are declared, and its init() must run
// before theirs.
//
// "Details" are the bits of a request's STD_DETAILS, which tell the router what to include in its answer.
class CMap : public CTypeAtPath<CMap> {
public:
    // As a kind's number: takes the objects that no earlier kind takes.
    static constexpr unsigned anyKind = noID;

    CMap();
    ~CMap() override;

    // Makes this the generic map of a family. Of several maps with one family name, the first counts.
    CMap& generic(const char* familyName, const char* discriminatorSlot);
    CMap& inherit(const char* familyName, unsigned kindNumber);

    void realize() override;
    void init() override;
    void start() override;

    void fillTable(ITablePane* pane) override;
    bool isTable() override;
    string uniqueName(const string& stem) override;
    IBase* open(bool embedded) override;
    bool canClone() override { return isAddable() && canCopy; }
    bool canRemove() override { return isAddable() || removable; }
    IObject* newObject() override;
    IObject* findObject(unsigned id) override;
    IBase* createWindow(IObject* record, bool embedded) override;
    string getSubtype(IObject* record) override;

    IObject* create(); // a new record, with its discriminator set to this kind's number
    // A new record, not yet filled, of the kind that the message names. Null for an unknown kind.
    IObject* createFor(const nv::message& message);
    bool isOfKind(const void* record) const;
    IObjectFactory* getFactory() const;

    bool hasMap() const { return container.get(); } // from init on
    // These two activate the live map, so that it fetches once it has a listener. Null before init.
    IObjectMap* getMap();
    IGenericMap* getGenericMap();
    IObjectMap* createContainer(); // a new live map of the path, beside the type's own; the caller closes it

    const char* windowTitle = nullptr; // of the table's window when it opens alone; null: typeName
    bool noTable = false;              // the map has no table: it only supplies objects, as for a value list
    bool autoStart = false;            // the objects are fetched after the login, not when first needed
    bool canAdd = true;                // false also forbids copying and, unless `removable`, removing
    bool canCopy = true;
    bool removable = false;         // objects can be removed even when none can be added
    bool ordered = false;           // the rows keep the router's order, as firewall rules must
    bool movable = true;            // the user may move the rows of an ordered map
    bool refetchEach = false;       // an object is fetched again after it was saved
    unsigned refreshPeriod = 0;     // in milliseconds; not 0: the map polls while it is watched
    unsigned refreshFlags = 0;      // the details that fetches and polls ask for
    unsigned openArgument = 0;      // details with which an object is fetched again when its form opens
    unsigned listCommand = noID;    // in place of CMD_GETALL
    unsigned listArgument = 0;      // the router lists no more objects than this
    const char* listText = nullptr; // shown when the router has more objects than listArgument

private:
    friend class CMapFactory;

    bool isAddable() const { return canAdd && !readOnly; }
    bool isOffered() const { return isAddable() && isAvailable(); }
    bool canAddAnyKind();
    CMap* genericMap() const { return static_cast<CMap*>(base); }
    vector<CMap*> family(); // this map, then its kinds and their kinds, depth first
    void findDiscriminator();

    Reference<IObjectMap> container; // the live map; a kind shares that of its generic map
    Reference<IGenericMap> filtered; // only in a kind: `container` narrowed to the kind's objects
    Reference<IObjectFactory> factory;
    const char* discriminatorName = nullptr;
    Slot* discriminator = nullptr;
    unsigned number = 0; // of this kind, as the generic map's discriminator holds it
    vector<CMap*> subMaps;
};

CMap& cmap(const char* name = nullptr);
