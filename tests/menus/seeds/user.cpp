/*
 * Plays a user who does one random thing per turn in the windows of a menu, and checks what these
 * show. A turn begins in act(), which answers an open box first and otherwise goes on to the
 * toolbar, the table, a form or a comment. Where a deed is to send something, the books hear of it
 * before the button is pressed, so that they can account for what follows. lookAtForm(),
 * lookAtRow() and seeWindows() then ask the books and the chronicle whether a shown value, a lost
 * edit or a closed window has an explanation. A deed that the program may answer with a question
 * is remembered in asked and askedFor until answerBox() settles it, and a copy in copied until its
 * form appears.
 */
#include "tests/menus/seeds/user.h"

#include "app/mainwindow.h"
#include "ui/table/tableview.h"
#include "wtk/bars/toolbarbutton.h"
#include "wtk/window/straykeys.h"

using namespace things;

// "Add" and "Copy" are used only while the chronicle knows of fewer objects than this.
static constexpr unsigned mostObjects = 6;

// Fields that are grey, in a closed section or on a hidden page, unless another field has this value.
static const std::map<Text, std::pair<Text, Text>> switchOf = {{"Port", {"Limited", "yes"}},
                                                               {"Weight", {"Extra", "yes"}},
                                                               {"Prefix", {"Action", "jump"}},
                                                               {"Target", {"Action", "jump"}},
                                                               {"Rate", {"Action", "limit"}}};

// The form has to hold the switching field, as at() throws otherwise. With "Action" at "jump",
// "Prefix" is on and "Rate" is off; a field that isn't in the table is always on.
static bool isOn(const Text& field, const Values& form) {
    const auto found = switchOf.find(field);
    return found == switchOf.end() || form.at(found->second.first) == found->second.second;
}

void User::act() {
    // Counted before anything else, so that what this turn records, such as removedIn, bears its
    // number.
    ++books.turn;
    if (findMessageBox()) return answerBox();
    if (dice.oneIn(40)) return pressInToolbar("Undo");
    if (dice.oneIn(errandsRun)) return runErrand();
    if (leaves && dice.oneIn(12)) return closeAll();
    // Past this line a list has its table open, because without one the turn goes into opening it.
    // addRow() counts on that.
    if (menu->isList && (!tableWindow || dice.oneIn(3))) return workInTable();
    if (!favourite && !dice.oneIn(4)) return addRow();
    Thing* const thing = chooseThing();
    // Nothing to choose means a table without rows and no other window open.
    if (!thing) return workInTable();
    if (thing->commentEditor && dice.oneIn(2)) return saveComment(*thing);
    thing->form ? workInForm(*thing) : openForm(*thing);
}

// The one on which he mostly works, or another one that he can see. One that he has just added may have its
// row before the answer to the add.
Thing* User::chooseThing() {
    std::vector<Thing*> seen;
    if (tableWindow)
        for (const unsigned id : listRows()) seen.push_back(&books.find(id));
    // The row with the highest ID is taken for that of the thing being added.
    if (favourite && favourite->isBeingAdded() && !seen.empty() && dice.oneIn(2))
        return *std::ranges::max_element(seen, {}, &Thing::id);
    // A thing with both a row and an open window is in the list twice and so is drawn more often.
    for (Thing& thing : books.things)
        if (thing.form || thing.commentEditor || !menu->isList) seen.push_back(&thing);
    // The favourite wins four times out of five, but only if he can see it.
    if (std::ranges::count(seen, favourite) && !dice.oneIn(5)) return favourite;
    return seen.empty() ? nullptr : dice.pick(seen);
}

// Windows

void User::bringToFront(IWindow* frame) {
    if (front() != frame) frame->requestFocus();
    talk(); // a list that has just got rows lays itself out
}

bool User::isWatching() {
    return tableWindow || std::ranges::any_of(books.things, [](const Thing& thing) {
               return thing.form || thing.commentEditor;
           });
}

// A list that nobody has looked at, or whose subscription was refused, has to catch up before it sends a
// save.
void User::openWindow(const std::function<void()>& deed) {
    // This has to be asked before the deed, since the window that it opens would itself count as
    // watching. A menu with notifications follows the router without any window, so there only a
    // refused subscription matters.
    if (menu->isNotified ? books.isSubscriptionRefused : !isWatching()) chronicle.expectNews();
    deed();
}

void User::openTable() {
    if (tableWindow) {
        bringToFront(tableWindow);
        // Forgotten before openWindow() is called, so that a table being reopened doesn't count as
        // one that he has been watching.
        tableWindow = nullptr;
        close();
    }
    story.note("opens the table");
    // A new table starts without a filter, and passesFilter() has to know.
    isFiltered = false;
    openWindow([this] { open(group, menu->name); });
    tableWindow = front();
}

void User::closeAll() {
    story.note("closes all windows");
    // close() names no window, so the one that is meant has to be in front. The reference is
    // cleared first, or seeWindows() would report a window that has closed by itself.
    const auto closeOne = [this](Reference<IWindow>& window) {
        if (!window) return;
        bringToFront(window);
        window = nullptr;
        close();
    };
    for (Thing& thing : books.things) {
        closeOne(thing.form);
        closeOne(thing.commentEditor);
        thing.edits.clear();
    }
    closeOne(tableWindow);
    // A new thing whose add was never sent existed only in its form and ends with it. One that is
    // being added stays, as its answer is still to come.
    const auto isDropped = [](const Thing& thing) { return thing.isNew() && !thing.isBeingAdded(); };
    // The favourite points into books.things, so it has to be dropped before its thing is erased
    // below.
    if (favourite && isDropped(*favourite)) favourite = nullptr;
    copied = nullptr;
    std::erase_if(books.things, isDropped);
}

void User::seeWindows() {
    for (Thing& thing : books.things) {
        // Only a removal since the window opened explains why it closed; an earlier one doesn't.
        const bool isRemoved = chronicle.wasRemoved(thing.id, thing.openedAt);
        if (thing.commentEditor && !thing.commentEditor->isRealized()) {
            story.note(thing.name() + "the comment editor has closed");
            thing.commentEditor = nullptr;
            if (!isRemoved && !books.isAnsweredLate(thing.id))
                books.fail(thing, "the comment editor has closed by itself");
        }
        if (!thing.form || thing.form->isRealized()) continue;
        story.note(thing.name() + "the form has closed");
        thing.form = nullptr;
        // edit() waits for a while after this moment. After OK the closing was expected, so no
        // time is noted.
        if (!thing.pressedOK) goneAt = monotonicMilliseconds();
        if (!thing.pressedOK && !isRemoved && !books.isAnsweredLate(thing.id))
            books.fail(thing, "the form has closed by itself");
        // The edits are laid over the values held before any of them is judged, because one may
        // switch off another: an edited "Rate" may go without a word if "Action" is now "jump".
        Values form = chronicle.held(thing.id);
        for (const auto& [field, edit] : thing.edits) form[field] = edit.value;
        // An edit is missed only if it was still to be kept, its field was on, and the router
        // isn't known to have the value. The exchange empties thing.edits for good, so the loss is
        // reported once.
        for (const auto& [field, edit] : std::exchange(thing.edits, {}))
            if (!edit.mayGo && isOn(field, form) && !books.mayShow(thing, field, edit.value))
                books.fail(thing, "an edit has gone with the form: " + field + "=" + edit.value);
    }
    if (copied) takeCopy();
}

// Forms

bool User::isOffered(const Text& field) {
    // "Port" is there even when it is grey, so it has to be editable. The header of the section
    // "Extra" can be used at any time; other fields count as offered if the form has them.
    return field == "Port" ? isEditable(field) : field == "Extra" || hasField(field);
}

Text User::read(const Text& field) {
    // The section has no text of its own. It is open, and so "yes", when the field inside it can
    // be found.
    return field != "Extra" ? textOf(field) : hasField("Weight") ? "yes" : "no";
}

// True if he has edited the field on which this one depends: an edited "Action" makes it true for
// "Prefix", "Target" and "Rate". What they show then isn't held against the router.
bool User::isSwitched(const Thing& thing, const Text& field) {
    const auto found = switchOf.find(field);
    return found != switchOf.end() && thing.edits.contains(found->second.first);
}

// While "Weight" is edited, the section may be open although the router has it closed, so its
// state proves nothing.
bool User::isKeptOpen(const Thing& thing, const Text& section) {
    return section == "Extra" && thing.edits.contains("Weight");
}

// Checks two things for each field on offer: that his edit is still there, and that a field
// without one shows a value which the books can account for. As it also forgets edits that have
// gone, it has to run before the edits are used for a save.
void User::lookAtForm(Thing& thing) {
    // What the filter hides is fetched again before it is shown.
    const bool isFollowed = books.isTold && (thing.isNew() || passesFilter(thing.id));
    const auto expectNews = [&](const Text& field, const Text& shown) {
        if (!isFollowed || books.mayShow(thing, field, shown)) return;
        story.note("\t   it had" + chronicle.printPast(thing.id, field));
        books.fail(thing, "the form shows something old: " + field + "=" + shown);
    };
    for (const Text field : editable) {
        if (!isOffered(field)) continue;
        const Text shown = read(field);
        // An edit that the form no longer shows is forgotten either way, but it is a failure only
        // if it wasn't allowed to go. The field is then checked like one that was never edited.
        if (const auto edit = thing.edits.find(field); edit != thing.edits.end()) {
            if (shown == edit->second.value) continue;
            if (!edit->second.mayGo)
                books.fail(thing, "an edit is taken away: " + field + " shows " + shown + ", not " +
                                      edit->second.value);
            thing.edits.erase(edit);
        }
        // The router never tells a "Key", so there is nothing to compare it with.
        if (field != Text("Key") && !isKeptOpen(thing, field) && !isSwitched(thing, field))
            expectNews(field, shown);
        // Insert keeps the first value seen. edit() compares with it when the books can't tell
        // whether an edit has come back to where it began.
        if (thing.isNew() || !books.isTold) thing.initial.insert({field, shown});
    }
    for (const Text field : routersOwn)
        if (!thing.isNew() && chronicle.shownOf(thing.id) && hasField(field))
            expectNews(field, textOf(field));
}

void User::openForm(Thing& thing) {
    if (menu->isList) {
        if (!tableWindow) return openTable();
        bringToFront(tableWindow);
        // The row may have been removed, or the filter may hide it.
        if (rowOf(thing.id) < 0) return;
    }
    story.note(thing.name() + "opens the form");
    openWindow([&] { menu->isList ? openRow(rowOf(thing.id)) : open(group, menu->name); });
    enterForm(thing);
}

void User::enterForm(Thing& thing) {
    // If the comment editor is open already, its time stays, so that a removal since then still
    // explains why either window closes. The time is at least 1, also when the chronicle has shown
    // nothing of the thing yet.
    if (!thing.commentEditor) thing.openedAt = std::max(1u, chronicle.shownOf(thing.id));
    thing.form = front();
    thing.pressedOK = false;
    thing.edits.clear();
    // Edits and first values of an earlier form have to go before lookAtForm(), which would
    // compare the new form with them and wouldn't replace them.
    thing.initial.clear();
    lookAtForm(thing);
}

// Until the router has told an item's values, nobody can change them.
static bool isAwaited(IWindow* form) {
    return std::ranges::any_of(shownBelow(form), [](IWindow* window) { return window->findUnready(); });
}

void User::workInForm(Thing& thing) {
    bringToFront(thing.form);
    if (isAwaited(thing.form)) return;
    if (!find("Apply")) return leave(thing, "OK"); // when it opened, the router had yet to say what he may do
    lookAtForm(thing);
    if (thing.isNew() && dice.oneIn(3)) return apply(thing, dice.pick({"Apply", "OK"}));
    // The deeds are ordered so that a smaller range leaves out what a menu lacks. An item without
    // marks draws below 19 and gets no further than "Cancel"; with marks it can also be switched
    // and commented; only a list reaches "Copy" and "Remove".
    const unsigned deed = dice.below(menu->isList ? 28 : menu->hasMarks ? 24 : 19);
    if (errandsRun && !menu->isList && dice.oneIn(8)) return chooseAtOnce(thing);
    if (deed < 11) return edit(thing);
    if (deed < 17) return apply(thing, "Apply");
    if (deed < 18) return apply(thing, "OK");
    if (deed < 19) return leave(thing, "Cancel");
    if (deed < 22) return switchInForm(thing);
    if (deed < 24) return writeComment(thing);
    if (deed < 27) return copy(thing);
    leave(thing, "Remove");
}

void User::edit(Thing& thing) {
    const Text field = dice.pick(fields);
    if (!isOffered(field)) return;
    if (monotonicMilliseconds() < goneAt + keyboardRest) return; // what he types still belongs to that window
    const Text before = read(field), wanted = anotherValue(field, before);
    if (field == "Limited") {
        press(field);
    } else if (field == "Extra") {
        toggleSection(field);
    } else if (field == "Action" || wanted == "auto") {
        // "auto" is an entry to choose in "Mode", while its other values are numbers to be typed.
        choose(field, wanted);
    } else if (wanted.empty() || (field == "Servers" && dice.oneIn(3))) {
        if (before.empty()) return;
        unset(field);
    } else {
        // For "Servers" this is the place to type at. With "4, 5" it is 0, 1 or 2, the last being
        // one past the end.
        enter(field, wanted, field == "Servers" ? dice.below(split(before).size() + 1) : 0);
    }
    // The form is read again instead of keeping what was wanted, because for "Servers" just one
    // number of the whole list was typed.
    thing.edits[field] = {read(field), ++lastEdit};
    // An edit that ends where it began is none.
    const Text now = read(field);
    // For a new thing each edit counts. Otherwise the edit may go if the books say that the router
    // may have this value, or, when they can't tell, if it is what the form showed at first.
    thing.edits[field].mayGo =
        !thing.isNew() && (books.isTold ? books.mayShow(thing, field, now) : now == thing.initial[field]);
    story.note(thing.name() + "edits " + field + ": " + thing.edits[field].value);
}

// What a save of the form is to carry. A field that his own edit has switched off may be cleared.
Change User::readForm(Thing& thing) {
    // Once its add is on the way, a new thing is saved like an existing one, with just its edits.
    const bool isAdd = thing.isNew() && !thing.isBeingAdded();
    Change change{.lastEdit = lastEdit, .isNeeded = isAdd};
    Values form;
    // All fields are read before any is judged, since isOn() needs the switching field, wherever
    // it stands in the list.
    for (const Text field : editable) form[field] = field == "Limited" || isOffered(field) ? read(field) : "";
    for (const Text field : editable) {
        const auto edit = thing.edits.find(field);
        const bool isEdited = edit != thing.edits.end();
        // If he has changed "Action" from "jump" to "limit", the new action is meant. "Prefix" and
        // "Target" are now off and left open because of that edit, and so is "Rate", which has
        // come on without an edit of its own.
        if (!isOn(field, form)) {
            if (isAdd || isEdited || thing.edits.contains(switchOf.at(field).first))
                change.open.insert(field);
            if (isEdited) edit->second.mayGo = true;
        } else if (isAdd || (isEdited && !edit->second.mayGo)) {
            // What the router has, or is on its way to it, needn't go out again.
            const bool isSaved = !isAdd && books.mayShow(thing, field, form[field]);
            // A value that the router may have already is both meant and open: the save may carry
            // it or leave it out, but if it does carry it, it is this one.
            change.meant[field] = form[field];
            if (isSaved || form[field] == "0.0.0.0") change.open.insert(field); // an add may leave that out
            // One field that isn't saved yet is enough to make the save necessary.
            change.isNeeded |= !isSaved;
        } else if (isEdited || isSwitched(thing, field)) {
            change.open.insert(field);
        }
    }
    // The section may be open just because of the edited "Weight", so its state may be sent or
    // not.
    if (isKeptOpen(thing, "Extra")) change.open.insert("Extra");
    if (!isAdd) return change;
    change.open.insert("Disabled");
    if (thing.copyOf || thing.comment.empty())
        change.open.insert("Comment"); // a copy takes that of its original along
    else
        change.meant["Comment"] = thing.comment;
    return change;
}

void User::apply(Thing& thing, const Text& button) {
    story.note(thing.name() + button);
    // Stays set until enterForm() clears it, so that seeWindows() takes the closing of the form as
    // wanted, however late it comes.
    thing.pressedOK |= button == "OK";
    // An edit lasts until the answer to the last save that carries it, so there may be something to save
    // again.
    if (thing.isNew() || !thing.edits.empty() || !thing.unanswered.empty())
        books.change(thing, readForm(thing));
    // Set just while the button is pressed, as answerCommitQuestion() does for its "Yes".
    books.adding = thing.isNew() ? &thing : nullptr;
    press(button);
    books.adding = nullptr;
}

void User::leave(Thing& thing, const Text& button) {
    story.note(thing.name() + button);
    // He closes the form himself, so it has to be forgotten before the button is pressed;
    // seeWindows() would otherwise look for a reason.
    thing.form = nullptr;
    thing.edits.clear();
    if (button == "Remove" && thing.isNew()) { // all but the add itself ends with it
        thing.isUnwanted = true;
        thing.removedIn = books.turn;
        // If nothing is unanswered, the first change that waits is the add itself, and the loop
        // starts behind it at 1. If something is, the add is out already, and the loop starts at 0
        // and gives up all that waits.
        for (unsigned i = thing.unanswered.empty(); i < thing.waiting.size(); ++i) thing.waiting[i].giveUp();
    }
    press(button);
}

void User::switchInForm(Thing& thing) {
    // The button tells the present state: "Disable" is there while the thing is enabled.
    const Text button = find("Disable") ? "Disable" : "Enable";
    story.note(thing.name() + button + " in the form");
    asked = &thing;
    // With edits in the form he is asked first, perhaps only once the router has told the settings. What is
    // on its way already isn't sent again.
    const Text wanted = button == "Disable" ? "yes" : "no";
    // Kept even if the books aren't told below, as the question about the edits may follow and
    // answerCommitQuestion() needs to know what was asked for. The number of the deed lets
    // callOff() find it among the waiting changes.
    askedFor = {.meant = {{"Disabled", wanted}},
                .deed = ++lastDeed,
                .isNeeded = thing.edits.empty() && books.mustSave(thing, "Disabled", wanted)};
    // A new thing that was never sent has nothing at the router that could be switched.
    if (!thing.isNew() || thing.isBeingAdded()) books.change(thing, askedFor);
    press(button);
}

void User::copy(Thing& thing) {
    // Unlike addRow(), this allows one other new thing at the same time, for instance the one
    // being copied.
    if (std::ranges::count_if(books.things, &Thing::isNew) > 1 || chronicle.ids().size() >= mostObjects)
        return;
    if (!find("Copy")->isEnabled()) return; // as "Add"
    story.note(thing.name() + "Copy");
    // Set before the button is pressed, since the copy or a question may come at once. Until
    // takeCopy() succeeds, copied remains and seeWindows() tries again.
    asked = copied = &thing;
    askedFor = {.deed = ++lastDeed, .isNeeded = false};
    press("Copy");
    takeCopy();
}

// The copy opens once the edits before it are on their way, if he commits them.
void User::takeCopy() {
    // The copy is recognized by elimination: a front window that is no box, table, key form or
    // known form or comment editor has to be it. Otherwise nothing changes and copied waits for
    // the next try.
    const auto isKnown = [frame = front()](const Thing& thing) {
        return thing.form == frame || thing.commentEditor == frame;
    };
    if (findMessageBox() || front() == tableWindow || front() == keyForm ||
        std::ranges::any_of(books.things, isKnown))
        return;
    Thing& copy = books.enterNew();
    // Clearing copied here makes sure that one press of "Copy" gives one new thing.
    copy.copyOf = std::exchange(copied, nullptr)->id;
    story.note("new is a copy");
    enterForm(copy);
}

// The table

std::vector<unsigned> User::listRows() {
    // The table has to be open. The view catches up first, or the IDs could be those of rows from
    // before the last change.
    TableView& view = *shownBelow<TableView>(tableWindow)[0];
    view.catchUp();
    std::vector<unsigned> ids;
    for (int row = 0; row < view.rows.size(); ++row) ids.push_back(view.rows.keyAt(row));
    return ids;
}

// Gives -1 for a thing without a row, be it removed or hidden by the filter.
int User::rowOf(unsigned id) {
    const std::vector<unsigned> all = listRows();
    const auto found = std::ranges::find(all, id);
    return found == all.end() ? -1 : found - all.begin();
}

// There has to be at least one row, which the callers check before. The favourite is taken three
// times out of four if it has a row.
int User::chooseRow() {
    const int row = favourite ? rowOf(favourite->id) : -1;
    return row >= 0 && !dice.oneIn(4) ? row : int(dice.below(rowCount()));
}

void User::workInTable() {
    if (!tableWindow) return openTable();
    bringToFront(tableWindow);
    // A deed that isn't possible falls through to the next test that fits. In an unordered list
    // with neither filter nor changes of rows, 2 to 9 all write a comment.
    const unsigned deed = dice.below(16);
    if (deed == 0) return openTable();
    // After a refused fetch the table is empty and most deeds have nothing to work on, so he
    // always fetches again.
    if (deed == 1 || (!rowCount() && books.isListRefused)) {
        story.note("F5");
        table()->requestFocus();
        return testdesk::stroke(VK_F5);
    }
    if (deed == 2 && changesRows) return addRow();
    if (deed < 5 && usesFilter) return toggleFilter();
    if (!rowCount()) return;
    if (deed < 8 && menu->isOrdered) return drag();
    if (deed < 10) {
        const int row = dice.below(rowCount());
        // The row has to be selected first, since "Comment" in the table applies to the selection.
        select(row);
        return writeComment(books.find(listRows()[row]));
    }
    changeSome(deed == 10 && changesRows ? "Remove" : dice.pick({"Enable", "Disable"}));
}

void User::addRow() {
    bringToFront(tableWindow);
    // Only one new thing at a time, apart from copies.
    if (std::ranges::any_of(books.things, &Thing::isNew) || chronicle.ids().size() >= mostObjects) return;
    if (!find("Add")->isEnabled()) return; // the router has yet to say what he may do
    story.note("Add");
    add();
    Thing& thing = books.enterNew();
    if (!favourite) favourite = &thing;
    enterForm(thing);
}

// One to three rows at once
void User::changeSome(const Text& button) {
    // A set, so that a row drawn twice is clicked once; a second click with Ctrl would take it out
    // of the selection again.
    std::set<int> rows{chooseRow()};
    for (int left = dice.pick({0, 0, 1, 2}); left > 0; --left) rows.insert(dice.below(rowCount()));
    std::vector<Thing*> selected;
    for (const int row : rows) {
        // The first click is a plain one and replaces the old selection; the others add to it with
        // Ctrl.
        select(row, selected.empty() ? 0 : VK_CONTROL);
        selected.push_back(&books.find(listRows()[row]));
        story.note(selected.back()->name() + button + " in the table");
        lookAtRow(*selected.back());
    }
    // Asked before the books are told anything, as a grey button sends nothing.
    if (!find(button)->isEnabled()) return;
    const Text wanted = button == "Disable" ? "yes" : "no";
    for (Thing* thing : selected)
        if (button == "Run")
            books.ask(errandOf(button), thing->id);
        else if (button != "Remove")
            books.change(*thing, {.meant = {{"Disabled", wanted}},
                                  .isNeeded = books.mustSave(*thing, "Disabled", wanted)});
    press(button);
}

void User::lookAtRow(const Thing& thing) {
    const bool isTold = chronicle.shownOf(thing.id);
    // "Hits" is compared only once the router has told something of the thing.
    for (const Text field : {"Name", "Access", "Size", "Hits", "Comment"})
        if (const Text shown = cell(rowOf(thing.id), field);
            (field != "Hits" || isTold) && !books.mayShow(thing, field, shown))
            books.fail(thing, "the table shows something old: " + field + "=" + shown);
}

void User::drag() {
    // The target is an existing row, so no row is ever dropped behind the last.
    const int row = chooseRow(), before = dice.below(rowCount());
    if (row == before) return;
    story.note("drags row " + std::to_string(row) + " before " + std::to_string(before));
    books.find(listRows()[row]).isDragged = true;
    dragRow(row, before);
}

void User::toggleFilter() {
    if (menu->isOrdered) return; // there the places of hidden rows are unknown; no real menu has it
    isFiltered = !isFiltered;
    story.note(isFiltered ? "filters by 1.0.0.0/8" : "filters no more");
    if (isFiltered && table()->isFilterBarVisible()) press("Filter"); // a refused fetch opens the bar
    press("Filter");
    if (!isFiltered) return;
    testdesk::type("1.0.0.0/8"); // for "Access", which the filter bar offers first
    testdesk::stroke(VK_RETURN);
    talk();
}

bool User::passesFilter(unsigned id) {
    return !isFiltered || chronicle.held(id).at("Access").starts_with("1.");
}

// Errands

void User::runErrand() {
    // The key form may have closed since the last turn, and finishKey() needs a living one.
    if (keyForm && !keyForm->isRealized()) keyForm = nullptr;
    // An item draws below 4 and so never gets to the key form, which only lists have.
    switch (dice.below(menu->isList ? 6 : 4)) {
    case 0:
        return pressInToolbar("Undo");
    case 1:
        return pressInToolbar("Redo");
    case 2:
    case 3:
        return run();
    default:
        return keyForm && !dice.oneIn(3) ? finishKey() : changeKey();
    }
}

void User::pressInToolbar(const Text& name) {
    story.note(name);
    books.ask(errandOf(name));
    for (ToolbarButton* button : shownBelow<ToolbarButton>(getMainWindow()))
        if (labelOf(button) == name) return click(button);
    ADD_FAILURE() << "there is no " << name;
}

// From the form in front, or else for some rows
void User::run() {
    // Only a form in front counts, because the button is looked for in the front window. A new
    // thing that was never sent is no object yet, so the books aren't told of its run.
    for (Thing& thing : books.things) {
        if (!thing.form || thing.form != front()) continue;
        story.note(thing.name() + "Run in the form");
        if (!thing.isNew() || thing.isBeingAdded()) books.askAbout(errandOf("Run"), thing);
        return press("Run");
    }
    if (!tableWindow) return;
    bringToFront(tableWindow);
    if (rowCount()) changeSome("Run");
}

// All things share one form for a new key.
void User::changeKey() {
    if (!tableWindow) return;
    bringToFront(tableWindow);
    if (!rowCount()) return;
    const int row = chooseRow();
    // Remembered along with typedKey, since the form may stay open and be finished in a later
    // turn, when another row is selected.
    keyOf = listRows()[row];
    story.note("#" + std::to_string(keyOf) + " Key...");
    select(row);
    chooseFromRowMenu(row, "Key...");
    keyForm = front();
    // A form just opened has to be empty, even if a key was typed into it for another row before.
    typedKey.clear();
    if (dice.oneIn(2)) finishKey();
}

void User::finishKey() {
    bringToFront(keyForm);
    // Since all rows share the form, a key left over from another one would show here. If an
    // earlier OK has left the form open, the key typed then is expected.
    if (const Text shown = textOf("New Key"); shown != typedKey)
        story.fail("the form for the key of #" + std::to_string(keyOf) + " shows " + shown);
    if (dice.oneIn(4)) {
        story.note("Cancel");
        press("Cancel");
        return;
    }
    typedKey = std::to_string(newNumber());
    story.note("OK for the key " + typedKey);
    enter("New Key", typedKey);
    books.ask(errandOf("New Key"), keyOf, typedKey);
    press("OK");
}

// Acts at once, also with edits in the form
void User::chooseAtOnce(Thing& thing) {
    const Text wanted = std::to_string(dice.below(8));
    // To choose what is shown already would change nothing, so the books must not wait for a save.
    if (wanted == textOf(sentAtOnce)) return;
    story.note(thing.name() + "chooses " + sentAtOnce + ": " + wanted);
    books.change(thing, {.meant = {{sentAtOnce, wanted}}, .isSentAtOnce = true});
    choose(sentAtOnce, wanted);
}

// Comments

void User::writeComment(Thing& thing) {
    // The caller has selected the thing's row or brought its form to the front. The text is
    // remembered, because saveComment() comes in a later turn.
    if (thing.commentEditor) return;
    thing.typedComment = std::to_string(newNumber());
    story.note(thing.name() + "writes the comment " + thing.typedComment);
    press("Comment");
    // The counterpart of the test in enterForm(): the first of the two windows sets the time.
    if (!thing.form) thing.openedAt = std::max(1u, chronicle.shownOf(thing.id));
    thing.commentEditor = front();
    typeOver(thing.typedComment);
}

void User::saveComment(Thing& thing) {
    story.note(thing.name() + "OK for the comment");
    bringToFront(std::exchange(thing.commentEditor, nullptr));
    // The comment of a thing that was never sent has no object to go to. It is kept in the thing,
    // and readForm() puts it into the add.
    if (!thing.isNew() || thing.isBeingAdded())
        books.change(thing, {.meant = {{"Comment", thing.typedComment}}});
    else
        thing.comment = thing.typedComment;
    press("OK");
}

// Boxes

void User::answerBox() {
    // The two questions are recognized first, as they need a decision. Any other box is only read,
    // and apart from the one about an object not added, the books have to explain it.
    const Text shown = box();
    if (shown.starts_with("Request for commit|")) return answerCommitQuestion();
    if (shown.find(" was removed|") != Text::npos) return answerRemovalQuestion(shown);
    story.note("reads: " + shown);
    if (shown.ends_with("not added object"))
        callOff();
    else if (!books.explains(shown))
        story.fail("a box that nothing explains: " + shown);
    answer("OK");
}

// What he has asked for was not sent, because of the box.
void User::callOff() {
    std::erase_if(asked->waiting, [this](const Change& change) { return change.deed == askedFor.deed; });
}

void User::answerCommitQuestion() {
    Thing& thing = *asked;
    // He commits only with the form in front, as readForm() reads whichever window that is.
    const bool commits = front() == thing.form && dice.oneIn(2); // he wants to see what he commits
    story.note(thing.name() + (commits ? "commits" : "doesn't commit"));
    // What switchInForm() has told the books is withdrawn first, since both answers below put it
    // in again in another shape.
    callOff();
    if (commits) {
        Change change = readForm(thing);
        // The edits and the deed go out in one save, so they are one change.
        change.add(askedFor);
        for (const auto& [field, value] : askedFor.meant) // what the router has already is not asked for
            if (books.mayShow(thing, field, value)) change.open.insert(field);
        books.change(thing, change);
        books.adding = thing.isNew() ? &thing : nullptr;
    } else {
        // The edits aren't sent and may vanish from the form without being missed.
        for (auto& [field, edit] : thing.edits) edit.mayGo = true;
        const bool isSent = !thing.isNew() || thing.isBeingAdded();
        // Judged anew, because switchInForm() took it as not needed while there were edits, and
        // the router may have told more since. A copy means no values, so nothing is recorded for
        // it.
        for (const auto& [field, value] : askedFor.meant)
            askedFor.isNeeded = books.mustSave(thing, field, value);
        if (isSent && !askedFor.meant.empty()) books.change(thing, askedFor);
    }
    answer(commits ? "Yes" : "No");
    books.adding = nullptr;
    if (copied) takeCopy();
}

// Finds the form that the box is about by the name in it, then lets the form go or turns it into
// that of a new thing.
void User::answerRemovalQuestion(const Text& shown) {
    const bool keeps = dice.oneIn(2);
    story.note((keeps ? "keeps: " : "doesn't keep: ") + shown);
    // It may be back since. And the name in the box may be one that the router has never had.
    const auto find = [&](bool isBack, bool isRenamed) {
        return std::ranges::find_if(books.things, [&](const Thing& thing) {
            const bool hasGone = chronicle.wasRemoved(thing.id, isBack ? 1 : thing.openedAt) ||
                                 (isBack && books.isAnsweredLate(thing.id));
            return thing.form && hasGone && (isRenamed || chronicle.isNamedIn(thing.id, shown));
        });
    };
    // From strict to lenient: first a thing removed since its form opened and named in the box,
    // then one that may be back since, and last one removed since then whose name doesn't fit. A
    // lenient match tried earlier could take the wrong form.
    auto found = find(false, false);
    if (found == books.things.end()) found = find(true, false);
    if (found == books.things.end()) found = find(false, true);
    if (found == books.things.end()) {
        story.fail("the router has it still: " + shown);
        return answer("No");
    }
    // Taken out before the answer, so that seeWindows() doesn't judge the closing of a form that
    // isn't kept.
    const Reference<IWindow> form = std::exchange(found->form, nullptr);
    found->edits.clear();
    // The object has gone, so changes still waiting for it will not be sent.
    found->waiting.clear();
    found->isUnwanted = true;
    answer(keeps ? "Yes" : "No");
    if (!keeps) return;
    // The same window goes on as the form of a new thing. It is handed over by hand instead of
    // through enterForm(), which would take the front window and a new time.
    Thing& kept = books.enterNew(); // with all that the form holds
    kept.form = form;
    kept.openedAt = found->openedAt;
}
