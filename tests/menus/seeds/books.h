#pragma once

#include <deque>
#include <list>
#include <optional>

#include "tests/menus/seeds/chronicle.h"
#include "wtk/window/iwindow.h"

namespace things {

// What the user has asked for in one deed. The client may send it later, and several such changes as one.
struct Change {
    Values meant = {}; // a save must carry these values
    // Of these fields it may carry anything. One that is also among the meant has that value already, or gets
    // it from an earlier change.
    std::set<Text> open = {};
    unsigned lastEdit = 0;     // of the edits in the form that it contains
    unsigned deed = 0;         // a number of its own, if a box may call it off
    bool isNeeded = true;      // false: the client may see nothing to save
    bool isSentAtOnce = false; // by itself, as soon as it is made
    unsigned turn = 0;         // among all that he has asked for
    std::uint64_t askedAt = 0;

    void add(const Change& later);
    void giveUp(); // it may still be sent, but needn't
    bool sets(const Text& field) const { return meant.contains(field) && !open.contains(field); }
    bool fits(const Values& carried) const;
    bool mayMean(const Text& field, const Text& value) const;
};

// An object as the user knows it: a row, a form, or both.
struct Thing {
    struct Edit {
        Text value;
        unsigned number;    // a later edit has a higher one
        bool mayGo = false; // e.g. he has answered No, or saved while its field was switched off
    };
    struct Save {
        unsigned number; // on the link
        Values carried = {};
        Change change = {};
        std::vector<Change> earlier = {}; // which were unanswered when it was sent
        Moment known = 0;                 // what the client knew of the object then
        std::uint64_t askedAt = 0;
        bool isMissed = false; // the user was told that no answer comes
    };

    unsigned id; // noID: a new one
    std::optional<unsigned> copyOf = {};
    Reference<IWindow> form = {}, commentEditor = {};
    Moment openedAt = 0; // what the client was told of it when the first of these windows opened
    bool pressedOK = false;
    Values initial = {}; // what its form showed before the router had told anything
    std::map<Text, Edit> edits = {};
    Text typedComment = {}; // in its editor
    Text comment = {};      // with which a new one will be added

    std::deque<Change> waiting = {}; // changes that have not been seen on the link yet
    unsigned repeats = 0;            // saves that may still come for changes which have gone together
    Change repeated = {};            // what these may carry
    std::deque<Save> unanswered = {};
    unsigned lastSave = 0;
    bool isUnwanted = false;  // he has removed it, so what else he wanted of it may go with it
    unsigned removedIn = 0;   // the turn in which he has done so, if it was new then
    bool isDragged = false;   // and the move is not on the link yet
    std::uint64_t newsAt = 0; // when the client was last told of it

    bool isNew() const { return id == noID; }
    bool isBeingAdded() const { // its add may still wait for its turn
        return isNew() && (std::ranges::any_of(waiting, &Change::isNeeded) ||
                           (!unanswered.empty() && !unanswered.back().isMissed));
    }
    Text name() const { return isNew() ? "new " : "#" + std::to_string(id) + " "; } // in the story
};

// The books of a seed: what the user has asked for, and what became of it. They are kept from his deeds, from
// the messages on the link and from the chronicle, never from the client. So they can judge it:
// - A save carries what the user meant by it, and for the other fields the latest values that the client
// knew.
// - Nothing older than that is shown.
// - What he asks for goes out in his order, and what counts on a change only once that is accepted.
// - What a box says is explained by something that has happened, and no refusal goes without a box.
class Books {
public:
    Books(Chronicle& chronicle, Story& story) : chronicle(chronicle), story(story) {}
    void begin(const Menu& newMenu);

    std::list<Thing> things;
    Thing& find(unsigned id); // an unknown one is entered
    Thing& enterNew() { return things.emplace_back(noID); }
    unsigned turn = 0;       // the number of the user's deed; what he asks for in one may go out in any order
    Thing* adding = nullptr; // the new one whose form the user is just applying

    void change(Thing& thing, const Change& change); // call it before the client can send the change
    void ask(const Errand& errand, unsigned id = noID, const Text& key = {}); // call it before, too
    void askAbout(const Errand& errand, const Thing& thing); // which may still be on its way to the router
    bool mayShow(const Thing& thing, const Text& field, const Text& value);
    // What it may show already must go out again if a command that waits may change it.
    bool mustSave(const Thing& thing, const Text& field, const Text& value);
    bool explains(const Text& box);
    void expectNothingOpen(); // when all is quiet

    void onSent(unsigned number, const nv::message& request);
    void onArriving(unsigned number);
    void onHandled(unsigned number, const nv::message& request);
    void onHearing(unsigned number, const nv::message& word, Moment saidAt);

    bool isTold = false;                                       // the router has answered a fetch
    bool isListRefused = false, isSubscriptionRefused = false; // the last time
    bool isAnsweredLate(unsigned id) const {
        return std::ranges::count(answeredLate, id);
    } // a save of it was
    bool awaitsFetch() const;
    unsigned listFetches = 0;    // that have begun
    bool hasLostAnswers = false; // or very late ones

    void fail(const Thing& thing, const Text& what) { story.fail(thing.name() + what); }

private:
    struct Asked { // and not yet on the link
        const Errand* errand;
        unsigned id;
        Text key;
        unsigned turn;
        bool mayBeDropped = false;
        std::uint64_t askedAt = 0;
        const Thing* added = nullptr; // not null: its id is that which this thing will get
    };
    struct Request { // other than a save
        unsigned command, id;
        unsigned begunBy; // the number of the first page's request, or its own
        const Errand* errand = nullptr;
        std::uint64_t askedAt = 0;
    };
    struct Refusal {  // that the user is to be told
        Text failure; // begins the box
        unsigned code, id;
        Thing* waiting = nullptr; // not null: only if a change of this one was refused together with a fetch
    };

    Change* findSame(Thing& thing, const Change& change);
    std::pair<unsigned, Change> findCarried(const Thing& thing, const Values& carried);
    Thing* findSaved(const nv::message& request);
    std::pair<Thing*, Thing::Save*> findSave(unsigned number);
    void onSaveSent(Thing& thing, unsigned number, const nv::message& request);
    void takeChanges(Thing& thing, Thing::Save& save);
    void takeChoice(Thing& thing, Thing::Save& save);
    void onErrandSent(const Errand& errand, unsigned number, const nv::message& request);
    void expectTurn(const Text& sent, unsigned turn, bool countsOnChanges);
    void dropCommands(); // since a change was refused
    void loosen();       // the client has refused something by itself, and with it what counts on that
    void expectPlace(const Thing& thing, unsigned next);
    void onNotified(const nv::message& notification, Moment saidAt);
    void onFetched(const Request& request, const nv::message& reply, Moment saidAt, bool isWholeList);
    void onSaveAnswered(Thing& thing, const Thing::Save& save, const nv::message& reply);
    void refuseWaiting(Thing& thing);
    bool explainsRefusal(const Text& box);
    bool explainsMissingAnswer(const Text& box);
    bool losesMove(const Thing& thing) { return thing.isDragged && chronicle.wasRemoved(thing.id, 1); }

    Chronicle& chronicle;
    Story& story;
    const Menu* menu = nullptr;
    std::vector<Asked> asked;
    Moment takenBackAt = 0;               // when the router last had an Undo or a Redo of his
    std::map<unsigned, Request> requests; // by their numbers, until they are answered
    std::list<Refusal> refusals;
    std::vector<unsigned> answeredLate; // the ids of objects whose saves were
    unsigned fetchError = ERROR_OK;     // of the last fetch
    unsigned firstPage = 0;             // the number of the last list fetch's first request
    Path subscriber;                    // to which the router sends this menu's notifications
};

bool isAmong(unsigned command, std::initializer_list<unsigned> commands);
bool isFetch(unsigned command);

} // namespace things
