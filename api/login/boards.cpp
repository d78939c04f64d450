#include "api/login/boards.h"

#include <cstdlib>

// Boards that the router reports as a word. Where two families share the word, the board's name decides.
static constexpr struct {
    const char *board, *boardName, *family;
} words[] = {
    {"mpc85xx", boards::demoCore, boards::core},
    {"mpc85xx", "", boards::rack},
    {"amcc460", "", boards::gateway},
    {"mpc8343", "", boards::campus},
    {"mpc8323", "", boards::branch},
};

// All other boards are reported as a number.
static constexpr struct {
    int first, last;
    const char* family;
} numbers[] = {
    {100, 199, boards::pocket}, {400, 499, boards::outdoor}, {500, 599, boards::mast},
    {700, 799, boards::desk},   {900, 999, boards::desk},    {2000, 2999, boards::desk},
};

string familyOfBoard(const string& board, const string& boardName) {
    for (const auto& known : words)
        if (board == known.board && (!*known.boardName || boardName == known.boardName)) return known.family;
    const int number = std::atoi(board.c_str());
    for (const auto& known : numbers)
        if (number >= known.first && number <= known.last) return known.family;
    return boards::x86;
}

string nameOfDaughter(const string& reported) {
    if (reported == "none") return {};
    return reported == "switch card" ? string(boards::switchCard) : reported;
}
