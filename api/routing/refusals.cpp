#include "api/routing/refusals.h"

#include <string>

#include "api/routing/showerror.h"
#include "base/listeners.h"

void Refusals::showCount(const string& whatFailed, const char* things) const {
    if (count <= mostBoxes) return;
    showError("Kestrune Gradek Error",
              whatFailed + " - " + std::to_string(count).c_str() + " " + things + " have failed");
}

struct CommandOnRows::Progress : IBase {
    explicit Progress(const string& whatFailed) : whatFailed(whatFailed) {}

    const string whatFailed;
    Refusals refusals;
    unsigned unfinished = 1; // 1 while the requests are being sent, plus 1 for each unanswered request
};

CommandOnRows::CommandOnRows(const string& whatFailed) : CommandOnRows(new Progress(whatFailed)) {}

CommandOnRows::CommandOnRows(Progress* resumed) : outer(std::exchange(current, this)), progress(resumed) {}

CommandOnRows::~CommandOnRows() {
    current = nullptr; // the box with the count must not be counted as a refusal itself
    if (--progress->unfinished == 0) progress->refusals.showCount(progress->whatFailed, "items");
    current = outer;
}

EventListener* CommandOnRows::join(EventListener* onReply) {
    if (!current) return onReply;
    ++current->progress->unfinished;
    return bindFunction([progress = current->progress, onReply = Reference(onReply)](IEvent* reply) {
        const CommandOnRows resumed(progress.get());
        tell(onReply, reply);
    });
}

bool CommandOnRows::admitsBox() { return !current || current->progress->refusals.add(); }
