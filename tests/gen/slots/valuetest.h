#pragma once

#include <functional>
#include <optional>

#include "tests/gen/gentest.h"
#include "ui/objwin/iobjectpane.h"

// Slots that hold a value, each alone in a type: from the wire into a cell and a form, and back.
namespace valuetest {

using namespace sample;

// Something that the user does in a form. A text replaces that of the first edit. Widgets are counted from
// the top, each kind by itself.
struct Deed {
    Deed(const char* text);
    Deed(std::function<void(IWindow* form)> run) : run(run) {}
    std::function<void(IWindow* form)> run;
};
Deed typeIn(unsigned edit, const char* text);
Deed tick(unsigned box = 0);
Deed pickNext(unsigned list = 0);
Deed upperButton(unsigned line = 0); // provides a value, sets it to default, or removes an element
Deed lowerButton(unsigned line = 0); // adds an element

struct Change {
    std::vector<Deed> deeds;
    Fields sent;
};

struct Filtered {
    IFilter::Operator how;
    const char* passes;
    const char* fails;
};

// A form is written as its widgets from the top, with '|' between them: an edit's text ("_": none), "(text)"
// for one that is only read, "<text>" for a drop-down list, "[x] caption", and units and separators as they
// stand.
struct Case {
    Slot& slot;
    Fields came = {};
    const char* cell = nullptr;       // null: it has no column
    const char* form = nullptr;       // null: an edit with the cell's text
    std::optional<Fields> kept = {};  // what an untouched form sends, unless that is just what came
    std::vector<Change> changes = {}; // each begins with what came
    std::vector<const char*> refused = {};
    const char* readOnlyForm = nullptr;
    const char* newForm = nullptr;
    Fields newSent = {};
    std::vector<Filtered> filters = {};
    bool completes = false; // its form stores something for every box, touched or not
};

// The router has the interfaces 1 "ether1" and 2 "wlan1".
class ValueTest : public GenTest {
protected:
    ValueTest();
    ~ValueTest() override;

    // And that no message, however wrong, harms the slot's cell, filter or form.
    void expectAsDeclared(const std::vector<Case>& cases);

    void open(IObject* record, bool readOnlyForm = false);
    void close();
    std::string shown();
    void user(const std::vector<Deed>& deeds);

    static ValueList interfaces() { return ::path(20, 0); }

    Reference<IObjectPane> pane;
    Reference<IWindow> frame;

private:
    void expectLoaded(const Case& one, CType& type);
    void expectChanges(const Case& one, CType& type);
    void expectNew(const Case& one, CType& type);
    void expectUnharmed(const Case& one, CType& type);

    Reference<IObjectMap> interfaceMap;
};

Fields anyFields(unsigned seed); // of all types, under the numbers 1 to 9, with values that nobody expects

} // namespace valuetest
