#pragma once

#include <initializer_list>
#include <utility>

// What all declarations share. Slots, types, conditions, value lists, predicates and paths are made while the
// menus are built and live as long as the process: nobody counts or frees them, so they point to each other
// with bare pointers. Their names and texts are constants, which are not copied.

// Lists a block among those that stay, so that a search for lost memory doesn't find it.
void keepForever(const void* block);

template<class T, class... Arguments> T& declare(Arguments&&... arguments) {
    T* declared = new T(std::forward<Arguments>(arguments)...);
    keepForever(declared);
    return *declared;
}

// A lasting copy of the rows, with one more that ends them.
template<class T> T* declareRows(std::initializer_list<T> rows, T last) {
    T* const copy = new T[rows.size() + 1];
    keepForever(copy);
    T* next = copy;
    for (const T& row : rows) *next++ = row;
    *next = last;
    return copy;
}

// A wrong declaration stops the process, with one line in the log. A null text counts as empty.
[[noreturn]] void refuseDeclaration(std::initializer_list<const char*> texts);
