#pragma once

#include <cstddef>

#include "api/message/member.h"
#include "base/iconvertor.h"
#include "base/reference.h"

// Walks the elements of one field that holds many, however they are stored. Elements are copied into a
// scratch element, which the accessor itself makes and destroys (class Element does both).
class IAccessor : public IBase {
public:
    virtual unsigned elementSize() = 0;
    virtual void constructElement(void* element) = 0;
    virtual void destroyElement(void* element) = 0;

    virtual unsigned count(const void* value) = 0;
    virtual void get(const void* value, unsigned index, void* element) = 0; // index below the count
    virtual void clear(void* value) = 0;
    virtual void append(void* value, const void* element) = 0;
};

// Vectors of plain elements.
IAccessor* arrayAccessor();       // unsigned
IAccessor* bigArrayAccessor();    // unsigned long long
IAccessor* stringArrayAccessor(); // string
IAccessor* rawArrayAccessor();    // vector<unsigned char>
IAccessor* ip6ArrayAccessor();    // IP6Address

// A number that may be negated.
struct Tristate {
    unsigned value = 0;
    bool negated = false;

    friend bool operator==(const Tristate&, const Tristate&) = default;
};

IAccessor* pairArrayAccessor();     // NumberPair: a vector<unsigned> holds first, second, first, second, ...
IAccessor* bitsAccessor();          // bit numbers: a word of those that are set, and one of those left out
IAccessor* tristateAccessor();      // Tristate: a word of plain bits, and one of negated bits
IAccessor* tristateArrayAccessor(); // Tristate: a vector<unsigned> of plain values, and one of negated values

// Two lists side by side. An element has that of the first at its start and that of the second at the member.
IAccessor* tupleAccessor(const member& secondPart, IAccessor* first, const member& firstArray,
                         IAccessor* second, const member& secondArray);

// One scratch element, on the stack.
class Element {
public:
    static constexpr unsigned maxSize = 256;

    explicit Element(IAccessor* accessor);
    Element(const Element&) = delete;
    Element& operator=(const Element&) = delete;
    ~Element() { accessor->destroyElement(storage); }

    void* take(const void* value, unsigned index) {
        accessor->get(value, index, storage);
        return storage;
    }

private:
    IAccessor* const accessor; // outlives the element
    alignas(std::max_align_t) char storage[maxSize];
};

// All elements in one text, "a, b, c"; skipUnset leaves out those that the element's convertor calls not set.
// Nobody types it. Sorted element by element, grouped by the first.
IConvertor* multiConvertor(IAccessor* accessor, IConvertor* element, bool skipUnset);
