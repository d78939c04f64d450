#pragma once

#include "base/ievent.h"
#include "base/reference.h"
#include "wtk/window/iwindow.h"

// The events that the toolkit sends to listeners. A listener knows which kind of event to expect from where
// it registered, and casts the event to that kind. The factories return events with a reference count of 0.

IEvent* createEvent(); // an event without data: it says only that something happened

// A window was destroyed (WM_DESTROY), or a control of the platform's sent a notification (WM_COMMAND,
// WM_NOTIFY).
class WindowEvent : public IEvent {
public:
    WindowEvent(IWindow* window, unsigned message, int value)
        : message(message), window(window), value(value) {}

    virtual IWindow* getWindow() const { return window; }
    virtual int getValue() const { return value; } // the notification's code
    virtual unsigned getControlID() const { return controlID; }
    virtual NMHDR* getNotifyHeader() const { return notifyHeader; }
    virtual int getResult() const { return result; }
    virtual void setNotifyHeader(NMHDR* header) { notifyHeader = header; }
    virtual void setControlID(unsigned id) { controlID = id; }
    virtual void setResult(int answer) { result = answer; } // the result that the message will return

    const unsigned message;

private:
    Reference<IWindow> window;
    int value;
    unsigned controlID = 0;
    NMHDR* notifyHeader = nullptr; // valid only while the listeners are being called
    int result = 0;
};

WindowEvent* createWindowEvent(IWindow* windowOrNull, unsigned message, int value);

// A message with its two parameters, or a key with its flags.
class MsgEvent : public IEvent {
public:
    MsgEvent(IBase* source, unsigned code, long value) : source(source), code(code), value(value) {}

    virtual IBase* getSource() const { return source; }
    virtual unsigned getCode() const { return code; }
    virtual long getValue() const { return value; }

private:
    Reference<IBase> source;
    unsigned code;
    long value;
};

MsgEvent* createMsgEvent(IBase* sourceOrNull, unsigned code, long value);

// The user acted on a widget: pressed, switched or changed it.
class WidgetEvent : public IEvent {
public:
    explicit WidgetEvent(IBase* source) : source(source) {}

    virtual IBase* getSource() const { return source; }

private:
    Reference<IBase> source;
};

WidgetEvent* createWidgetEvent(IBase* sourceOrNull);

class TimerEvent : public IEvent {
public:
    explicit TimerEvent(void* data) : data(data) {}

    virtual void* getData() const { return data; } // as given to addTimer

private:
    void* data;
};
