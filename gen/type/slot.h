#pragma once

#include <type_traits>

#include "base/reference.h"
#include "base/string.h"
#include "base/vector.h"
#include "gen/declaration.h"

// A slot declares one field of a type: its member in every record, the fields of a message that it travels
// in, its editor and its column. A factory such as snumber() makes the slot, `id` gives it a binder (the
// IField that moves the member to and from messages), and words (gen/words.h) set its public fields. Then a
// type takes the slot and realizes it once. From then on the slot serves all records of that type.
//
// `record` is always the start of a record, or of a list's element: the member lies `offset` bytes behind it.
// Only binders get the address of the member itself, because they are made before the offset is known.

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

// What a record is: an object, or an element of a list that travels as a message of its own or as one value.
enum class RecordKind { object, message, value };

// Lays out the records in which a slot has its member. The master is a type, or a list for its elements.
class SlotMaster {
public:
    virtual ~SlotMaster() = default;

    // Sets the slot's offset. Records start zeroed; `init` and `release` ask for the slot's ctor and dtor.
    virtual void allocate(Slot* slot, unsigned size, unsigned alignment, bool init, bool release) = 0;
    // Called after allocate. From then on the slot's binder loads the member from messages and, unless
    // `readOnly`, stores it into them.
    virtual void registerSlot(Slot* slot, bool readOnly, bool optional) = 0;
    // A type realizes the child after all slots that it has so far.
    virtual void addChild(Slot* parent, Slot* child) = 0;
    virtual Slot* slot(const char* name) = 0;
    virtual CType* getType() { return nullptr; }
    virtual RecordKind getRecordKind() { return RecordKind::object; }

    template<class Member> void allocateFor(Slot* slot, bool init) {
        allocate(slot, sizeof(Member), alignof(Member), init, !std::is_trivially_destructible_v<Member>);
    }
};

// What a slot adds to a form, in which the slots of a type stand from top to bottom.
enum class FormPart : unsigned char {
    none, // nothing, or something that has its own place: a letter, a status field
    row,
    tab,
    innerTab, // a tab that goes on, or that a deck fills: not the step of a wizard
    cell,
    button,
    leftOut, // the type's window can't hold it (formcheck.h)
};

class Slot {
public:
    static constexpr int noIndex = -1, noTag = -1, noColumn = -1;

    Slot();
    Slot(const Slot&) = delete;
    virtual ~Slot();

    // What a kind of slot overrides. The defaults mean "none": no filter, no view, no column. Each create...
    // returns a new object.
    virtual IFilter* createFilterFor(IEnum*) { return nullptr; }
    virtual void realize(SlotMaster*) {}
    virtual member getMbr(); // the offset and C++ type of the slot's value in a record
    virtual IConvertor* createConvertor() { return nullptr; }
    virtual IFilter* createFilter(IEnum* names) { return createFilterFor(names); }

    virtual IView* createView(void* /*record*/, bool /*readOnly*/) { return nullptr; }
    // Also enters the view in `views`.
    virtual IView* createView(IObjectPane* pane, void* record, bool readOnly, Views& views);
    // Creates the view, and adds it to the pane as a row.
    virtual void addView(IObjectPane* pane, void* record, bool readOnly, Views& views);
    virtual IColumn* createColumn() { return nullptr; }
    virtual void addColumn(ITablePane* pane);
    virtual void addFlags(vector<IFlag*>&, void* /*record*/) {} // see CType::addFlagSlot

    virtual void ctor(void* /*record*/) {}
    virtual void dtor(void* /*record*/) {}
    virtual void copy(void* /*toRecord*/, const void* /*fromRecord*/) {}
    virtual void generate(void* /*record*/) {} // see CType::addGenerated

    virtual bool isAlias() { return false; }             // true: a search by name skips this slot
    virtual void* remap(void* record) { return record; } // the record in which a container's children lie
    virtual Slot* lookupSlot(const char*) { return nullptr; } // a container's child, by its name
    virtual string toString(void* record);                    // empty without a convertor
    virtual IAccessor* accessor() { return nullptr; }         // of a list's elements
    virtual bool packChildren() { return true; }              // false: this slot's binder moves its children

    // For the kinds
    void field(IField* newBinder); // sets the binder
    IConvertor* getConvertor();    // this and the filter are made once, and shared by all views and columns
    IFilter* getFilter();
    const char* label() const { return name ? name : ""; }
    // Whether the slot's condition leaves it out (omitUnless). With a null record only the condition's
    // leading terms about the router count.
    bool isOmitted(const void* record) const;
    bool hasColumn() const;
    bool liesIn(const Slot& whole) const; // is that slot, or is held by it
    // With the slot's width and unit.
    void addColumnAs(ITablePane* pane, IColumn* column, const string& title);
    void* shownIn(void* record); // the value's address for the convertor; may be another slot's member

    void* memberIn(void* record) const { return static_cast<char*>(record) + offset; }
    const void* memberIn(const void* record) const { return static_cast<const char*>(record) + offset; }
    template<class T> T& valueIn(void* record) const { return *static_cast<T*>(memberIn(record)); }
    template<class T> const T& valueIn(const void* record) const {
        return *static_cast<const T*>(memberIn(record));
    }

    // As declared
    const char* name = nullptr;     // its label and its column's title; other slots find it by this name
    const char* condName = nullptr; // the condition under which it applies; null: its parent's, or always
    const char* unit = nullptr;     // shown behind the value: "ms"
    int tag = noTag;                // the StandardAttribute that it carries
    int width = 0;             // of its column, in pixels; 0: hidden until the user shows it; or noColumn
    bool columnHidden = false; // the column starts hidden although it has a width
    bool hidden = false;       // the slot only carries data: no row in the form, no column
    bool override = false;     // it takes the place and the member of the earlier slot of the same name
    bool fieldFilter = false;  // the router does the filtering by this column
    bool unitInCells = false;  // the unit follows every cell's text, and isn't handed to the table
    Reference<IField> binder;  // moves the member to and from messages; set by `id`

    // Set by the kinds, at the latest when the slot is realized
    FormPart formPart = FormPart::none;
    CType* section = nullptr; // the type of another object, whose rows the slot adds

    // Set when the slot is added and realized
    int index = noIndex;           // its place among the slots of its type
    unsigned offset = 0, size = 0; // of its member
    Slot* parent = nullptr;
    Slot* partOf = nullptr;        // the slot that has placed this member beside its own; null: none
    SlotCondition* cond = nullptr; // the condition that condName names, or the parent's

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

// A slot whose value is shown and typed as text, through its convertor.
class ATextSlot : public ASlot {
public:
    static constexpr int alignLeft = -1, alignRight = 1;

    ATextSlot() { formPart = FormPart::row; }

    member getMbr() override = 0;
    IConvertor* createConvertor() override = 0;
    IFilter* createFilter(IEnum* names) override; // null names: the slot's own named values
    using Slot::createView;
    IView* createView(void* record, bool readOnlyWindow) override;
    void addView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) override;
    IColumn* createColumn() override;

    virtual int getColumnAlignment() { return alignLeft; }
    // Whether the value can be edited: the convertor takes text, or the editor needs none.
    virtual bool canBeTyped();

    // For the kinds
    bool isEditable(bool readOnlyWindow) { return !readOnly && !readOnlyWindow && canBeTyped(); }
    IEnum* namedValues(); // the list of `values`, which may be kept; null if `values` is null
    // What createView makes, with a convertor for this record in place of the slot's own.
    IView* createTextView(IConvertor* text, void* record, bool readOnlyWindow);
    // Lets an optional slot's editor leave the value out. Without a convertor the slot's own is used.
    IView* withDefault(IView* editor, void* record, IConvertor* text = nullptr);
    IColumn* underCondition(IColumn* column); // empties the cells of rows to which the slot doesn't apply

    CEnum* values = nullptr; // the named values that the editor offers
    bool sorted = false;     // its combo box lists the named values by name
};

// What every factory does. A slot without a name has null, not "".
template<class Kind, class... Arguments> Kind& declareSlot(const char* name, Arguments&&... arguments) {
    Kind& slot = declare<Kind>(std::forward<Arguments>(arguments)...);
    slot.name = name;
    return slot;
}
