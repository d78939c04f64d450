#include "base/eventlistener.h"

#include <gtest/gtest.h>

namespace {

struct Click : IEvent {
    int button = 3;
};
struct Key : IEvent {};

struct Widget : virtual IBase {
    virtual void onClick(Click* event) { seen = event->button; }
    void onAny(IEvent*) { ++seen; }
    void onAnswer(IEvent*, Widget* asker) {
        field = nullptr;
        asker->seen = 7;
    }
    int seen = 0;
    Reference<EventListener> field;
};

struct Button : Widget {
    void onClick(Click* event) override { seen = 10 * event->button; }
};

TEST(EventListener, CallsTheOverrideWithTheConcreteEvent) {
    Button button;
    const Reference<EventListener> listener = bindMember(&button, &Widget::onClick);
    const Reference<IEvent> click = new Click;
    listener->onEvent(click);
    EXPECT_EQ(button.seen, 30);
    EXPECT_EQ(button.getCount(), 0);
    EXPECT_EQ(listener->cast(1), nullptr);
}

TEST(EventListener, StopsAtAnEventOfAnotherKind) {
    Button button;
    const Reference<EventListener> listener = bindMember(&button, &Widget::onClick);
    const Reference<IEvent> key = new Key;
    EXPECT_DEATH(listener->onEvent(key), "");
}

TEST(EventListener, KeepsACountedObjectUntilItDies) {
    const Reference<Widget> widget = new Widget;
    Reference<EventListener> listener = bindCounted(widget.get(), &Widget::onAny);
    EXPECT_EQ(listener->getCount(), 1);
    EXPECT_EQ(widget->getCount(), 2);
    listener->onEvent(nullptr);
    EXPECT_EQ(widget->seen, 1);
    listener = nullptr;
    EXPECT_EQ(widget->getCount(), 1);
}

TEST(EventListener, KeepsACountedObjectWhileItsCallDestroysTheListener) {
    struct Window : Widget {
        explicit Window(bool& closed) : closed(closed) {}
        void close(IEvent*) {
            listener() = nullptr;
            closed = seen == 0; // still there
        }
        static Reference<EventListener>& listener() {
            static Reference<EventListener> only;
            return only;
        }
        bool& closed;
    };
    bool closed = false;
    Window::listener() = bindCounted(new Window(closed), &Window::close);
    Window::listener()->onEvent(nullptr);
    EXPECT_TRUE(closed);
}

TEST(EventListener, MayBeDestroyedByItsOwnCall) {
    Widget widget;
    const Reference<Widget> asker = new Widget;
    widget.field = bindMember(&widget, &Widget::onAnswer, asker.get());
    EXPECT_EQ(asker->getCount(), 2);
    widget.field->onEvent(nullptr);
    EXPECT_FALSE(widget.field);
    EXPECT_EQ(asker->seen, 7);
    EXPECT_EQ(asker->getCount(), 1);
}

int buttonSeen = 0;
void rememberButton(Click* event) { buttonSeen = event->button; }

TEST(EventListener, CallsPlainFunctions) {
    const Reference<IEvent> click = new Click;
    Reference<EventListener>(bindFunction(rememberButton))->onEvent(click);
    EXPECT_EQ(buttonSeen, 3);
    Reference<EventListener>(bindFunction([&](IEvent* event) {
        buttonSeen = event == click;
    }))->onEvent(click);
    EXPECT_EQ(buttonSeen, 1);
}

} // namespace
