#pragma once

#include "tests/fuzz/session/dice.h"
#include "tests/menus/menutest.h"
#include "tests/menus/seeds/books.h"

// The seeded user. He works on the objects of one menu, mostly on one of them, enters what he does into the
// books, and looks whether they allow what he sees.
class User : public MenuTest {
protected:
    using Thing = things::Thing;
    using Change = things::Change;
    using Values = things::Values;

    void act();        // does one thing
    void answerBox();  // there must be one
    void seeWindows(); // those that have opened and closed by themselves

    void openTable(); // closes it first, if it is open
    void openForm(Thing& thing);
    void closeAll();
    void bringToFront(IWindow* frame);

    void lookAtForm(Thing& thing); // which must be in front, as for the next three
    bool isOffered(const Text& field);
    static bool isSwitched(const Thing& thing, const Text& field);   // on or off, by an edit
    static bool isKeptOpen(const Thing& thing, const Text& section); // by an edit in it
    Text read(const Text& field);
    void apply(Thing& thing, const Text& button);

    std::vector<unsigned> listRows(); // of the table, which must be open
    int rowOf(unsigned id);           // or -1
    bool passesFilter(unsigned id);

    const Reference<FarLink> link = new FarLink(router);
    Story story;
    things::Chronicle chronicle{router, *link, story};
    things::Books books{chronicle, story};
    Dice dice;

    const things::Menu* menu = nullptr;
    Thing* favourite = nullptr; // the object on which he mostly works; null: one that he has yet to add
    Texts fields;               // that he edits: few, so that his edits meet
    bool changesRows = false, usesFilter = false, leaves = false;
    unsigned errandsRun = 0; // one in so many deeds; 0: none but an Undo now and then
    Reference<IWindow> tableWindow;

private:
    Thing* chooseThing();
    bool isWatching();
    void openWindow(const std::function<void()>& deed);

    void enterForm(Thing& thing);
    void workInForm(Thing& thing);
    void edit(Thing& thing);
    Change readForm(Thing& thing);
    void leave(Thing& thing, const Text& button);
    void switchInForm(Thing& thing);
    void copy(Thing& thing);
    void takeCopy();

    void workInTable();
    int chooseRow();
    void addRow();
    void changeSome(const Text& button);
    void lookAtRow(const Thing& thing);
    void drag();
    void toggleFilter();

    void runErrand();
    void run();
    void changeKey();
    void finishKey();
    void chooseAtOnce(Thing& thing);
    void pressInToolbar(const Text& name);

    void writeComment(Thing& thing);
    void saveComment(Thing& thing);

    void answerCommitQuestion();
    void answerRemovalQuestion(const Text& shown);
    void callOff();

    unsigned lastEdit = 0, lastDeed = 0;
    std::uint64_t goneAt = 0; // when a form has last closed by itself
    bool isFiltered = false;
    Thing* asked = nullptr;  // in whose form he has pressed a button that may ask whether to commit
    Change askedFor;         // what that button does
    Thing* copied = nullptr; // whose copy is about to open
    Reference<IWindow> keyForm;
    Text typedKey;      // in that form
    unsigned keyOf = 0; // the id of the thing for which he has opened it
};
