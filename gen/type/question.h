#pragma once

#include "base/eventlistener.h"
#include "wtk/winmgr/messagebox.h"

// The question that a declared command may put to the user before it runs. Declarations give their texts as
// plain pointers, and null for none.

inline string textOf(const char* declared) { return declared ? declared : ""; }

// Calls `answered(bool yes)` when the user has answered the question, or at once with a yes where there is
// none. The router goes on talking meanwhile: the function holds what it will touch, and looks at it again.
template<class Answered> void askFirst(const string& title, const string& question, Answered answered) {
    if (question.empty()) return answered(true);
    showQuestionBox(title, question, bindFunction([=](IEvent* event) {
                        answered(binding::expect<IAnswerEvent>(event)->getAnswer() != 0);
                    }));
}
