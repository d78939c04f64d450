// The windows that run something: queries, actions, commands and wizards.
#include "api/container/functionfactory.h"
#include "api/owners/iobjectaction.h"
#include "api/owners/iobjectquery.h"
#include "api/owners/isetupmanager.h"
#include "api/owners/isingleowner.h"
#include "tests/ui/objwin/formtest.h"
#include "ui/columns/columns.h"
#include "ui/tablepane/itablepane.h"
#include "values/convertors/enums.h"
#include "values/convertors/text.h"
#include "wtk/winmgr/mdipane.h"

namespace formtest {
namespace {

// One row more each second, and the seconds as the rate; as many as the MTU is above 1500.
void countSeconds(const nv::message& arguments, unsigned seconds, nv::message& fields) {
    vector<nv::bytes> rows(seconds + 1);
    for (unsigned i = 0; i <= seconds; ++i)
        sample::Fields{sample::id(i + 1), at::name("reply"), at::rate(i + 1)}.flatten(rows[i]);
    fields.setMessageArray(STD_OBJS, rows);
    at::rate.set(fields, seconds + 1);
    if (at::mtu.of(arguments) == 1501 + seconds) fields.setBool(STD_FINISHED, true);
}

class ToolTest : public FormTest {
protected:
    ToolTest() { arguments->name = "tool"; }

    void addArguments(IObjectPane* window) {
        static const char* interfaces[] = {"", "ether1", "ether2", nullptr};
        window->addView(nullptr, enumView("Interface", &arguments->kind, createEnum(interfaces), false), "");
        window->addView(nullptr, arguments->addressView(), "");
        window->addView(nullptr, arguments->mtuView(), "");
    }

    Reference<Rule> arguments = new Rule, result = new Rule;
};

// What queries and actions have in common
class RunWindows : public ToolTest, public testing::WithParamInterface<bool> {
protected:
    explicit RunWindows(bool isQuery = GetParam()) : poll(isQuery ? CMD_GETALL : CMD_POLL) {
        router.tools.push_back({path, CMD_START, poll, CMD_CANCEL, countSeconds});
        if (isQuery)
            makeQuery(arguments);
        else
            action = createObjectAction(arguments, result, endedPath());
    }
    ~RunWindows() override {
        closeAll();
        query ? query->close() : action->close();
    }

    void makeQuery(IObject* asked) {
        if (query) query->close();
        query = createObjectQuery(asked, createFunctionFactory(Rule::make), result, endedPath(), false, 0);
        query->setStartCommand(CMD_START, true);
        query->setCancelCommand(CMD_CANCEL, true);
    }
    ObjectPaneWindow* create(bool closeWhenStopped) {
        return query ? createQueryWindow(query, 0, closeWhenStopped, false)
                     : createActionWindow(action, 0, true, nullptr, nullptr, closeWhenStopped);
    }
    ObjectPaneWindow* open(ObjectPaneWindow* window, bool withArguments = true) {
        if (withArguments) addArguments(window);
        if (auto* table = castTo<ITablePane>(window))
            table->addColumn(createValueColumn(memberOf(result, result->name), textConvertor(0, noID), true),
                             "Name", 100, "", true, nullptr);
        window->setObject(result);
        window->addStatusField(&result->rate, rateConvertor(), true, 0);
        window->reload();
        show(window);
        return window;
    }
    void open(bool closeWhenStopped = false) { open(create(closeWhenStopped)); }

    const unsigned poll;
    Reference<IObjectQuery> query;
    Reference<IObjectAction> action;
};

INSTANTIATE_TEST_SUITE_P(Both, RunWindows, testing::Bool(),
                         [](const auto& info) { return info.param ? "Query" : "Action"; });

TEST_P(RunWindows, StartSendsWhatIsShownAndStopCancels) {
    open();
    EXPECT_EQ(buttons(), "Start* Stop Close");
    EXPECT_EQ(asked(CMD_START).size(), 0u);
    enter("MTU", "576");
    testdesk::stroke(VK_RETURN);
    talk();
    ASSERT_EQ(asked(CMD_START).size(), 1u);
    EXPECT_EQ(at::mtu.of(asked(CMD_START)[0]), 576u);
    EXPECT_EQ(at::kind.of(asked(CMD_START)[0]), 1u); // shown, and never picked
    EXPECT_EQ(front()->getText(), "Rule <tool> (Running)");
    EXPECT_EQ(buttons(), "Start Stop* Close");
    wait(1000);
    EXPECT_EQ(status(), query ? "2 items|2" : "2");

    enter("MTU", "1280");
    press("Stop");
    EXPECT_EQ(asked(CMD_CANCEL).size(), 1u);
    EXPECT_EQ(front()->getText(), "Rule <tool>");
    EXPECT_EQ(buttons(), "Start* Stop Close");
    EXPECT_EQ(textOf("MTU"), "1280");
    EXPECT_EQ(status() == "stopped", !query);
}

TEST_P(RunWindows, ClosingCancelsTheRunAlsoBeforeTheRouterHasAnswered) {
    for (const unsigned delay : {0, 3000}) {
        router.asked.clear();
        open();
        router.delayNext(CMD_START, delay);
        press("Start");
        delay ? testdesk::stroke(VK_ESCAPE) : press("Close");
        EXPECT_FALSE(isOpen());
        wait(3000);
        const unsigned polls = asked(poll).size();
        ASSERT_FALSE(asked(CMD_CANCEL).empty());
        EXPECT_EQ(sample::id.of(asked(CMD_CANCEL).back()), delay ? 2u : 1u);
        wait(3000);
        EXPECT_EQ(asked(poll).size(), polls);
    }
}

TEST_P(RunWindows, AWrongArgumentOrARefusalLeavesItStopped) {
    open();
    enter("MTU", "5");
    press("Start");
    EXPECT_TRUE(box().starts_with("Wrong MTU|"));
    answer("OK");
    EXPECT_EQ(asked(CMD_START).size(), 0u);

    enter("MTU", "576");
    router.refuseNext(CMD_START, ERROR_FAILED, "busy");
    press("Start");
    EXPECT_NE(box().find("Couldn't start - busy"), std::string::npos);
    answer("OK");
    EXPECT_EQ(buttons(), "Start* Stop Close");
    EXPECT_EQ(textOf("MTU"), "576");
}

TEST_P(RunWindows, AStartWaitsForAHostNameUnlessItIsStopped) {
    open();
    enter("Address", "gateway.lan");
    for (const bool stopped : {true, false}) {
        holdLookUps(true);
        press("Start");
        if (stopped) press("Stop");
        holdLookUps(false);
        talk();
        ASSERT_EQ(asked(CMD_START).size(), !stopped);
    }
    EXPECT_EQ(at::address.of(asked(CMD_START)[0]), sample::Ip("10.0.0.1"));
}

TEST_P(RunWindows, OneThatClosesItselfDoesSoAtTheEndAndNotAtASecondStart) {
    open(true);
    EXPECT_EQ(buttons(), "Start* Stop");
    press("Start");
    enter("MTU", "1503");
    press("Start");
    ASSERT_TRUE(isOpen());
    for (int second = 0; second < 3; ++second) wait(1000);
    EXPECT_FALSE(isOpen());
}

TEST_P(RunWindows, DeclarationsAddButtons) {
    int pressed = 0;
    ObjectPaneWindow* window = create(false);
    EXPECT_EQ(castTo<ObjectPaneWindow>(window), window);
    EXPECT_NE(castTo<IObjectPane>(window), window);
    EXPECT_EQ(window->addButton(bindFunction([&](IEvent*) { ++pressed; }), "New Window", 0), 4);
    window->setButtonVisible(window->addButton(bindFunction([](IEvent*) {}), "Hidden", 0), false);
    open(window);
    EXPECT_EQ(buttons(), "Start* Stop Close New Window");
    press("New Window");
    EXPECT_EQ(pressed, 1);
}

class QueryWindows : public RunWindows {
protected:
    QueryWindows() : RunWindows(true) {}
};

TEST_F(QueryWindows, WithoutArgumentsItRunsAtOnceAndHasNoButtons) {
    struct Nothing : Rule {
        IPacker* getPacker() override { return nullptr; }
    };
    makeQuery(new Nothing);
    ObjectPaneWindow* window = create(false);
    EXPECT_EQ(window->addButton(bindFunction([](IEvent*) {}), "New Window", 0), 4);
    open(window, false);
    EXPECT_EQ(front()->getText(), "Rule <> (Running)");
    EXPECT_EQ(buttons(), "");
    EXPECT_EQ(status(), "1 item|1");
    closeAll();
    EXPECT_EQ(asked(CMD_CANCEL).size(), 1u);
}

class ActionWindows : public RunWindows {
protected:
    ActionWindows() : RunWindows(false) {}
};

TEST_F(ActionWindows, ItsListenersHearOnceBeforeAndOnceAfterEachStart) {
    std::string heard;
    const auto note = [&](const char* word) {
        return bindFunction([&, word](IEvent*) { heard += word + std::to_string(asked(CMD_START).size()); });
    };
    open(createActionWindow(action, 0, true, note("after"), note("before"), false));
    enter("MTU", "5");
    press("Start");
    answer("OK");
    enter("MTU", "576");
    press("Start");
    wait(1000);
    wait(1000);
    EXPECT_EQ(heard, "before0after1");
}

TEST_F(ActionWindows, WithoutAFrameItEndsWithTheWindowAroundIt) {
    ObjectPaneWindow* window = createActionWindow(action, 0, false, nullptr, nullptr, false);
    addArguments(window);
    window->reload();
    MDIPane* around = createMDIPane("Around", nullptr, 0, 0);
    around->setCenter(castTo<IWindow>(window));
    show(around);
    EXPECT_EQ(buttons(), "Start* Stop");
    press("Stop");
    EXPECT_EQ(status(), "(no status bar)");
    press("Start");
    closeAll();
    EXPECT_EQ(asked(CMD_CANCEL).size(), 1u);
}

// Commands

class CommandWindows : public ToolTest {
protected:
    CommandWindows() {
        router.add({.path = path, .name = "mail", .kind = Section::commandsOnly, .commands = {send}});
    }
    ~CommandWindows() override {
        closeAll();
        owner->close();
    }
    void open(const string& runningText, const string& question) {
        ObjectPaneWindow* window = createDoitWindow(arguments, "Send", 0, runningText, question);
        EXPECT_EQ(castTo<ObjectPaneWindow>(window), nullptr);
        addArguments(window);
        window->addStatusText(&arguments->name);
        window->reload();
        show(window);
    }

    static constexpr unsigned send = 7;
    const Reference<ISingleOwner> owner = createDoitOwner(arguments, endedPath(), send);
};

TEST_F(CommandWindows, ItRunsOnceWithAHostNameAndClosesAtTheAnswer) {
    open("Sending...", "");
    EXPECT_EQ(buttons(), "Send* Cancel");
    enter("Address", "server.lan");
    router.delayNext(send, 3000);
    testdesk::stroke(VK_RETURN);
    talk();
    EXPECT_EQ(buttons(), "(Send)* Cancel");
    EXPECT_EQ(status(), "Sending...");
    testdesk::stroke(VK_RETURN);
    wait(3000);
    EXPECT_FALSE(isOpen());
    ASSERT_EQ(asked(send).size(), 1u);
    EXPECT_EQ(at::address.of(asked(send)[0]), sample::Ip("10.0.0.2"));
    EXPECT_EQ(at::kind.of(asked(send)[0]), 1u);
}

TEST_F(CommandWindows, ItsQuestionComesAfterTheCheck) {
    for (const char* reply : {"No", "Yes"}) {
        open("", "Really?");
        EXPECT_EQ(status(), "(no status bar)");
        enter("MTU", "5");
        press("Send");
        answer("OK");
        enter("MTU", "576");
        press("Send");
        EXPECT_EQ(box(), "Rule <tool>|Really?");
        EXPECT_EQ(asked(send).size(), 0u);
        answer(reply);
        EXPECT_FALSE(isOpen());
    }
    EXPECT_EQ(asked(send).size(), 1u);
}

TEST_F(CommandWindows, ARefusalIsTold) {
    open("", "");
    router.refuseNext(send, ERROR_FAILED, "no server");
    press("Send");
    EXPECT_NE(box().find("no server"), std::string::npos);
    answer("OK");
    EXPECT_FALSE(isOpen());
}

TEST_F(CommandWindows, CancelLeavesARunningCommandToItself) {
    open("", "");
    router.delayNext(send, 5000);
    press("Send");
    press("Cancel");
    EXPECT_FALSE(isOpen());
    open("", "");
    wait(5000);
    EXPECT_TRUE(isOpen());
}

// The demo router's wizard asks for a name, then for an address.

class Wizards : public ToolTest {
protected:
    Wizards() {
        path = {250};
        manager = createSetupManagerFor(arguments, endedPath());
        IObjectPane* window = createSetupWindow(arguments);
        window->newTab("Identity", 0);
        window->addView(nullptr, textView("Name", &arguments->name, textConvertor(0, 12), 12, 0), "");
        window->newTab("Network", 0);
        window->registerView(nullptr, arguments->addressView());
        window->reload();
        show(window);
    }
    ~Wizards() override {
        closeAll();
        manager->close();
    }

    Reference<ISetupManager> manager;
};

TEST_F(Wizards, KeepWhatWasTypedAfterNext) {
    enter("Name", "office");
    router.delayNext(CMD_SETUP, 3000);
    press("Next");
    enter("Name", "attic");
    wait(3000);
    press("Back");
    EXPECT_EQ(textOf("Name"), "attic");
    press("Next");
    EXPECT_EQ(at::name.of(nv::message(asked(CMD_SETUP).back().getMessageBytes(STD_VALUES))), "attic");
}

TEST_F(Wizards, AreWalkedForwardAndBack) {
    EXPECT_EQ(createSetupWindow(result), nullptr);
    EXPECT_EQ(buttons(), "(Back) Next* Cancel");
    enter("Name", "office");
    router.delayNext(CMD_SETUP, 3000);
    press("Next");
    EXPECT_EQ(buttons(), "(Back) (Next)* Cancel");
    wait(3000);
    EXPECT_EQ(textOf("Address"), "192.0.2.1");
    EXPECT_EQ(status(), "Address");

    EXPECT_TRUE(holdsFocus(field("Address")));
    enter("Address", "10.0.0.9");
    press("Back");
    EXPECT_EQ(buttons(), "(Back) Next* Cancel");
    EXPECT_EQ(textOf("Name"), "office");
    press("Next");
    EXPECT_EQ(asked(CMD_SETUP).size(), 1u);
    EXPECT_EQ(textOf("Address"), "10.0.0.9");

    press("Next");
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(box(), "Rule <office>|The router is set up");
    answer("OK");
    EXPECT_EQ(at::address.of(nv::message(asked(CMD_SETUP).back().getMessageBytes(STD_VALUES))),
              sample::Ip("10.0.0.9"));
}

TEST_F(Wizards, APageThatWasRefusedIsNotPassedWithoutTheRouter) {
    press("Next");
    press("Back");
    enter("Name", "much too long a name");
    press("Next");
    EXPECT_TRUE(box().starts_with("Wrong Name|"));
    answer("OK");
    enter("Name", "");
    for (int attempt = 0; attempt < 2; ++attempt) {
        press("Next");
        EXPECT_EQ(box(), "Rule <>|The router needs a name");
        answer("OK");
        EXPECT_TRUE(field("Name"));
    }
}

TEST_F(Wizards, EndWithAWordWhenTheRouterDoes) {
    router.answerNext(CMD_SETUP, sample::Flag(STD_FINISHED));
    press("Next");
    EXPECT_EQ(box(), "Rule <tool>|Setup has completed successfully");
    answer("OK");
    EXPECT_FALSE(isOpen());
}

TEST_F(Wizards, AStepWithoutAPageEndsThem) {
    router.answerNext(CMD_SETUP, sample::Number{STD_STEP}(3));
    press("Next");
    EXPECT_NE(box(), "");
    answer("OK");
    EXPECT_FALSE(isOpen());
}

TEST_F(Wizards, CancelSendsNothingAndALateAnswerOpensNothing) {
    router.delayNext(CMD_SETUP, 3000);
    press("Next");
    press("Cancel");
    wait(3000);
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(asked(CMD_SETUP).size(), 1u);
}

} // namespace
} // namespace formtest
