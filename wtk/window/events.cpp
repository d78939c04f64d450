/*
 * Builds the toolkit's event objects on the heap; those with a window or source hold a reference,
 * so it lives as long as they do.
 */
#include "wtk/window/events.h"

namespace {
class PlainEvent : public IEvent {};
} // namespace

IEvent* createEvent() { return new PlainEvent; }

WindowEvent* createWindowEvent(IWindow* window, unsigned message, int value) {
    return new WindowEvent(window, message, value);
}

MsgEvent* createMsgEvent(IBase* source, unsigned code, long value) {
    return new MsgEvent(source, code, value);
}

WidgetEvent* createWidgetEvent(IBase* source) { return new WidgetEvent(source); }
