#pragma once

#include <type_traits>

#include "base/reference.h"
#include "base/string.h"
#include "base/vector.h"
#include "gen/declaration.h"

// A slot declares one field of a type: its member in every record, the fields of a message that it travels
// in, its editor and its column. A factory makes it, `id` binds it, words set its public fields, and a type
// takes it and realizes it once. From then on it serves all records of that type.
//
// `record` is always the start of a record, or of a list's element: the member lies `offset` behind it. Only
// binders get the address of the member itself, for they are made while the offset is still 0.

class CEnum;
class CType;
class IAccessor;
class IColumn;
class IConvertor;
class IEnum;
class IField;
class IFilter;
class IFlag;
class IObjectPane;
class ITablePane;
class IView;
class Slot;
class SlotCondition;
class Views;
struct member;

// Who lays out the records in which a slot has its member: a type, or a list for its elements.
class SlotMaster {
public:
    virtual ~SlotMaster() = default;

    // Sets the slot's offset. Records start zeroed; `init` and `release` ask for the slot's ctor and dtor.
    virtual void allocate(Slot* slot, unsigned size, unsigned alignment, bool init, bool release) = 0;
    // After that: the slot's binder loads the member and, unless it is read-only, stores it.
    virtual void registerSlot(Slot* slot, bool readOnly, bool optional) = 0;
    virtual void addChild(Slot* parent, Slot* child) = 0; // a type realizes it after all slots before it
    virtual Slot* slot(const char* name) = 0;
    virtual CType* getType() { return nullptr; }

    template<class Member> void allocateFor(Slot* slot, bool init) {
        allocate(slot, sizeof(Member), alignof(Member), init, !std::is_trivially_destructible_v<Member>);
    }
};

class Slot {
public:
    static constexpr int noIndex = -1, noTag = -1, noColumn = -1;

    Slot();
    Slot(const Slot&) = delete;
    virtual ~Slot();

    // What a kind of slot replaces. What it leaves alone, it doesn't have. All that is created is new.
    virtual IFilter* createFilterFor(IEnum*) { return nullptr; }
    virtual void realize(SlotMaster*) {}
    virtual member getMbr();
    virtual IConvertor* createConvertor() { return nullptr; }
    virtual IFilter* createFilter(IEnum* names) { return createFilterFor(names); }

    virtual IView* createView(void* /*record*/, bool /*readOnly*/) { return nullptr; }
    virtual IView* createView(IObjectPane* pane, void* record, bool readOnly, Views& views); // and enters it
    virtual void addView(IObjectPane* pane, void* record, bool readOnly, Views& views);      // as a row
    virtual IColumn* createColumn() { return nullptr; }
    virtual void addColumn(ITablePane* pane);
    virtual void addFlags(vector<IFlag*>&, void* /*record*/) {} // see CType::addFlagSlot

    virtual void ctor(void* /*record*/) {}
    virtual void dtor(void* /*record*/) {}
    virtual void copy(void* /*toRecord*/, const void* /*fromRecord*/) {}
    virtual void generate(void* /*record*/) {} // see CType::addGenerated

    virtual bool isAlias() { return false; }                  // true: nobody finds it by its name
    virtual void* remap(void* record) { return record; }      // the record in which a container's slots lie
    virtual Slot* lookupSlot(const char*) { return nullptr; } // one of those slots
    virtual string toString(void* record);                    // empty without a convertor
    virtual IAccessor* accessor() { return nullptr; }         // of a list's elements
    virtual bool packChildren() { return true; }              // false: its own binder moves them

    // For the kinds
    void field(IField* newBinder);
    IConvertor* getConvertor(); // these two are made once, and shared by all views and columns
    IFilter* getFilter();
    const char* label() const { return name ? name : ""; }
    bool isOmitted(const void* record) const; // by its condition; without a record, by the router's board
    bool hasColumn() const;
    void addColumnAs(ITablePane* pane, IColumn* column, const string& title); // as the slot declares it
    void* shownIn(void* record); // where its convertor finds the value, which may be another slot's member

    void* memberIn(void* record) const { return static_cast<char*>(record) + offset; }
    const void* memberIn(const void* record) const { return static_cast<const char*>(record) + offset; }
    template<class T> T& valueIn(void* record) const { return *static_cast<T*>(memberIn(record)); }
    template<class T> const T& valueIn(const void* record) const {
        return *static_cast<const T*>(memberIn(record));
    }

    // As declared
    const char* name = nullptr;     // its label and its column's title; others find it by this
    const char* condName = nullptr; // the condition under which it applies; null: its parent's, or always
    const char* unit = nullptr;
    int tag = noTag;           // the StandardAttribute that it carries
    int width = 0;             // of its column; 0: hidden until the user shows it; or noColumn
    bool columnHidden = false; // although it has a width
    bool hidden = false;       // it only carries data
    bool override = false;     // it takes the place and the member of the earlier slot of its name
    bool fieldFilter = false;  // the router does the filtering by this column
    bool unitInCells = false;  // the unit follows every cell's text, and isn't handed to the table
    Reference<IField> binder;

    // As its master has placed it
    int index = noIndex;
    unsigned offset = 0, size = 0; // of its member
    Slot* parent = nullptr;
    SlotCondition* cond = nullptr;

private:
    Reference<IConvertor> convertor;
    Reference<IFilter> filter;
};

// A slot that holds a value for people to see and edit.
class ASlot : public Slot {
public:
    virtual int getFieldWidth() { return 5; } // of its editor, in characters

    bool readOnly = false; // shown, but neither edited nor sent
    bool optional = false; // the value may be absent
};

// One whose value is shown and typed as the text of its convertor.
class ATextSlot : public ASlot {
public:
    static constexpr int alignLeft = -1, alignRight = 1;

    member getMbr() override = 0;
    IConvertor* createConvertor() override = 0;
    IFilter* createFilter(IEnum* names) override; // without names: with its own
    using Slot::createView;
    IView* createView(void* record, bool readOnlyWindow) override;
    void addView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) override;
    IColumn* createColumn() override;

    virtual int getColumnAlignment() { return alignLeft; }
    virtual bool canBeTyped(); // as its convertor says, unless it has an editor that needs no text

    // For the kinds
    bool isEditable(bool readOnlyWindow) { return !readOnly && !readOnlyWindow && canBeTyped(); }
    IEnum* namedValues();                            // of `values`, for good; null only without a holder
    IView* withDefault(IView* editor, void* record); // an optional slot's editor can leave the value out
    IColumn* underCondition(IColumn* column);        // empty in the rows to which the slot doesn't apply

    CEnum* values = nullptr;
    bool sorted = false; // its combo box lists the named values by name
};

// What every factory does. A slot without a name has null, not "".
template<class Kind, class... Arguments> Kind& declareSlot(const char* name, Arguments&&... arguments) {
    Kind& slot = declare<Kind>(std::forward<Arguments>(arguments)...);
    slot.name = name;
    return slot;
}
