/*
 * Turns declared types into something a test can compare. A type is built from slot rows and
 * realized, a record is created from it and unpacked from fields, and what the record would send,
 * print or show in a cell comes back as a message or text. Columns are read by handing the type a
 * pane that writes down what it is given; cellText relies on columnOf, and that on columnsOf.
 */
#include "tests/gen/records.h"

#include "base/log.h"
#include "ui/tablepane/itablepane.h"

CType& typeOf(SlotRows rows) { return realized(citem("Test").path(250, 250) | with(rows)); }

Reference<IObject> recordOf(CType& type, const sample::Fields& fromRouter) {
    const Reference<IObject> record = type.create();
    record->setID(1);
    record->unpack(fromRouter);
    return record;
}

nv::message sentBy(IObject* record) {
    nv::message message;
    record->pack(message);
    return message;
}

static std::string printed(const nv::message& message) {
    struct : streambuf {
        // The buffer has no room of its own, so characters that are written end up here and are
        // appended to the text.
        int overflow(int c) override { return text.push_back(c), c; }
        std::string text;
    } buffer;
    ostream out(&buffer);
    message.dump(out, "", 0);
    return buffer.text;
}

testing::AssertionResult sendsExactly(IObject* record, const sample::Fields& expected) {
    const nv::message sent = sentBy(record);
    // Inclusion is checked both ways because one way alone would let a surplus or a missing field
    // pass.
    if (sent.includes(expected) && expected.includes(sent)) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "it sends\n"
                                       << printed(sent) << "in place of\n"
                                       << printed(expected);
}

std::string slotText(IObject* record, const char* slotName) {
    Slot* slot = record->getCType()->slot(slotName);
    return slot ? slot->toString(record).c_str() : "(no such slot)";
}

// Taking the buffer from cerr gives it to cout, so the log reaches the stream that a death test
// matches against, while later output to cerr itself is dropped. EXPECT_REFUSED runs this in the
// process that is to die, so the swap does not last.
void sendLogToErrors() { cout.rdbuf(cerr.rdbuf(nullptr)); }

namespace {

// Keeps the columns, and ignores the rest.
struct ColumnRecorder : ITablePane {
    void addColumn(IColumn* renderer, const string& name, int width, const string& unit, bool visible,
                   IFilter* filter) override {
        columns.push_back({renderer, name.c_str(), width, unit.c_str(), visible, filter});
    }
    void insertColumn(const string& name, IFilter* filter) override {
        // Recorded without a renderer, which marks an entry that is there for its filter alone.
        addColumn(nullptr, name, 0, {}, false, filter);
    }
    void setColumnVisible(int, bool) override {}
    void setColumnVisible(const string&, bool) override {}
    void setCategories(ICategoryListener* listener, IEnum* names) override { keep(listener), keep(names); }
    void setCategories(bool (*)(IObject*, IEnum*, const unsigned&),
                       void (*)(IObject*, IEnum*, const unsigned&), IEnum* names) override {
        keep(names);
    }
    void setMargins(const Insets&) override {}
    void setMap(IGenericMap*) override {}
    void addSource(IGenericMap*) override {}
    void setMapChooser(IMapLookup*, IEnum*) override {}
    void addMapLookup(IMapLookup*) override {}
    IGenericMap* getMap() override { return nullptr; }
    ITable* getTable() override { return nullptr; }
    void setHierarchical(bool) override {}
    void setToolbar(Toolbar*) override {}
    void addSeparator() override {}
    int addButton(IWindowProducer* producer, const string&, IIcon*) override { return keep(producer); }
    int addButton(EventListener* listener, const string&, IIcon*) override { return keep(listener); }
    int addButton(EventListener* listener, IMenu*, const string&, IIcon*) override { return keep(listener); }
    void setButtonEnabled(int, bool) override {}
    void addMenuItem(const string&, EventListener* listener, bool) override { keep(listener); }
    void addStatus(IObject*, const member&, IConvertor*, bool, int) override {}
    void setCopyHooks(ICopyHooks*) override {}
    void setPasteHooks(IPasteHooks*) override {}
    void load(IMessage*) override {}
    void save(IMessage*, unsigned) override {}

    // Holds a reference, so an object made only for the call outlives it. The new size serves as
    // the button's number: the first object kept gives 1, and categories and menu items use up
    // numbers too.
    int keep(IBase* given) {
        kept.push_back(given);
        return kept.size();
    }

    std::vector<DeclaredColumn> columns;
    std::vector<Reference<IBase>> kept;
};

} // namespace

std::vector<DeclaredColumn> columnsOf(CType& type) {
    const Reference<ColumnRecorder> pane = new ColumnRecorder;
    type.addColumns(pane);
    pane->kept.clear(); // they may hold the pane
    // The copies hold references of their own, so renderers and filters outlast the pane.
    return pane->columns;
}

DeclaredColumn columnOf(CType& type, const std::string& name) {
    for (const DeclaredColumn& column : columnsOf(type))
        if (column.name == name) return column;
    // This failure does not end the test, so the caller goes on with a column whose renderer and
    // filter are null.
    ADD_FAILURE() << "no column " << name;
    return {};
}

std::string cellText(IObject* record, const std::string& column) {
    const Reference<IColumn> renderer = columnOf(*record->getCType(), column).renderer;
    // Null stands for a missing column, which has failed the test by now, or for one that only
    // offers its filter, which has not.
    return renderer ? renderer->getText(record).c_str() : "(no such column)";
}
