#pragma once

#include <cstddef>

#include "api/message/member.h"
#include "base/iconvertor.h"
#include "base/reference.h"

// Gives access to the elements of a field that holds a list, however the list is stored. `get` copies an
// element into scratch space that constructElement has prepared and destroyElement cleans up; class Element
// calls both.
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

// Elements are NumberPairs, stored in one vector<unsigned> as first, second, first, second, ...
IAccessor* pairArrayAccessor();
// Elements are bit numbers, stored as two words: the bits that are set, and those left out on purpose.
IAccessor* bitsAccessor();
// Elements are Tristates of bit numbers, stored as two words: the plain bits, and the negated bits.
IAccessor* tristateAccessor();
// Elements are Tristates, stored in two vector<unsigned>: the plain values, and the negated values.
IAccessor* tristateArrayAccessor();

// Joins two parallel lists into one list of pairs. A pair holds the first list's element at its start, and
// the second list's element at `secondPart`.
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

// Shows all elements in one text, "a, b, c", and reads no text. skipUnset leaves out the elements for which
// element->isSet is false. Lists sort element by element, and group by their first element.
IConvertor* multiConvertor(IAccessor* accessor, IConvertor* element, bool skipUnset);
