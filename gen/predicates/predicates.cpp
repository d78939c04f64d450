/*
 * Turns small lambdas into predicates. predicate() stores a lambda in a declared
 * FunctionPredicate, and on() puts a cast in front of it that reads the untyped value as the given
 * type. The tests of the router ignore the value, so they also work with a null pointer; those
 * made with on() don't. Negation and choice hand the value unchanged to the predicates inside
 * them.
 */
#include "gen/predicates/predicates.h"

#include "api/container/iobjectmap.h"
#include "api/login/login.h"
#include "api/object/iobject.h"
#include "app/entry.h"
#include "gen/declaration.h"

namespace {

template<class Test> class FunctionPredicate : public Predicate {
public:
    explicit FunctionPredicate(Test holds) : holds(holds) {}
    bool test(const void* value) override { return holds(value); }

private:
    Test holds;
};

template<class Test> Predicate* predicate(Test holds) { return &declare<FunctionPredicate<Test>>(holds); }

// The pointer is dereferenced unchecked, so it must point to a Value. The lambda is mutable
// because a test may keep state between calls, as pobject() does.
template<class Value, class Test> Predicate* on(Test holds) {
    return predicate([=](const void* value) mutable { return holds(*static_cast<const Value*>(value)); });
}

} // namespace

Predicate* createEqualPredicate(unsigned constant) {
    return on<unsigned>([=](unsigned value) { return value == constant; });
}

Predicate* createNotEqualPredicate(unsigned constant) {
    return createNotPredicate(createEqualPredicate(constant));
}

Predicate* createOneOfPredicate(unsigned first, unsigned second) {
    // Repeating `second` fills the spare places without changing the result.
    return createOneOfPredicate(first, second, second, second);
}

Predicate* createOneOfPredicate(unsigned first, unsigned second, unsigned third, unsigned fourth) {
    return on<unsigned>([=](unsigned value) {
        return value == first || value == second || value == third || value == fourth;
    });
}

// With bits = 6, the value 7 passes (7 & 6 is 6), but 2 doesn't (2 & 6 is 2).
Predicate* createMaskPredicate(unsigned bits) { return createMaskPredicate(bits, bits); }

Predicate* createMaskPredicate(unsigned mask, unsigned expected) {
    // `expected` must lie within `mask`, or no value can match. With mask 0xff and expected 0x12,
    // the value 0x312 passes.
    return on<unsigned>([=](unsigned value) { return (value & mask) == expected; });
}

Predicate* createTruePredicate() {
    return on<bool>([](bool value) { return value; });
}

Predicate* createFalsePredicate() {
    return on<bool>([](bool value) { return !value; });
}

Predicate* createStringPredicate(const char* text) {
    // Only the pointer is captured, so the text must live as long as the predicate.
    return on<string>([=](const string& value) { return value == text; });
}

// Looks up the map at the first test and keeps it; while there is none, each test looks again and
// fails. `inner` gets the object itself, not the id.
Predicate* pobject(const unsigned* path, Predicate* inner) {
    return on<unsigned>([=, objects = Reference<IObjectMap>()](unsigned id) mutable {
        if (!objects) objects = getObjectMap(path);
        IObject* object = objects ? objects->find(id) : nullptr;
        return object && inner->test(object);
    });
}

static bool isBoard(const char* familyOrName) {
    return boardFamily == familyOrName || boardName == familyOrName;
}

Predicate* createBoardPredicate(const char* familyOrName) {
    return predicate([=](const void*) { return isBoard(familyOrName); });
}

Predicate* createBoardPredicate(std::span<const char* const> anyOf) {
    // The span doesn't own its table, which must therefore outlive the predicate. An empty table
    // matches no board.
    return predicate([=](const void*) { return std::any_of(anyOf.begin(), anyOf.end(), isBoard); });
}

Predicate* createArchPredicate(const char* architecture) {
    return predicate([=](const void*) { return boardArch == architecture; });
}

Predicate* createDaughterPredicate(const char* card) {
    return predicate([=](const void*) { return daughter == card; });
}

Predicate* createCapsPredicate(unsigned bitNumber) {
    // The remainder is taken first and keeps the shift within 32 bits: bit 5 tests qsCaps >> 5 &
    // 1.
    return predicate([=](const void*) { return (qsCaps >> bitNumber % 32 & 1) != 0; });
}

Predicate* createAddonPredicate(const char* name) {
    return predicate([=](const void*) { return hasAddon(name); });
}

Predicate* createNotPredicate(Predicate* inner) {
    // Around a pobject() this also holds when the object, or its whole map, is missing.
    return predicate([=](const void* value) { return !inner->test(value); });
}

Predicate* createAnyPredicate(std::initializer_list<Predicate*> choices) {
    // The array behind an initializer_list is gone after the caller's statement, so the choices
    // are copied into rows that a null ends. Without choices the predicate never holds.
    return predicate([first = declareRows<Predicate*>(choices, nullptr)](const void* value) {
        for (Predicate** choice = first; *choice; ++choice)
            if ((*choice)->test(value)) return true;
        return false;
    });
}
