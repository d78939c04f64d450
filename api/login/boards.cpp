#include "api/login/boards.h"

#include <cstdlib>

// Boards that are known by a word. Where two families share it, the board's name decides.
static constexpr struct {
    const char *board, *boardName, *family;
} words[] = {
    {"mpc85xx", "Demo 1200", "series 1200"}, {"mpc85xx", "", "series 1100"}, {"amcc460", "", "series 1000"},
    {"mpc8343", "", "series 600"},           {"mpc8323", "", "series 300"},
};

// All others have a number.
static constexpr struct {
    int first, last;
    const char* family;
} numbers[] = {
    {100, 199, "series 100"}, {400, 499, "series 400"}, {500, 599, "series 500"},
    {700, 799, "series 700"}, {900, 999, "series 700"}, {2000, 2999, "series 700"},
};

string familyOfBoard(const string& board, const string& boardName) {
    for (const auto& known : words)
        if (board == known.board && (!*known.boardName || boardName == known.boardName)) return known.family;
    const int number = std::atoi(board.c_str());
    for (const auto& known : numbers)
        if (number >= known.first && number <= known.last) return known.family;
    return "x86";
}

string nameOfDaughter(const string& reported) {
    if (reported == "none") return {};
    return reported == "d24" ? string("D24") : reported;
}
