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
// Maps form families. A generic one has a slot whose number tells each object's kind; a map that inherits
// from it under such a number has its slots and more, makes the records of that kind, and shows the generic
// map's objects narrowed to them. The generic one is realized before its kinds are declared, and prepared
// first.
class CMap : public CTypeAtPath<CMap> {
public:
    static constexpr unsigned anyKind = noID; // the number of a kind that takes what no earlier one has

    CMap();
    ~CMap() override;

    CMap& generic(const char* familyName, const char* discriminatorSlot); // the first of a name keeps it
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

    IObject* create(); // a record that says that it is of this kind
    // An empty one of the kind that the message tells, or null.
    IObject* createFor(const nv::message& message);
    bool isOfKind(const void* record) const;
    IObjectFactory* getFactory() const;

    bool hasMap() const { return container.get(); } // from init on
    // These two start the live map. Null before init.
    IObjectMap* getMap();
    IGenericMap* getGenericMap();
    IObjectMap* createContainer(); // one more live map of the path, for the caller to close

    const char* windowTitle = nullptr; // of a table window of its own; null: the type's name
    bool noTable = false;              // it only serves data
    bool autoStart = false;            // it is fetched after the login, not when it is first needed
    bool canAdd = true;                // and with it copy and remove
    bool canCopy = true;
    bool removable = false;         // even when nothing can be added
    bool ordered = false;           // the router's order counts
    bool movable = true;            // if it is ordered
    bool refetchEach = false;       // an object is fetched again after it was saved
    unsigned refreshPeriod = 0;     // in milliseconds
    unsigned refreshFlags = 0;      // the details that are asked for
    unsigned openArgument = 0;      // details with which an object is fetched again when its form opens
    unsigned listCommand = noID;    // in place of CMD_GETALL
    unsigned listArgument = 0;      // the router lists no more objects than this
    const char* listText = nullptr; // shown when there are more

private:
    friend class CMapFactory;

    bool isAddable() const { return canAdd && !readOnly; }
    bool isOffered() const { return isAddable() && isAvailable(); }
    bool canAddAnyKind();
    CMap* genericMap() const { return static_cast<CMap*>(base); }
    vector<CMap*> family(); // itself, then its kinds and theirs, depth first
    void findDiscriminator();

    Reference<IObjectMap> container; // a kind shares its generic map's
    Reference<IGenericMap> filtered; // a kind's view of it
    Reference<IObjectFactory> factory;
    const char* discriminatorName = nullptr;
    Slot* discriminator = nullptr;
    unsigned number = 0;
    vector<CMap*> subMaps;
};

CMap& cmap(const char* name = nullptr);
