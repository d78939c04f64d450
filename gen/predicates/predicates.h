#pragma once

#include <initializer_list>
#include <span>

#include "base/predicate.h"

// The questions that conditions, value lists, types and services ask. Each call makes a new predicate. One on
// a value must be given a slot that holds that kind of value.

// On a 32-bit number
Predicate* createEqualPredicate(unsigned constant);
Predicate* createNotEqualPredicate(unsigned constant);
Predicate* createOneOfPredicate(unsigned first, unsigned second);
Predicate* createOneOfPredicate(unsigned first, unsigned second, unsigned third, unsigned fourth);
Predicate* createMaskPredicate(unsigned bits);                    // all of them are set
Predicate* createMaskPredicate(unsigned mask, unsigned expected); // (value & mask) == expected

// On a boolean, and on a text
Predicate* createTruePredicate();
Predicate* createFalsePredicate();
Predicate* createStringPredicate(const char* text);

// On an object's id: the live map at the path has that object, and `inner` holds for it.
Predicate* pobject(const unsigned* path, Predicate* inner);

// On the router and the client, whatever the value. The login is read at each test, not before.
Predicate* createBoardPredicate(const char* familyOrName);
Predicate* createBoardPredicate(std::span<const char* const> anyOf); // a table of api/login/boards.h
Predicate* createArchPredicate(const char* architecture);
Predicate* createDaughterPredicate(const char* card);
Predicate* createCapsPredicate(unsigned bitNumber); // of what Quick Set can make of the router
Predicate* createAddonPredicate(const char* name);

// Of others, on the same value
Predicate* createNotPredicate(Predicate* inner);
Predicate* createAnyPredicate(std::initializer_list<Predicate*> choices); // a null ends them
