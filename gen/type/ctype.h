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
// what they are called. A type is declared, then realized once (its slots get their places in a record, and
// names are looked up), and is fixed from then on. Only a realized type makes records and fills forms and
// tables. The subclasses (cmap.h, citem.h, ...) add the owner that keeps the objects.
class CType : public SlotMaster {
public:
    CType();
    CType(const CType&) = delete;
    ~CType() override;

    // Declaring
    CType& inherit(CType* realizedBase); // takes the base's slots, conditions and path; call it before add
    CType& add(Slot& slot);
    CType& add(bool present, Slot& slot); // adds the slot only if `present`
    CType& add(SlotCondition& condition);
    CType& add(const SlotList& list);
    // An object is called "Title <text of the slot>". With a prefix, a new object starts with the prefix and
    // a free number as its name.
    CType& name(const char* objectTitle, Slot* slot, const char* prefix);
    CType& name(const char* objectTitle, const char* slotName, const char* prefix);
    CType& alias(const char* slotName);  // an object's tooltip in value lists; by default its comment
    CType& treeOn(const char* slotName); // the slot that holds the id of an object's parent
    CType& iconOn(const char* slotName); // the slot that holds the key of an object's icon
    CType& icon(const void* module, int resourceId, unsigned key);
    CType& icon(int resourceId, unsigned key);
    CType& icons(CIconList& list);
    // The colour of objects for which the condition holds, with red in the lowest byte. The first rule that
    // holds wins.
    CType& color(const char* conditionName, int colour);

    // For the type's slots, while they are realized
    void allocate(Slot* slot, unsigned size, unsigned alignment, bool init, bool release) override;
    void registerSlot(Slot* slot, bool readOnlySlot, bool optional) override;
    void addChild(Slot* parent, Slot* child) override;
    Slot* slot(const char* slotName) override; // the first slot of that name that is no alias, or null
    CType* getType() override { return this; }
    SlotCondition* condition(const char* conditionName) const; // the first of that name, or null
    SlotCondition& readOnlyCondition(); // named "ro"; an object for which it holds opens read-only
    void shareMember(Slot* aliasSlot, Slot* target); // gives the alias the target's offset
    // The slot's generate() runs after each message is unpacked; with a source, only after those that have
    // the source's field.
    void addGenerated(Slot* slot);
    void addGenerated(Slot* slot, Slot* source);
    void addFlagSlot(Slot* slot); // the slot's addFlags() is asked for the letters of each row

    // realize runs when the type is added to its service, init before the login, and start after the login.
    virtual void realize();
    virtual void init() {}
    virtual void start() {}

    // What services, links and records ask of a type
    virtual void fillTable(ITablePane*) {} // with the type's rows, or with a button that opens the type
    virtual bool isTable() { return false; }
    virtual string uniqueName(const string& /*stem*/) { return {}; }
    virtual IBase* open(bool /*embedded*/) { return nullptr; } // a new window for the type, or null
    virtual bool canClone() { return true; }
    virtual bool canRemove() { return true; }
    virtual IObject* getObject(bool) { return nullptr; } // only for a type with a single object
    virtual IObject* newObject() { return nullptr; }     // only for a type with many objects
    virtual IObject* findObject(unsigned /*id*/) { return getObject(false); }
    // A new form for the record; null for a record without a name. An embedded form has no frame of its own.
    virtual IBase* createWindow(IObject* record, bool embedded);
    virtual string getSubtype(IObject*) { return {}; }
    bool isAvailable() const; // on this router
    // Whether its objects have a title for a form, without which none can be opened.
    bool namesObjects() const { return nameSlot || (title && *title); }

    // Records
    IObject* create();
    // Copies raw bytes over the record's members, and returns how many bytes it took. Only for types whose
    // members are all plain numbers.
    unsigned setValues(IObject* record, const unsigned char* bytes, unsigned count);
    IPacker* getPacker() const; // null without a path
    const RecordLayout& getLayout() const { return layout; }

    // Forms and tables
    Views addViews(IObjectPane* pane, IObject* record, bool readOnlyForm);
    void addColumns(ITablePane* pane);
    vector<Slot*> topLevelSlots() const; // those that add rows and columns, in this order

    // As declared
    const char* typeName = nullptr; // the title of the type's table, tab or button
    const char* title = nullptr;    // what one object is called: "Address"
    const unsigned* routerPath = nullptr;
    Predicate* predicate = nullptr; // on routers where it fails, the type offers no window
    bool unlisted = false;          // the service's window has no tab or button for the type
    bool readOnly = false;
    // The layout of the forms: 0 plain, 1 tabs, more: a grid of that many columns. stab and sgridCell set it
    // themselves.
    int paneColumns = 0;
    const char* attrConditionName = nullptr; // objects for which it holds are shown in italics

    CType* base = nullptr; // the type that this one inherits from
    vector<Slot*> slots;   // an overriding slot moves to the place of the slot it replaces, and leaves a null
    vector<SlotCondition*> conditions;
    Slot* nameSlot = nullptr;
    Slot* treeSlot = nullptr;

protected:
    void titleAfterType();                // title = typeName, unless there is a title or a name slot
    void addOpenButton(ITablePane* pane); // a button that opens the type's single object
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
    bool carriesItsTag(Slot& tagged) const;
    bool opensReadOnly(IObject* record) const;

    bool realized = false;
    Slot* realizing = nullptr; // the slot of `slots` that is being realized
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
