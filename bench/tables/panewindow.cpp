/*
 * Carries a sample through a message into a record and shows the records in a table. describe()
 * writes the fields, make() reads them back through the packer, and the window adds one column for
 * each. A field's number is its place in `Column` plus one, in describe() and getPacker() alike,
 * so the two must change together. The columns must be added in that order too.
 */
#include "bench/tables/panewindow.h"

#include <arpa/inet.h>

#include "ui/columns/columns.h"
#include "values/convertors/addresses.h"
#include "values/convertors/numbers.h"
#include "values/convertors/text.h"
#include "values/filters/filters.h"

void* Record::make(const nv::message& message) {
    // Held as IObject*, so that the void* returned is the address of that base, which may differ
    // from the Record's own.
    IObject* object = new Record;
    object->unpack(message);
    return object;
}

nv::message Record::describe(const Sample& sample) {
    nv::message fields;
    fields.setString(1 + nameField, sample.name.c_str());
    // Samples hold addresses in host order and the field in network order. On a little-endian
    // machine 0xC0A80001 is stored as 0x0100A8C0.
    fields.setU32(1 + addressField, htonl(sample.address));
    fields.setString(1 + listField, sample.list.c_str());
    fields.setString(1 + interfaceField, sample.interface.c_str());
    // bytesField is 4, so the four numbers get the fields 5 to 8.
    for (unsigned i = 0; i < std::size(sample.numbers); ++i)
        fields.setU32(1 + bytesField + i, sample.numbers[i]);
    return fields;
}

IPacker* Record::getPacker() {
    // Built by the first record that asks and shared by all later ones, so what is added must hold
    // for every Record and not just this one.
    static Reference<IPacker> packer;
    if (packer) return packer;
    packer = createPacker();
    packer->add(createStringField(memberOf(this, name), nv::string_id(1 + nameField)), 0);
    packer->add(createU32Field(memberOf(this, address), nv::u32_id(1 + addressField)), 0);
    packer->add(createStringField(memberOf(this, list), nv::string_id(1 + listField)), 0);
    packer->add(createStringField(memberOf(this, interface), nv::string_id(1 + interfaceField)), 0);
    for (unsigned i = 0; i < std::size(numbers); ++i)
        packer->add(createU32Field(memberOf(this, numbers[i]), nv::u32_id(1 + bytesField + i)), 0);
    // The message says whether the record is disabled and the member whether it is enabled, hence
    // the inverting field.
    packer->add(createInvBoolField(memberOf(this, enabled), nv::bool_id(STD_DISABLED)), enabledAttribute);
    packer->add(createStringField(memberOf(this, comment), nv::string_id(STD_DESCR)), commentAttribute);
    return packer;
}

PaneWindow::PaneWindow(IGenericMap* map) {
    // Serves only to name the members. The values shown come from the map.
    const Record record;
    int column = 0;
    // Takes the title by counting calls. The comparison is true for the four columns before
    // "Bytes" and false from there on.
    const auto addColumn = [&](const auto& field, IConvertor* convertor, IFilter* filter = nullptr) {
        pane->addColumn(createValueColumn(memberOf(&record, field), convertor, column < bytesField),
                        titles[column], columnWidth, {}, true, filter);
        ++column;
    };
    // The only column given a filter, which suits a benchmark that filters by name.
    addColumn(record.name, textConvertor(0, noID), textFilter(memberOf(&record, record.name), nullptr));
    addColumn(record.address, ipConvertor(true));
    addColumn(record.list, textConvertor(0, noID));
    addColumn(record.interface, textConvertor(0, noID));
    for (const unsigned& number : record.numbers) addColumn(number, numberConvertor(10, 0, noID, 0, 0));
    pane->setMap(map);

    const Rect place(0, 0, windowWidth, windowHeight);
    setBounds(nullptr, place, 0);
    create(nullptr);
    add(castTo<IWindow>(pane));
    castTo<IWindow>(pane)->setBounds(nullptr, place, 0);
    getTable()->requestFocus();
}

void PaneWindow::clickHeader(Column column) {
    // Three quarters into the column, clear of its borders: column 2 gives 210 + 78 = 288, between
    // 210 and 315. This holds while the columns keep their width and the table isn't scrolled
    // sideways.
    const Point point(column * columnWidth + columnWidth * 3 / 4, 8);
    getTable()->onLButtonDown(MK_LBUTTON, point);
    getTable()->onLButtonUp(0, point);
}
