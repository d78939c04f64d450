// What holds for every kind of view.

#include "tests/ui/view/everyview.h"
#include "wtk/edit/staticbox.h"
#include "wtk/window/navigation.h"

namespace viewtest {
namespace {

// All kinds in one form would hide each other's faults, and a process for each would be slow.
class EveryView : public WindowTest {
protected:
    // A form with one sample's view on its own copy of the record, so that tests can change record
    // freely and compare it with the sample.
    struct SampleForm : Form {
        SampleForm(const Sample& sample, const Record& start, Names* list, bool isNew = false)
            : record(start), names(list) {
            // Set before the view is added, so that the view's first load already knows that the
            // object is new.
            group->setNew(isNew);
            view = add(sample.create(record, names));
        }
        // The members are destroyed before the base, and the view points into record, so the form
        // is closed here while record still exists.
        ~SampleForm() { close(); }

        // Goes to the first field that takes the focus; samples with several fields are made so
        // that their keys suit that one.
        void enter(const char* keys) {
            focusFirstChild(frame);
            type(keys);
        }
        // The two ends of a save that the router accepts.
        void send() {
            // Stores without ending the edit and then notes the number of the last edit, which
            // says how far this save reaches.
            group->storeTentatively();
            sentEdit = group->getLastEdit();
        }
        // Ends the edits up to the noted number; later ones must stay.
        void accept() { group->loadOverEdits(sentEdit); }
        // After the sample's keys: to yet another value, or back to the first.
        void changeAgain(const Sample& sample) {
            std::string keys = sample.keys;
            // Samples of checkboxes and radio buttons have a space as their key, and the click
            // goes to the last box.
            if (keys == " ") return clickOn(all<CheckBox>().back());
            if (!all<IComboBox>().empty()) return pick(combo()->getText() == "ether2" ? 0 : 1);
            --keys.back();
            replaceText(edit(), keys);
        }
        // Gathers texts, ticks, the choices of the combo boxes and the static texts into one
        // string, so that two forms can be compared as a user sees them. Brackets keep static
        // texts apart from the rest, so an empty box still shows up as [].
        std::string shown() {
            std::string seen = texts() + ticks();
            for (IComboBox* one : all<IComboBox>()) seen += one->getText().c_str();
            for (StaticBox* one : all<StaticBox>()) seen += ('[' + std::string(one->getText().c_str()) + ']');
            return seen;
        }

        Record record;
        const Reference<Names> names;
        IView* view;
        EditNumber sentEdit = noEdit;
    };

    // The trace puts the sample's name into each failure message, because all samples run inside
    // one test.
    static void forAll(const std::function<void(const Sample&)>& check) {
        for (const Sample& sample : getSamples()) {
            SCOPED_TRACE(sample.name);
            check(sample);
        }
    }
    // Read-only samples have null for keys and are left out.
    static void forEditable(const std::function<void(const Sample&)>& check) {
        forAll([&](const Sample& sample) {
            if (sample.keys) check(sample);
        });
    }
};

TEST_F(EveryView, AnUntouchedFieldGoesBackAsItCame) {
    forAll([](const Sample& sample) {
        // Starts from the awkward record, which would change if the view wrote its widgets'
        // content back on leaving the field or on apply().
        SampleForm form(sample, sample.awkward, interfaces());
        focusFirstChild(form.frame);
        for (int key : {VK_TAB, VK_TAB}) stroke(key);
        EXPECT_FALSE(form.view->isModified());
        EXPECT_EQ(form.apply(), "");
        EXPECT_EQ(form.record.print(), sample.awkward.print());
    });
}

TEST_F(EveryView, ItDoesSoWhateverBecomesOfItsList) {
    // The list arrives bit by bit: a failed load, entries that don't include the chosen 2, then
    // the 2 itself, and at last its removal. A view that took each interim state for the user's
    // choice would send another number at one of these steps.
    const std::function<void(Names&)> steps[] = {
        [](Names&) {},
        [](Names& names) { names.tell(IEnumEvent::Failed); },
        [](Names& names) { names.add(1, "ether1", true); },
        [](Names& names) { names.add(3, "bridge"); },
        [](Names& names) { names.add(2, "ether2"); },
        [](Names& names) { names.tell(IEnumEvent::Settled); },
        [](Names& names) { names.remove(2); },
    };
    forAll([&](const Sample& sample) {
        SampleForm form(sample, sample.usual, new Names);
        for (const auto& step : steps) {
            step(*form.names);
            EXPECT_FALSE(form.view->isModified());
            EXPECT_EQ(form.apply(), "");
            EXPECT_EQ(form.record.print(), sample.usual.print());
        }
    });
}

TEST_F(EveryView, ItShowsTheSameWhetherItsListComesEarlyOrLate) {
    forAll([](const Sample& sample) {
        // The temporary form closes at the end of this line, so the two forms never stand side by
        // side.
        const std::string early = SampleForm(sample, sample.usual, interfaces()).shown();
        SampleForm late(sample, sample.usual, new Names);
        // The same entries in the same order, but added after the view was loaded from an empty
        // list.
        late.names->add(1, "ether1", true);
        late.names->add(2, "ether2", true);
        late.names->add(3, "bridge");
        EXPECT_EQ(late.shown(), early);
    });
}

TEST_F(EveryView, CancelLeavesNothingBehind) {
    forEditable([](const Sample& sample) {
        SampleForm form(sample, sample.awkward, interfaces());
        // A listener is added and getValue() is called below because working out a current value
        // for others must not write to the record.
        form.view->addValueListener(form.countEvents());
        form.enter(sample.keys);
        EXPECT_TRUE(form.view->isModified());
        form.view->getValue();
        form.close();
        EXPECT_EQ(form.record.print(), sample.awkward.print());
        // A listener left in the names would be called after its view is gone.
        EXPECT_TRUE(form.names->listeners.empty());
    });
}

// Whether a record holds what was seen: a form on it, as on one from the router, shows just that.
TEST_F(EveryView, WhatWasEnteredIsSent) {
    forEditable([](const Sample& sample) {
        Record stored;
        std::string seen;
        {
            SampleForm form(sample, sample.usual, interfaces());
            form.enter(sample.keys);
            seen = form.shown();
            // An update with the old record must not overwrite what was entered.
            form.group->update();
            EXPECT_EQ(form.shown(), seen);
            EXPECT_EQ(form.apply(), "");
            EXPECT_FALSE(form.view->isModified());
            // Copied before the form closes, to be loaded into a fresh one that knows nothing of
            // the typing.
            stored = form.record;
        }
        // Guards against keys that change nothing, for which the comparison below would prove
        // little.
        EXPECT_NE(stored.print(), sample.usual.print());
        EXPECT_EQ(SampleForm(sample, stored, interfaces()).shown(), seen);
    });
}

// As when a link to the form has filled the record for the moment.
TEST_F(EveryView, WhatItLoadsAsAnEditCountsAsEntered) {
    forAll([](const Sample& sample) {
        // A read-only view gets the awkward record here and must ignore it; an editable one gets
        // what its own keys would store.
        Record other = sample.awkward;
        if (sample.keys) {
            SampleForm typed(sample, sample.usual, interfaces());
            typed.enter(sample.keys);
            typed.apply();
            other = typed.record;
        }
        const std::string entered = SampleForm(sample, other, interfaces()).shown();
        SampleForm form(sample, sample.usual, interfaces());
        const std::string before = form.shown();
        form.record = other;
        // The record holds the other values just for this call. With the usual ones back and an
        // update done, the view must go on showing the loaded values as an edit of its own.
        form.view->loadAsEdit();
        form.record = sample.usual;
        form.group->update();
        EXPECT_EQ(form.shown(), sample.keys ? entered : before);
        EXPECT_EQ(form.view->isModified(), sample.keys != nullptr);
        form.send();
        EXPECT_EQ(form.record.print(), sample.keys ? other.print() : sample.usual.print());
        form.accept();
        EXPECT_FALSE(form.view->isModified());
    });
}

TEST_F(EveryView, AnEditOutlastsARefusalByTheRouter) {
    forEditable([](const Sample& sample) {
        for (const Record& before : {sample.usual, sample.awkward}) {
            SampleForm form(sample, before, interfaces());
            form.enter(sample.keys);
            const std::string seen = form.shown();
            // The record now holds the new value, but the edit stays open until the router has
            // accepted it.
            form.group->storeTentatively();
            const std::string sent = form.record.print();
            EXPECT_NE(sent, before.print());
            // Puts the old value back, as after a refusal; the view must keep its text and send
            // the same again.
            form.record = before;
            form.group->update();
            EXPECT_TRUE(form.view->isModified());
            EXPECT_EQ(form.shown(), seen);
            form.group->storeTentatively();
            EXPECT_EQ(form.record.print(), sent);
            // Unlike update(), load() gives up the edit and takes what the record holds.
            form.group->load();
            EXPECT_FALSE(form.view->isModified());
        }
    });
}

TEST_F(EveryView, TheAnswerToASaveEndsOnlyTheEditsThatItCarried) {
    forEditable([](const Sample& sample) {
        SampleForm form(sample, sample.usual, interfaces());
        form.enter(sample.keys);
        const std::string first = form.shown();
        form.send();
        const std::string sent = form.record.print();
        // Edits once more while the first save is on its way, so the number noted in send() is now
        // behind.
        form.changeAgain(sample);
        const std::string second = form.shown();
        EXPECT_NE(second, first);
        // The answer covers the first edit only: the newer text stays and still counts as changed
        // until it has been sent and accepted too.
        form.accept();
        EXPECT_EQ(form.shown(), second);
        EXPECT_TRUE(form.view->isModified());
        form.send();
        EXPECT_NE(form.record.print(), sent);
        form.accept();
        EXPECT_FALSE(form.view->isModified());
    });
}

TEST_F(EveryView, AnEditOutlastsWhatComesWhileItIsSwitchedOff) {
    forEditable([](const Sample& sample) {
        for (const bool hides : {false, true}) {
            SampleForm form(sample, sample.usual, interfaces());
            // Sent before anything is typed, so the answer accepted below carries an older number
            // than the edit and must not end it.
            form.send();
            form.enter(sample.keys);
            const std::string seen = form.shown();
            hides ? form.view->hide() : form.view->disable();
            // The update, the event from the names and the answer all arrive while the view is
            // switched off; none may take the edit away.
            form.group->update();
            form.names->tell(IEnumEvent::Settled);
            form.accept();
            hides ? form.view->show() : form.view->enable();
            EXPECT_EQ(form.shown(), seen);
            EXPECT_TRUE(form.view->isModified());
        }
    });
}

TEST_F(EveryView, ANotificationAboutAnotherFieldRepaintsNothing) {
    forAll([](const Sample& sample) {
        SampleForm form(sample, sample.usual, interfaces());
        form.group->update();
        // An update with an unchanged record must leave nothing to repaint, or forms would flicker
        // at each notification.
        EXPECT_TRUE(isIdle());
    });
}

TEST_F(EveryView, ANewObjectSendsWhatItShows) {
    forAll([](const Sample& sample) {
        Record stored;
        std::string seen;
        {
            SampleForm form(sample, sample.awkward, interfaces(), true);
            seen = form.shown();
            const bool lacksName =
                sample.name == std::string("ComboOfNames") || sample.name == std::string("NumberCombo");
            // These two start with 77, which their convertors can't take from the text, so the new
            // object is refused. The others must be stored from what they show, even if the record
            // began with something else.
            EXPECT_EQ(form.apply().empty(), !lacksName);
            if (lacksName) return; // refused: nothing is sent
            stored = form.record;
        }
        // A new object must not offer "unknown" as if it were a choice.
        EXPECT_EQ(seen.find("unknown"), std::string::npos);
        if (sample.name == std::string("BitList")) return; // its rows come back in the order of their bits
        EXPECT_EQ(SampleForm(sample, stored, interfaces()).shown(), seen);
    });
}

// An edit has brought it into the form, which has never shown what the record holds there.
TEST_F(EveryView, ARevealedFieldSendsWhatItShowsAsInANewObject) {
    forAll([](const Sample& sample) {
        SampleForm added(sample, sample.awkward, interfaces(), true),
            revealed(sample, sample.awkward, interfaces());
        // The list grows while it is walked: each view appends its parts, which are then visited
        // in turn. The index is needed because an iterator could be invalidated by the growth.
        vector<IView*> views{revealed.view};
        for (unsigned i = 0; i < views.size(); ++i) {
            views[i]->setRevealed(true);
            views[i]->collectParts(views);
        }
        revealed.group->update();
        EXPECT_EQ(revealed.shown(), added.shown());
        // Compares the reports too, so a sample that is refused as a new object must be refused
        // here with the same words.
        EXPECT_EQ(revealed.apply(), added.apply());
        EXPECT_EQ(revealed.record.print(), added.record.print());
    });
}

TEST_F(EveryView, ItFollowsTheRouterUntilItIsTouched) {
    forAll([](const Sample& sample) {
        const std::string expected = SampleForm(sample, sample.usual, interfaces()).shown();
        SampleForm form(sample, sample.awkward, interfaces());
        // Replaces the whole record by the usual one; the untouched view has to look like one that
        // started from it.
        form.record = sample.usual;
        form.group->update();
        EXPECT_EQ(form.shown(), expected);
        EXPECT_FALSE(form.view->isModified());
    });
}

TEST_F(EveryView, WrongInputIsRefusedByNameAndKept) {
    forAll([](const Sample& sample) {
        if (!sample.wrongKeys) return;
        SampleForm form(sample, sample.usual, interfaces());
        form.enter(sample.wrongKeys);
        const std::string seen = form.shown(), report = form.apply();
        // Cuts the name out between "Wrong ", which is six characters long, and the bar: for
        // "Wrong MTU|" the bar is at 9, so three characters remain.
        const std::string name = report.substr(6, report.find('|') - 6);
        EXPECT_NE(name, "");
        EXPECT_TRUE(report.starts_with("Wrong " + name + "|Error in " + name + " - ")) << report;
        EXPECT_TRUE(report.ends_with(" expected!")) << report;
        // The refused text stays for the user to correct, and nothing of it reaches the record.
        EXPECT_EQ(form.shown(), seen);
        EXPECT_EQ(form.record.print(), sample.usual.print());
    });
}

TEST_F(EveryView, InAHiddenSectionItIsNeitherSeenNorCheckedNorStored) {
    forAll([](const Sample& sample) {
        SampleForm form(sample, sample.usual, interfaces());
        const std::string before = form.shown();
        // Wrong input is preferred here, since it would make apply() fail if the hidden view were
        // still checked.
        if (sample.keys) form.enter(sample.wrongKeys ? sample.wrongKeys : sample.keys);
        // Hiding is done twice and suspending once, with a single show() after them, so the view
        // has to stay out of sight. It comes back after resume() and the second show().
        form.view->hide();
        form.view->hide();
        form.view->suspend();
        form.view->show();
        int seen = 0;
        findBelow(form.frame->getChild(nullptr), [&](IWindow*) { ++seen; });
        EXPECT_EQ(seen, 0);
        EXPECT_FALSE(form.group->isModified());
        EXPECT_EQ(form.apply(), "");
        EXPECT_EQ(form.record.print(), sample.usual.print());
        form.view->resume();
        form.view->show();
        // What was typed before is gone; the view shows the record's value again.
        EXPECT_EQ(form.shown(), before);
    });
}

TEST_F(EveryView, DisabledItTakesNoInputUntilEveryDisableIsUndone) {
    forEditable([](const Sample& sample) {
        SampleForm form(sample, sample.usual, interfaces());
        const std::string before = form.shown();
        form.view->disable();
        form.view->disable();
        // One of two disables is undone, so the view is still inactive and the keys must have no
        // effect.
        form.view->enable();
        EXPECT_FALSE(form.view->isActive());
        form.enter(sample.keys);
        EXPECT_EQ(form.shown(), before);
        form.view->enable();
        form.enter(sample.keys);
        EXPECT_NE(form.shown(), before);
    });
}

TEST_F(EveryView, AValueListenerMayCloseTheForm) {
    forEditable([](const Sample& sample) {
        SampleForm form(sample, sample.usual, interfaces());
        // Runs while the view is still telling its listeners about a change, so the view has to
        // survive the loss of its form in the middle of that.
        form.view->addValueListener(bindFunction([&](IEvent*) { form.close(); }));
        form.enter(sample.keys);
        // May come after the listener has already closed the form, and the destructor closes it
        // once more, so close() must bear being repeated.
        form.close();
        EXPECT_TRUE(form.names->listeners.empty());
    });
}

TEST_F(EveryView, ItsWidgetsMayOutliveIt) {
    forEditable([](const Sample& sample) {
        SampleForm form(sample, sample.usual, interfaces());
        // Lets go of the group while the widgets stay in the frame; view must not be used from
        // here on.
        form.group = nullptr;
        form.enter(sample.keys);
        // Removes the entry in use, to show that neither the keys nor an event from the names
        // leads a leftover widget to write to the record.
        form.names->remove(2);
        EXPECT_EQ(form.record.print(), sample.usual.print());
    });
}

} // namespace
} // namespace viewtest
