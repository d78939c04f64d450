#pragma once

#include "base/ievent.h"
#include "base/string.h"

class EventListener;

// Small windows that tell or ask something while the main window is disabled. show() returns at once: the
// listener gets the answer later, when the user presses a button. A box lives until it closes, even if nobody
// holds it.
//
// Add-ons use boxes, so the operations keep their order.
class IMessageBox : public virtual IBase {
public:
    virtual void setListener(EventListener* listener) = 0; // gets an IAnswerEvent; may be null
    virtual void setText(const string& text) = 0;
    // Adds an extra button at the left. Its own listener gets, as the answer, the button's index among the
    // extra buttons.
    virtual void addButton(EventListener* listener, const string& text) = 0;
    virtual void addSeparator() = 0;
    virtual void show() = 0;
    virtual void close() = 0; // no listener gets an answer
};

class IAnswerEvent : public IEvent {
public:
    explicit IAnswerEvent(int answer) : answer(answer) {}
    virtual int getAnswer() const { return answer; } // 0 for "No", 1 for "Yes", "OK" and "Cancel"

private:
    const int answer;
};

IMessageBox* createMessageBox(const string& title, const string& text);    // "OK"
IMessageBox* createProgressBox(const string& title, const string& text);   // "Cancel"
IMessageBox* createQuestionBox(const string& title, const string& text);   // "Yes", "No"
IMessageBox* createBigMessageBox(const string& title, const string& text); // "OK"; many lines, to scroll

IMessageBox* showMessageBox(const string& title, const string& text, EventListener* listener);
IMessageBox* showProgressBox(const string& title, const string& text, EventListener* listener);
IMessageBox* showQuestionBox(const string& title, const string& text, EventListener* listener);
IMessageBox* showBigMessageBox(const string& title, const string& text);
