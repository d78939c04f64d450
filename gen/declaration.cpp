/*
 * Keeps lasting blocks reachable, and ends the process over a wrong declaration.
 */
#include "gen/declaration.h"

#include <cstdlib>

#include "base/log.h"
#include "base/vector.h"

void keepForever(const void* block) {
    // Allocated and never deleted, so the list outlasts static destruction.
    static auto& kept = *new vector<const void*>;
    kept.push_back(block);
}

void refuseDeclaration(std::initializer_list<const char*> texts) {
    for (const char* text : texts)
        if (text) cout << text;
    cout << endl;
    std::abort();
}
