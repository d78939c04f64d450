/*
 * Works the comment editor with keys and clicks and compares what it shows with what the router
 * has stored. Changes in either direction pass during talk(), so a test calls it before it looks
 * at their result. The router starts with two objects, IDs 1 and 2, both named alpha, and their
 * editors therefore share a title.
 */
#include "ui/comments/comments.h"

#include "api/owners/iobjectholder.h"
#include "tests/ui/tablepane/desktest.h"
#include "wtk/edit/itextedit.h"
#include "wtk/persist/settings.h"
#include "wtk/winmgr/provider.h"

namespace {

using namespace hosts;
using sample::comment;

class Comments : public HostDeskTest {
protected:
    Comments() {
        serve({{name("alpha"), comment("first")}, {name("alpha")}});
        map->addMapListener(bindFunction([](IEvent*) {}));
        talk();
    }

    // Null when no editor is open. With two open, EachObjectHasOneEditor relies on getting the
    // newer one.
    IWindow* editor() { return findFrame("Comment for alpha"); }
    string shown() { return findAll<ITextEdit>(editor())[0]->getText(); }
    // Selects everything and deletes it by key, since typing an empty text would leave the old one
    // in place. The keys go to the window with the focus, so the editor must have it.
    void replaceText(const std::string& text) {
        findAll<ITextEdit>(editor())[0]->setSelection(0, noID);
        testdesk::stroke(VK_DELETE);
        testdesk::type(text);
    }
};

TEST_F(Comments, EnterSendsWhatWasTypedWithItsLineBreaks) {
    openCommentFor(map->find(1));
    EXPECT_EQ(shown(), "first");
    replaceText(" one");
    testdesk::stroke(VK_RETURN, false, true);
    testdesk::type("two ");
    testdesk::stroke(VK_RETURN);
    talk();
    EXPECT_FALSE(editor());
    // The spaces at both ends stay, and the line break is stored as CR and LF.
    EXPECT_EQ(comment.of(stored(1)), " one\r\ntwo ");

    openCommentFor(map->find(1));
    replaceText("");
    click(findButton(editor(), "OK"));
    talk();
    EXPECT_EQ(comment.of(stored(1)), "");
}

TEST_F(Comments, AVeryLongCommentStaysWhole) {
    const string text(60000, 'x');
    router.set(*list, 1, comment(text));
    talk();
    openCommentFor(map->find(1));
    testdesk::stroke(VK_END, false, true);
    testdesk::type("!");
    testdesk::stroke(VK_RETURN);
    talk();
    // Compared with ==, so that a failure does not print 60000 characters twice.
    EXPECT_TRUE(comment.of(stored(1)) == text + '!');
}

TEST_F(Comments, CancelAndEscapeStoreNothing) {
    for (bool byKey : {false, true}) {
        openCommentFor(map->find(1));
        // In the second round this also shows that the cancelled "other" was not kept.
        EXPECT_EQ(shown(), "first");
        replaceText("other");
        byKey ? testdesk::stroke(VK_ESCAPE) : click(findButton(editor(), "Cancel"));
        EXPECT_FALSE(editor());
    }
    talk();
    EXPECT_EQ(countAsked(CMD_SETOBJ), 0u);
}

TEST_F(Comments, EachObjectHasOneEditor) {
    openCommentFor(map->find(1));
    IWindow* first = editor();
    openCommentFor(map->find(2));
    EXPECT_NE(editor(), first);
    openCommentFor(map->find(1));
    EXPECT_EQ(IWindow::getFocusWindow()->getTopParent(), first);
    first->destroy();
    editor()->destroy();
    EXPECT_FALSE(editor());
}

TEST_F(Comments, TheTextFollowsTheRouterUntilTheUserTypes) {
    openCommentFor(map->find(1));
    for (const char* text : {"second", "third"}) {
        router.set(*list, 1, comment(text));
        talk();
        EXPECT_EQ(shown(), text);
    }
    replaceText("mine");
    router.set(*list, 1, comment("theirs"));
    talk();
    EXPECT_EQ(shown(), "mine");
}

TEST_F(Comments, TheEditorGoesWithItsObject) {
    openCommentFor(map->find(1));
    replaceText("late");
    // Changing it to {} removes the object, as the size below confirms; the unsent text goes with
    // the editor.
    router.change(*list, 1, {});
    talk();
    EXPECT_FALSE(editor());
    EXPECT_EQ(list->size(), 1u);
}

TEST_F(Comments, ANewObjectKeepsItsCommentAndIsNotAdded) {
    // With noID the object is unknown to the router, so the comment is kept in the object itself
    // and no add command goes out.
    const Reference<IObject> fresh = map->create(name("alpha"), noID);
    openCommentFor(fresh);
    replaceText("later");
    testdesk::stroke(VK_RETURN);
    talk();
    EXPECT_EQ(getAttribute(fresh, commentAttribute, string()), "later");
    EXPECT_EQ(countAsked(CMD_ADDOBJ), 0u);
}

TEST_F(Comments, ASingleItemIsSentAlthoughItHasNoID) {
    Section& item = router.add({.path = {201}, .name = "item", .kind = Section::item}, {{name("alpha")}});
    const unsigned path[] = {201, noID};
    const Reference<IObjectHolder> holder = createObjectHolder(new Host, path);
    // Subscribing and fetching come before talk(), so that the holder has its object when
    // getObject() asks for it.
    holder->subscribe();
    holder->fetch(0);
    talk();
    openCommentFor(holder->getObject());
    replaceText("mine");
    testdesk::stroke(VK_RETURN);
    talk();
    EXPECT_EQ(comment.of(item.get(itemID).fields), "mine");
    holder->close();
}

TEST_F(Comments, AnOpenEditorComesBackUnlessItsObjectHasGone) {
    openCommentFor(map->find(1));
    restart();
    ASSERT_TRUE(editor());
    EXPECT_EQ(shown(), "first");

    // The manager stops while the editor is open. Had the object gone first, its editor would have
    // closed with it and there would be nothing to bring back.
    stopWindowManager(getSettings(0, nullptr, 0));
    router.change(*list, 1, {});
    talk();
    restart();
    EXPECT_FALSE(editor());
    EXPECT_EQ(main->restored, 1);
}

// Whatever the saved settings name may answer.
TEST_F(Comments, OnlyARoutersObjectGetsAnEditorAgain) {
    struct Stranger : IWindowProducer {
        IBase* createWindow() override { return nullptr; }
        IBase* createWindow(void*) override { return nullptr; }
        string getType() override { return "stranger"; }
        string getSubtype() override { return {}; }
        unsigned getID() override { return 1; }
    };
    struct Provider : IObjectProvider {
        void provide(const string&, unsigned id, IObjectConsumer* consumer) override {
            // An ID other than 0 gives a producer that is no router's object, and 0 gives a host
            // without an owner. The reference keeps it alive while the consumer looks at it.
            const Reference<IWindowProducer> found =
                id ? static_cast<IWindowProducer*>(new Stranger) : new Host;
            consumer->consume(found);
        }
    };
    struct Consumer : IObjectConsumer {
        void consume(IWindowProducer* found) override { answers += found ? '+' : '-'; }
        string answers;
    };
    const Reference<Provider> provider = new Provider;
    const Reference<Consumer> consumer = new Consumer;
    registerProvider("stranger", provider);
    // Each lookup must answer once, even in vain: a minus for the stranger, the ownerless host,
    // the unknown type and the comment type itself, then a plus for the map's object.
    lookupObject("cmnt", "stranger", 1, consumer);
    lookupObject("cmnt", "stranger", 0, consumer); // an object without an owner
    lookupObject("cmnt", "nobody", 1, consumer);
    lookupObject("cmnt", "cmnt", 1, consumer);
    lookupObject("cmnt", map->getObjectType(), 1, consumer);
    EXPECT_EQ(consumer->answers, "----+");
    // The provider was registered by name outside the fixture, so the test takes it back itself.
    unregisterProvider("stranger", provider);

    openCommentFor(map->find(1)); // although the editor of the last answer was never opened
    EXPECT_EQ(shown(), "first");
}

} // namespace
