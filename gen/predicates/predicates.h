#pragma once

#include <initializer_list>
#include <span>

#include "base/predicate.h"

// The questions that conditions, value lists, types and services ask. Each call makes a new predicate. A
// predicate on a value doesn't check the value's type: use it only on a slot that holds that kind of value.

// On a 32-bit number
Predicate* createEqualPredicate(unsigned constant);
Predicate* createNotEqualPredicate(unsigned constant);
Predicate* createOneOfPredicate(unsigned first, unsigned second);
Predicate* createOneOfPredicate(unsigned first, unsigned second, unsigned third, unsigned fourth);
Predicate* createMaskPredicate(unsigned bits);                    // all these bits are set
Predicate* createMaskPredicate(unsigned mask, unsigned expected); // (value & mask) == expected

// On a boolean, and on a text
Predicate* createTruePredicate();
Predicate* createFalsePredicate();
Predicate* createStringPredicate(const char* text);

// On an object's id: the live map at the path has that object, and `inner` holds for it.
Predicate* pobject(const unsigned* path, Predicate* inner);

// On the router and the client; these ignore the value. What the login told about the router is read at each
// test, not when the predicate is made.
Predicate* createBoardPredicate(const char* familyOrName);
Predicate* createBoardPredicate(std::span<const char* const> anyOf); // a table of api/login/boards.h
Predicate* createArchPredicate(const char* architecture);
Predicate* createDaughterPredicate(const char* card); // the board has this extension card
Predicate* createCapsPredicate(unsigned bitNumber);   // that bit is set in the router's Quick Set abilities
Predicate* createAddonPredicate(const char* name);

// Made of other predicates, which all get the same value
Predicate* createNotPredicate(Predicate* inner);
Predicate* createAnyPredicate(std::initializer_list<Predicate*> choices); // a null ends the list
