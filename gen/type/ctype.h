#pragma once

#include "gen/holders/path.h"
#include "gen/type/layout.h"
#include "gen/type/slot.h"

class CIconList;
class GenericPacker;
class IBase;
class IIcon;
class IObject;
class IPacker;
class Predicate;
class SlotList;

// Declares one kind of the router's objects: its slots in order, their conditions, where the objects live and
// how they are called. It is declared, then realized once, and fixed from then on; only a realized type makes
// records and fills forms and tables. The kinds of types (cmap.h, citem.h, ...) add who keeps the objects.
class CType : public SlotMaster {
public:
    CType();
    CType(const CType&) = delete;
    ~CType() override;

    // Declaring
    CType& inherit(CType* realizedBase); // its slots, conditions and path; before anything is added
    CType& add(Slot& slot);
    CType& add(bool present, Slot& slot);
    CType& add(SlotCondition& condition);
    CType& add(const SlotList& list);
    // An object is called "Title <name>"; a new one gets the prefix and a free number as its name.
    CType& name(const char* objectTitle, Slot* slot, const char* prefix);
    CType& name(const char* objectTitle, const char* slotName, const char* prefix);
    CType& alias(const char* slotName);  // without one, the comment is an object's alias
    CType& treeOn(const char* slotName); // the slot that holds the id of an object's parent
    CType& iconOn(const char* slotName); // the slot that holds the key of its icon
    CType& icon(const void* module, int resourceId, unsigned key);
    CType& icon(int resourceId, unsigned key);
    CType& icons(CIconList& list);
    CType& color(const char* conditionName, int colour); // red in the lowest byte; the first that holds wins

    // For its slots, while they are realized
    void allocate(Slot* slot, unsigned size, unsigned alignment, bool init, bool release) override;
    void registerSlot(Slot* slot, bool readOnlySlot, bool optional) override;
    void addChild(Slot* parent, Slot* child) override;
    Slot* slot(const char* slotName) override; // the first of that name that is no alias, or null
    CType* getType() override { return this; }
    SlotCondition* condition(const char* conditionName) const; // the first of that name, or null
    SlotCondition& readOnlyCondition(); // "ro": an object for which it holds opens read-only
    void shareMember(Slot* aliasSlot, Slot* target);
    void addGenerated(Slot* slot); // its generate runs after every load
    void addFlagSlot(Slot* slot);  // its addFlags is asked for every object's marks

    // Its life: realized when it is declared, then prepared before the login and started after it
    virtual void realize();
    virtual void init() {}
    virtual void start() {}

    // What services, links and records ask of it
    virtual void fillTable(ITablePane*) {} // with its rows, or with a button that opens it
    virtual bool isTable() { return false; }
    virtual string uniqueName(const string& /*stem*/) { return {}; }
    virtual IBase* open(bool /*embedded*/) { return nullptr; } // its own new window, or null
    virtual bool canClone() { return true; }
    virtual bool canRemove() { return true; }
    virtual IObject* getObject(bool) { return nullptr; } // of a type that has one only
    virtual IObject* newObject() { return nullptr; }     // of a type that has many
    virtual IObject* findObject(unsigned /*id*/) { return getObject(false); }
    // The new form; null for a record without a name.
    virtual IBase* createWindow(IObject* record, bool embedded);
    virtual string getSubtype(IObject*) { return {}; }
    bool isAvailable() const; // on this router

    // Records
    IObject* create();
    // Fills the members from packed bytes, and answers how many it took. Only where all are plain numbers.
    unsigned setValues(IObject* record, const unsigned char* bytes, unsigned count);
    IPacker* getPacker() const; // null without a path
    const RecordLayout& getLayout() const { return layout; }

    // Forms and tables
    Views addViews(IObjectPane* pane, IObject* record, bool readOnlyForm);
    void addColumns(ITablePane* pane);

    // As declared
    const char* typeName = nullptr; // of its table, tab or button
    const char* title = nullptr;    // of one object
    const unsigned* routerPath = nullptr;
    Predicate* predicate = nullptr; // where it fails, the type offers no window
    bool unlisted = false;          // its service doesn't show it
    bool readOnly = false;
    int paneColumns = 0;                     // how its forms are laid out; tabs and grid cells raise it
    const char* attrConditionName = nullptr; // objects for which it holds are shown in italics

    CType* base = nullptr;
    vector<Slot*> slots; // null where an overriding slot has moved to its index
    vector<SlotCondition*> conditions;
    Slot* nameSlot = nullptr;
    Slot* treeSlot = nullptr;

protected:
    void titleAfterType();                // unless it has a title or a name slot
    void addOpenButton(ITablePane* pane); // for its one object
    Reference<GenericPacker> packer;

private:
    friend class RecordObject;

    struct ColourRule {
        const char* conditionName;
        SlotCondition* condition;
        int colour;
    };

    void takeFromBase();
    void realizeSlot(unsigned position);
    void resolveNames();
    vector<Slot*> topLevelSlots() const;
    bool opensReadOnly(IObject* record) const;

    bool realized = false;
    RecordLayout layout;
    vector<Slot*> flagSlots;
    SlotCondition* roCondition = nullptr;
    SlotCondition* attrCondition = nullptr;
    vector<ColourRule> colourRules;
    Slot* aliasSlot = nullptr;
    const char* namePrefix = nullptr;
    CIconList* iconList = nullptr;
    const char* iconSlotName = nullptr;
    Slot* iconSlot = nullptr;
    const char* treeSlotName = nullptr;
};

CType& ctype();

// The base of a kind of type whose objects live at a path.
template<class Kind> class CTypeAtPath : public CType {
public:
    Kind& path(unsigned first, unsigned second = endOfPath, unsigned third = endOfPath) {
        return path(::path(first, second, third));
    }
    Kind& path(const unsigned* numbers) {
        routerPath = numbers;
        return static_cast<Kind&>(*this);
    }
};

template<class Kind> Kind& declareType(const char* name) {
    Kind& type = declare<Kind>();
    type.typeName = name;
    return type;
}
