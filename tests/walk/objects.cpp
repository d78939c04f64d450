// What the walk does with the router's objects: it opens them, saves them and adds new ones.
#include "api/container/iobjectmap.h"
#include "api/owners/iobjectholder.h"
#include "gen/type/ctype.h"
#include "tests/walk/fieldchanges.h"
#include "tests/walk/walk.h"
#include "ui/table/tableview.h"
#include "wtk/edit/icombobox.h"
#include "wtk/widget/checkbox.h"
#include "wtk/widget/label.h"

using Text = std::string;

// Tables

std::vector<unsigned> Walk::rowKeys() {
    // Visits open forms and add or remove rows, so the keys are taken down first and each row is
    // looked up again by its key. Row numbers would not survive that.
    std::vector<unsigned> keys;
    for (int row = 0, count = rowCount(); row < count; ++row) keys.push_back(table()->rows.keyAt(row));
    return keys;
}

// Gives noRow when no row has this key, so callers compare with noRow before they use the result
// as a place.
int Walk::placeOfKey(unsigned key) { return table()->rows.indexOf(key); }

// While time passes between two clicks, the row may move or go.
void Walk::openRowOf(unsigned key) {
    // The key is looked up once more after this wait, as the place found before it may by then
    // belong to another row.
    if (placeOfKey(key) != noRow) avoidDoubleClick(placeOf(placeOfKey(key)));
    if (placeOfKey(key) == noRow) return;
    const Point place = placeOf(placeOfKey(key));
    testdesk::doubleClick(place.x, place.y);
    talk();
}

// Visits the rows there are, then adds one object of each kind on offer. The new ones are not in
// the list of keys that the loop runs over. A reader gets no further than the rows.
void Walk::visitTable(const Text& name) {
    if (!mayWrite) expectReadOnlyTable();
    for (unsigned key : rowKeys()) visitRow(name, key);
    if (!mayWrite || !findButton("Add")) return;
    const Texts offered = split(kinds());
    // An Add button without kinds still opens a form, so an empty list becomes a single kind with
    // an empty name.
    for (const Text& kind : offered.empty() ? Texts{""} : offered) addObject(name, kind);
}

void Walk::visitRow(const Text& name, unsigned key) {
    if (placeOfKey(key) == noRow) return; // some come and go
    // The reference keeps the object alive even if its row goes while its form is being visited.
    const Reference<IObject> object = table()->rows[placeOfKey(key)].item;
    if (std::ranges::count(visitedObjects, object)) return; // on another tab
    visitedObjects.push_back(object);
    // The second part of insert's result is true only when the type was not in the set yet. The
    // first object of a type gets the full visit, with pictures, buttons and row menu; later ones
    // only have their pages turned and their form checked.
    const bool isFirstOfItsType = visitedTypes.insert(object->getCType()).second;

    const std::vector<IWindow*> shown = frames();
    // Closing first makes this fit for repetition: checkForm and the visit to the buttons call it
    // again, whatever windows the step before has left open.
    const auto openIt = [&] {
        closeDownTo(shown);
        openRowOf(key);
    };
    if (const Reference<IWindow> form = windowOpenedBy(openIt)) {
        SCOPED_TRACE(title());
        const Text formName = name.empty() ? title() : name + " - " + title();
        if (isFirstOfItsType)
            visitPages(formName, [](const Text&) {});
        else
            for (const Text& page : split(tabs())) turnTo(page);
        if (isForm()) checkForm(openIt);
        // checkForm has pressed OK and so closed the form, which is why the buttons need it opened
        // anew.
        if (isFirstOfItsType && windowOpenedBy(openIt)) visitButtons(formName);
    }
    closeDownTo(shown);
    if (isFirstOfItsType && placeOfKey(key) != noRow) visitRowMenu(name, key);
}

// A menu's own commands are the router's to refuse, whatever they are called: those of the packages
// and of the stores.
void Walk::expectNotOffered(std::initializer_list<const char*> buttons) {
    // Uninstall and Activate serve as the marks of such a menu. With Uninstall present, Enable and
    // Disable are passed over; with Activate present, Copy is.
    const bool hasOwnSwitches = find("Uninstall"), hasOwnCopy = find("Activate");
    for (const Text button : buttons) {
        if (hasOwnSwitches && (button == "Enable" || button == "Disable")) continue;
        if (hasOwnCopy && button == "Copy") continue;
        EXPECT_FALSE(findButton(button)) << "who may only read is offered " << button;
    }
}

void Walk::expectReadOnlyTable() {
    // findButton takes a disabled button for a missing one. Rows are selected first so that a
    // button which waits for a selection can't pass unnoticed.
    table()->selectAll();
    talk();
    expectNotOffered({"Add", "Remove", "Enable", "Disable", "Comment"});
}

// Forms

MenuTest::Texts Walk::fieldNames() {
    // A label counts as a field's name only if it ends with a colon, which is cut off; a check box
    // counts with or without one. Equal names are numbered in the order they are shown, so two
    // labels "Address:" become "Address#1" and "Address#2".
    Texts names;
    std::map<Text, int> counts;
    for (IWindow* window : shownBelow(front())) {
        const bool isBox = castTo<CheckBox>(window);
        Text text = isBox || dynamic_cast<Label*>(window) ? labelOf(window) : "";
        if (text.ends_with(':'))
            text.pop_back();
        else if (!isBox)
            continue;
        if (!text.empty()) names.push_back(text + "#" + std::to_string(++counts[text]));
    }
    return names;
}

// Collects the text of each editable field under its page and numbered name, so that two readings
// of a form can be compared entry by entry. A form without tabs is read once, under an empty page
// name. The last page stays turned up afterwards.
Walk::Shown Walk::readForm() {
    Shown shown;
    const Texts pages = split(tabs());
    for (const Text& page : pages.empty() ? Texts{""} : pages) {
        if (!page.empty()) turnTo(page);
        for (const Text& field : fieldNames())
            if (isEditable(field)) shown[{page, field}] = textOf(field);
    }
    return shown;
}

// A form with nothing but passwords is the router's to permit: people may change their own.
void Walk::expectReadOnlyForm() {
    const Shown editable = readForm();
    const auto isPassword = [](const auto& entry) {
        return entry.first.second.find("Password") != Text::npos;
    };
    // all_of is true for an empty range. Without the first condition a form with nothing to edit
    // would return here, and its buttons would go unchecked.
    if (!editable.empty() && std::ranges::all_of(editable, isPassword)) return;
    expectNotOffered({"Apply", "Enable", "Disable", "Comment", "Copy", "Remove"});
    for (const auto& [field, text] : editable) ADD_FAILURE() << "who may only read can edit " << field.second;
}

// Finds the first request that would change something, or null. The result points into
// router.asked, which checkRequests empties, so it must be used before the next call of that or of
// closeDownTo.
const DemoRouter::Asked* Walk::findWrite() {
    for (const DemoRouter::Asked& request : router.asked) {
        const Section* section = router.objects.findFor(request.path, request.command);
        if (section && section->findCommand(request.command)) continue; // as for one's own password
        if (section && section->kind == Section::item && request.command == section->setCommand)
            return &request;
        for (unsigned command : {CMD_SETOBJ, CMD_ADDOBJ, CMD_REMOVEOBJ, CMD_MOVEOBJ})
            if (request.command == command) return &request;
    }
    return nullptr;
}

// Presses OK on the untouched form in front, which must close it without sending a change. Since
// the form is then gone, reopen has to bring it back for the attempt at saving.
void Walk::checkForm(const std::function<void()>& reopen) {
    // Held so that isRealized can still be asked once the window has closed.
    const Reference<IWindow> form = front();
    const bool canBeSaved = findButton("Apply");
    if (!mayWrite) expectReadOnlyForm();
    // Empties the list of requests, so that findWrite sees only what OK sends.
    checkRequests();
    press("OK");
    EXPECT_FALSE(findWrite()) << "OK has sent something, though nothing was changed";
    if (!mayWrite && box().find("not permitted") != Text::npos) return; // it stands for a command
    EXPECT_EQ(box(), "");
    EXPECT_FALSE(form->isRealized()) << "OK has not closed it";
    if (canBeSaved && mayWrite && windowOpenedBy(reopen)) checkSavingOneField();
}

static bool isWord(const Text& text) {
    return !text.empty() && std::islower(text[0]) && text.find_first_of(":/. ") == Text::npos;
}

// The first field that takes text, or else the first of any kind. A word gets one more letter;
// all else is entered again as it was, which counts as a change too.
bool Walk::editOneField(Text& typed) {
    const Texts pages = split(tabs());
    // The first round goes through all pages for text, and only the second settles for a check box
    // or a list. Otherwise a box on the first page would win over a text field on the second.
    for (const bool wantsText : {true, false})
        for (const Text& page : pages.empty() ? Texts{""} : pages) {
            if (!page.empty()) turnTo(page);
            for (IWindow* widget : shownBelow(front())) {
                if (!widget->isEnabled() || (table() && widget->getHandle() == table()->getHandle()))
                    continue;
                auto* edit = castTo<ITextEdit>(widget);
                auto* checkBox = castTo<CheckBox>(widget);
                if (wantsText && edit && edit->isEditable() && !edit->getText().empty()) {
                    const Text text = edit->getText().c_str();
                    edit->requestFocus();
                    edit->setSelection(text.size(), text.size());
                    testdesk::type("x");
                    if (isWord(text))
                        typed = text + "x";
                    else
                        testdesk::stroke(VK_BACK);
                    return true;
                }
                if (!wantsText && checkBox && checkBox->isEditable()) {
                    // Switching twice ends at the value it began with, yet the form has seen a
                    // change.
                    for (int times = 0; times < 2; ++times) checkBox->setChecked(!checkBox->isChecked());
                    return true;
                }
                unsigned value;
                if (auto* combo = castTo<IComboBox>(widget); !wantsText && combo && combo->getValue(&value)) {
                    combo->setValue(value);
                    return true;
                }
            }
        }
    return false;
}

// As the clock does, which the client can only send as it was a moment ago.
static bool movesByItself(Section& section, unsigned id, const nv::message& sent, unsigned tag) {
    // Puts what was sent into the section and reads it back. If the field then differs from what
    // was sent, the router moves it by itself and the client is not to blame. The caller passes a
    // copy, so the router's own objects stay as they are.
    ObjectState saved = section.get(id);
    saved.fields.merge(sent);
    section.put(id, saved);
    return std::ranges::count(findChangedFields(sent, section.get(id).fields), tag, &FieldChange::tag);
}

static CType* typeOf(const DemoRouter::Asked& write) {
    // A write to a list names its object by the id in the message, while other writes concern the
    // one object that a holder keeps at the path. Null means that neither knows an object, and
    // withDefaults then leaves the sample alone.
    Path path = write.path;
    path.push_back(noID);
    IObject* object = nullptr;
    if (IObjectMap* map = getObjectMap(path.begin()); map && write.command == CMD_SETOBJ)
        object = map->find(write.message.getU32(STD_ID));
    else if (IObjectHolder* holder = getObjectHolder(path.begin()))
        object = holder->getObject();
    return object ? object->getCType() : nullptr;
}

// For a field that the sample lacks the client may only send its default, unless that is drawn at random.
static nv::message withDefaults(const nv::message& sample, CType* type) {
    if (!type) return sample;
    nv::message all, again;
    // Two new objects are filled from the same sample and packed again. A field in which the two
    // results differ was drawn at random, so it is dropped and can't be mistaken for a fixed
    // default.
    for (nv::message* fields : {&all, &again}) {
        const Reference<IObject> fresh = type->create();
        fresh->unpack(sample);
        fresh->pack(*fields);
    }
    for (const FieldChange& random : findChangedFields(all, again)) all.eraseField(random.tag);
    all.merge(sample);
    return all;
}

void Walk::checkSavingOneField() {
    // This copy is what the old state is read from further down, when the router already holds the
    // saved one.
    Objects before = router.objects;
    Text typed;
    if (!editOneField(typed)) return;
    const Reference<IWindow> edit = IWindow::getFocusWindow();
    checkRequests();
    press("Apply");
    if (findMessageBox() && !typed.empty()) { // the field takes only certain words
        dismissBoxes();
        edit->requestFocus();
        // The extra letter is taken off again: of "adminx" the first five letters are typed. The
        // exchange also empties typed, so from here on no change is excused as the typed one.
        typeOver(std::exchange(typed, {}).substr(0, edit->getText().size() - 1));
        // Forgets what the refused attempt asked, so that findWrite below finds only the second
        // one.
        checkRequests();
        press("Apply");
    }
    EXPECT_EQ(box(), "") << "it can't be saved as it came";
    const DemoRouter::Asked* write = findWrite();
    if (!write || write->error) return;

    const nv::message sent = write->message;
    // Only a write to a list carries an id. For a single item the fixed itemID stands in.
    const unsigned id = write->command == CMD_SETOBJ ? sent.getU32(STD_ID) : itemID;
    Section& copy = *before.findFor(write->path, write->command);
    const ObjectState was = copy.get(id, router.getUptime());
    // What was stored, with defaults added, is compared with what was sent. Two differences are
    // allowed: a text that ends in "=" and the typed word, and a field that the router moves by
    // itself.
    for (const FieldChange& change : findChangedFields(withDefaults(was.fields, typeOf(*write)), sent)) {
        const bool isTheTypedOne = !typed.empty() && change.after.ends_with("=" + typed);
        EXPECT_TRUE(isTheTypedOne || movesByItself(copy, id, sent, change.tag))
            << "saving has changed " << change.before << " to " << change.after;
    }
    // Puts the old state back, so that later visits meet the router as it was before the save.
    router.change(*router.objects.findFor(write->path, write->command), id, was);
}

// New objects

// Presses the button until no field is refused any more. One that is gets some usual texts to choose from.
bool Walk::fillUntilAccepted(const Text& button, std::map<Text, unsigned>& tries) {
    static const Texts usual{"192.0.2.77", "walk", "100", "02:00:00:00:00:77", "2001:db8::77", "00:01:00"};
    const Text refusal = "Wrong ";
    // Each refused field gets the next usual text, counted in tries, and the button is pressed
    // again. The loop ends with false when the router objects for another reason, when the field
    // isn't shown, when all six texts are used up, or when its list takes no typed text.
    while (true) {
        press(button);
        // Takes the field's name from between "Wrong " and the first bar: a box that reads "Wrong
        // Gateway|" and more gives "Gateway".
        const Text said = box(), field = said.substr(0, said.find('|')).erase(0, refusal.size());
        dismissBoxes();
        if (!said.starts_with(refusal)) return said.empty(); // or the router has its reasons
        EXPECT_TRUE(hasField(field)) << "the refusal names no field that is shown: " << said;
        if (!hasField(field) || tries[field] == usual.size()) return false;
        auto* combo = castTo<IComboBox>(provideEditor(field, 0));
        if (!provideEditor(field, 0) || (combo && !combo->getTextEdit())) return false;
        enter(field, usual[tries[field]++]);
    }
}

void Walk::addObject(const Text& name, const Text& kind) {
    SCOPED_TRACE("new " + kind);
    const std::vector<IWindow*> shown = frames();
    const Reference<IWindow> form = windowOpenedBy([&] { add(kind); });
    ASSERT_TRUE(form) << "Add opens no form";
    const Text formName = (name.empty() ? "" : name + " - ") + (kind.empty() ? "New" : "New " + kind);
    visitPages(formName, [this](const Text&) { checkEnterKey(); });
    // Read before anything is filled in, as this is what the stored object is compared with at the
    // end.
    const Shown offered = readForm();
    Objects before = router.objects;
    checkRequests();

    std::map<Text, unsigned> filled;
    const bool accepted = fillUntilAccepted("OK", filled);
    const DemoRouter::Asked* write = findWrite();
    EXPECT_TRUE(!accepted || write) << "nothing was sent";
    Section* section = accepted && write ? router.objects.findFor(write->path, write->command) : nullptr;
    // The copy was made before the router gave out an id, so asking it for a new one should yield
    // the id that the router has just used. This has to happen before closeDownTo, whose
    // checkRequests empties the list that write points into.
    const unsigned id = section ? before.findFor(write->path, write->command)->newID() : noID;
    closeDownTo(shown);
    if (!section) return;

    EXPECT_NE(placeOfKey(id), noRow) << "the table doesn't show it";
    if (windowOpenedBy([&] { openRowOf(id); })) {
        const Shown stored = readForm();
        for (const auto& [field, text] : offered) {
            // The fields of a form are numbered and those in filled are not, so "Address#1" is
            // looked up as "Address". Filled fields differ from the offer by intent and are
            // skipped, as are empty ones and those the stored form doesn't show.
            const bool wasFilled = filled.count(field.second.substr(0, field.second.rfind('#')));
            if (text.empty() || wasFilled || !stored.count(field)) continue;
            EXPECT_EQ(stored.at(field), text) << field.second << " is not what the new form has shown";
        }
    }
    closeDownTo(shown);
    // Before the form was accepted this id had no state, so an empty one is handed back, as
    // checkSavingOneField hands back the old one.
    router.change(*section, id, {});
    talk();
}
