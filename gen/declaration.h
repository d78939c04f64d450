#pragma once

#include <initializer_list>
#include <utility>

// What all declarations share. Slots, types, conditions, value lists, predicates and paths are made while the
// menus are built and live as long as the process: nobody counts or frees them, so they point to each other
// with bare pointers. Their names and texts are constants, which are not copied.

// Notes a block that is never freed, so that a leak checker doesn't report it.
void keepForever(const void* block);

// Makes a T that lives as long as the process.
template<class T, class... Arguments> T& declare(Arguments&&... arguments) {
    T* declared = new T(std::forward<Arguments>(arguments)...);
    keepForever(declared);
    return *declared;
}

// A copy of the rows that is never freed, with `last` appended as the end mark.
template<class T> T* declareRows(std::initializer_list<T> rows, T last) {
    T* const copy = new T[rows.size() + 1];
    keepForever(copy);
    T* next = copy;
    for (const T& row : rows) *next++ = row;
    *next = last;
    return copy;
}

// Stops the process over a wrong declaration, and logs the texts as one line. A null text counts as empty.
[[noreturn]] void refuseDeclaration(std::initializer_list<const char*> texts);
