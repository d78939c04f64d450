/*
 * Offers two ways to show one array of numbers: as a grid with an editor for each named position,
 * or as a table of records cut out of the array's bytes. In both, the record holds the whole list,
 * and the views work on that list instead of on single numbers. For the grid, GridField turns the
 * pairs of a message into a list indexed by position, and a PositionConvertor picks one number out
 * of it for an editor. For the table, NumberTableView lets a row type, which holds the columns,
 * read record after record. Names and columns have to be declared before realize(), which checks
 * them.
 */
#include "gen/slots/compound/numbertable.h"

#include "api/object/iobject.h"
#include "gen/slots/kit/binder.h"
#include "gen/slots/kit/innertable.h"
#include "gen/slots/single/number.h"
#include "gen/type/cmap.h"
#include "ui/objwin/fieldviews.h"
#include "ui/view/views.h"
#include "values/convertors/accessors.h"
#include "values/convertors/enums.h"
#include "values/kit/wrapper.h"

namespace {

using Numbers = vector<unsigned>;

constexpr unsigned gridColumns = 2;

void holdPlainNumbers(SMultiNumber& list) {
    list.accessor(arrayAccessor());
    list.elementSlot = &snumber();
}

class GridField : public CompositeBinder {
public:
    GridField(nv::u32_array_id id, unsigned count) : id(id), count(count) {}

    // Without the field, the value stays as it was. Otherwise the list is built anew, so no number
    // from an earlier message survives. With a count of 4, the pairs {1, 7, 9, 5, 3, 2} give 7 at
    // position 1 and 2 at position 3, while position 9 is dropped. If a position occurs twice, the
    // later pair wins.
    void unpack(const nv::message& message, void* value) override {
        if (!has(message)) return;
        const Numbers& pairs = *message.findU32Array(id.tag());
        Numbers numbers(count);
        // Comparing i + 1 skips a last position that has no number, and an empty array doesn't
        // make the unsigned bound wrap around.
        for (unsigned i = 0; i + 1 < pairs.size(); i += 2)
            if (pairs[i] < count) numbers[pairs[i]] = pairs[i + 1];
        *static_cast<Numbers*>(value) = numbers;
    }
    // The reverse of unpack(): {0, 7, 0, 2} becomes {1, 7, 3, 2}. A list of zeros still sets the
    // field, to an empty array.
    void pack(nv::message& message, void* value) override {
        const Numbers& numbers = *static_cast<Numbers*>(value);
        Numbers pairs;
        for (unsigned i = 0; i < numbers.size(); ++i)
            if (numbers[i]) {
                pairs.push_back(i);
                pairs.push_back(numbers[i]);
            }
        message.setU32Array(id.tag(), pairs);
    }
    bool has(const nv::message& message) override { return message.hasArray(id.tag()); }

private:
    const nv::u32_array_id id;
    const unsigned count;
};

// Converts the number at one position, but is given the whole list: a pointer to the number itself would
// dangle, because the list's elements move in memory whenever it is loaded.
class PositionConvertor : public Wrapper {
public:
    PositionConvertor(IConvertor* inner, unsigned position) : Wrapper(inner), position(position) {}

    string toString(const void* list) override { return inner->toString(find(list)); }
    bool parse(void* list, const string& text) override { return inner->parse(obtain(list), text); }
    bool isSet(const void* list) override { return inner->isSet(find(list)); }
    void clear(void* list) override { inner->clear(obtain(list)); }
    bool less(const void* a, const void* b) override { return inner->less(find(a), find(b)); }

private:
    // For reading: a list that is too short counts as holding 0 at this position, so that looking
    // at a record doesn't change it.
    const unsigned* find(const void* list) const {
        static constexpr unsigned missing = 0;
        const Numbers& numbers = *static_cast<const Numbers*>(list);
        return position < numbers.size() ? &numbers[position] : &missing;
    }
    // For writing: makes the list long enough first. This happens before the text is parsed, so
    // the list grows even if the inner convertor then rejects the text.
    unsigned* obtain(void* list) const {
        Numbers& numbers = *static_cast<Numbers*>(list);
        if (position >= numbers.size()) numbers.resize(position + 1);
        return &numbers[position];
    }

    const unsigned position;
};

// The id of each row is the byte offset at which its record ends.
class NumberTableView : public InnerTableView {
public:
    NumberTableView(const char* title, CMap* rowType, const Numbers& numbers)
        : InnerTableView(rowType, title), rowType(rowType), numbers(numbers) {}

    // With 20 bytes and records of 8, the rows get the ids 8 and 16, and the row type is then
    // offered the last 4 bytes. A record that takes no bytes ends the loop, which would otherwise
    // never advance; it also means that no id is 0 and no two are equal.
    void load() override {
        const auto* bytes = reinterpret_cast<const unsigned char*>(numbers.begin());
        const unsigned size = numbers.size() * sizeof(unsigned);
        // Holds a reference to each new object until the map has been given the rows.
        vector<Reference<IObject>> kept;
        vector<IObjectMap::Item> rows;
        for (unsigned end = 0; end < size;) {
            kept.push_back(rowType->create());
            const unsigned taken = rowType->setValues(kept.back(), bytes + end, size - end);
            if (!taken) break;
            end += taken;
            rows.push_back({end, kept.back()});
        }
        map->setAll(rows);
    }

private:
    CMap* const rowType;
    // A reference, so load() reads what the list holds at that moment. The view must not outlive
    // the record.
    const Numbers& numbers; // in the record
};

} // namespace

SGridMultiNumber& sgridMultiNumber(const char* name) { return declareSlot<SGridMultiNumber>(name); }

SGridMultiNumber::SGridMultiNumber() { holdPlainNumbers(*this); }

SGridMultiNumber& SGridMultiNumber::id(nv::u32_array_id field, unsigned count) {
    // createView() goes through as many positions as the field accepts, so both take the same
    // count.
    initialCount = count;
    return bound(*this, new GridField(field, count));
}

// createView() skips positions without a name, so a grid without names would have no editors at
// all.
void SGridMultiNumber::realize(SlotMaster* master) {
    if (!values) refuseDeclaration({"sgridMultiNumber <", name, "> has no names for its positions"});
    SMultiNumber::realize(master);
}

IView* SGridMultiNumber::createView(void* record, bool readOnlyWindow) {
    if (hidden) return nullptr;
    ObjectGrid* grid = createObjectGrid(static_cast<IObject*>(record), label(), gridColumns);
    const auto createEditor = readOnly || readOnlyWindow ? textAreaView : textView;
    for (unsigned position = 0; position < initialCount; ++position) {
        // A position without a name is skipped before nextCell(), so it leaves no gap in the grid.
        string title;
        if (!findName(namedValues(), position, &title)) continue;
        IConvertor* entry = new PositionConvertor(elementSlot->getConvertor(), position);
        // The editor is given the address of the list, not of the number; its convertor finds the
        // number.
        grid->addView(createEditor(title, memberIn(record), entry, 0, 1), unit && !readOnly ? unit : "");
        grid->nextCell();
    }
    return grid;
}

SNumberTable& snumberTable(const char* name) { return declareSlot<SNumberTable>(name); }

SNumberTable::SNumberTable() : tableType(&declareInnerRows()) { holdPlainNumbers(*this); }

// The column becomes a slot of the row type, not of the record that holds the array.
SNumberTable& SNumberTable::add(Slot& column) {
    tableType->add(column);
    return *this;
}

// The rows' type is realized without its path: a type with a path would demand an id of every column.
void SNumberTable::realize(SlotMaster* master) {
    SMultiNumber::realize(master);
    // The path is put back right after the realization, so that the type keeps it for later use.
    const unsigned* nowhere = std::exchange(tableType->routerPath, nullptr);
    tableType->realize();
    tableType->routerPath = nowhere;
    // load() fills the rows straight from the bytes of the array, which works only for columns
    // that are plain numbers.
    if (!tableType->getLayout().isPlain())
        refuseDeclaration({"snumberTable <", name, "> has a column that is no plain number"});
}

IView* SNumberTable::createView(void* record, bool) {
    return hidden ? nullptr : new NumberTableView(label(), tableType, valueOf(record));
}
