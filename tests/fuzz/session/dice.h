#pragma once

#include <cstdint>
#include <iterator>

// Makes many choices out of a few bytes of the input: the same bytes always give the same. With every
// compiler, as long as no two arguments or operands throw: their order is open.
class Dice {
public:
    explicit Dice(std::uint64_t seed = 0) : state(seed) {}

    unsigned any() {
        std::uint64_t mixed = state += 0x9e3779b97f4a7c15;
        mixed = (mixed ^ mixed >> 30) * 0xbf58476d1ce4e5b9;
        return unsigned((mixed ^ mixed >> 27) * 0x94d049bb133111eb >> 32);
    }
    unsigned below(unsigned count) { return count ? any() % count : 0; }
    int between(int least, int most) { return least + int(below(most - least + 1)); }
    bool oneIn(unsigned count) { return count && below(count) == 0; } // 0: never

    template<class List> auto pick(const List& list) { return std::begin(list)[below(std::size(list))]; }
    template<class T> T pick(std::initializer_list<T> list) { return list.begin()[below(list.size())]; }

private:
    std::uint64_t state;
};
