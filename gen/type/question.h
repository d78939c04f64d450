#pragma once

#include "base/eventlistener.h"
#include "wtk/winmgr/messagebox.h"

// The question that a declared command may put to the user before it runs. Declarations give their texts as
// plain pointers, and null for none.

inline string textOf(const char* declared) { return declared ? declared : ""; }

// Calls `answered(bool yes)` when the user has answered the question, or at once with a yes if the question
// is empty. Messages from the router go on arriving meanwhile, so `answered` must hold references to the
// objects that it uses, and check that they are still valid.
template<class Answered> void askFirst(const string& title, const string& question, Answered answered) {
    if (question.empty()) return answered(true);
    showQuestionBox(title, question, bindFunction([=](IEvent* event) {
                        answered(binding::expect<IAnswerEvent>(event)->getAnswer() != 0);
                    }));
}
