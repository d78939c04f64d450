#include "values/convertors/accessors.h"

#include <bit>
#include <new>

#include "base/check.h"
#include "base/ip6address.h"
#include "values/kit/valueconvertor.h"
#include "values/kit/wrapper.h"

namespace {

template<class T> class ElementAccessor : public IAccessor {
public:
    unsigned elementSize() override { return sizeof(T); }
    void constructElement(void* element) override {
        if constexpr (std::is_trivially_copyable_v<T>)
            setValueAt(element, T());
        else
            new (element) T();
    }
    void destroyElement(void* element) override {
        if constexpr (!std::is_trivially_copyable_v<T>) static_cast<T*>(element)->~T();
    }
};

template<class T> class VectorAccessor : public ElementAccessor<T> {
public:
    unsigned count(const void* value) override { return list(value).size(); }
    void get(const void* value, unsigned index, void* element) override {
        if (index < list(value).size()) setValueAt(element, list(value)[index]);
    }
    void clear(void* value) override { list(value).clear(); }
    void append(void* value, const void* element) override { list(value).push_back(valueAt<T>(element)); }

private:
    static const vector<T>& list(const void* value) { return *static_cast<const vector<T>*>(value); }
    static vector<T>& list(void* value) { return *static_cast<vector<T>*>(value); }
};

class PairArrayAccessor : public ElementAccessor<NumberPair> {
public:
    unsigned count(const void* value) override { return (words(value).size() + 1) / 2; }
    void get(const void* value, unsigned index, void* element) override {
        const auto& all = words(value);
        auto& pair = *static_cast<NumberPair*>(element);
        if (2 * index < all.size()) pair.first = all[2 * index];
        if (2 * index + 1 < all.size()) pair.second = all[2 * index + 1];
    }
    void clear(void* value) override { static_cast<vector<unsigned>*>(value)->clear(); }
    void append(void* value, const void* element) override {
        const auto& pair = *static_cast<const NumberPair*>(element);
        auto& all = *static_cast<vector<unsigned>*>(value);
        all.push_back(pair.first);
        all.push_back(pair.second);
    }

private:
    static const vector<unsigned>& words(const void* value) {
        return *static_cast<const vector<unsigned>*>(value);
    }
};

// The position of the index-th set bit, counting from 0 and from the lowest bit.
unsigned bitAt(unsigned word, unsigned index) {
    for (; index; --index) word &= word - 1;
    return std::countr_zero(word);
}

class BitsAccessor : public ElementAccessor<unsigned> {
public:
    unsigned count(const void* value) override { return std::popcount(bits(value).first); }
    void get(const void* value, unsigned index, void* element) override {
        *static_cast<unsigned*>(element) = bitAt(bits(value).first, index);
    }
    void clear(void* value) override { static_cast<NumberPair*>(value)->first = 0; }
    void append(void* value, const void* element) override {
        const unsigned bit = 1u << *static_cast<const unsigned*>(element) % 32;
        auto& [in, out] = *static_cast<NumberPair*>(value);
        in |= bit;
        out &= ~bit;
    }

private:
    static const NumberPair& bits(const void* value) { return *static_cast<const NumberPair*>(value); }
};

class TristateAccessor : public ElementAccessor<Tristate> {
public:
    unsigned count(const void* value) override { return std::popcount(all(value)); }
    void get(const void* value, unsigned index, void* element) override {
        const unsigned bit = bitAt(all(value), index);
        *static_cast<Tristate*>(element) = {bit, !(static_cast<const NumberPair*>(value)->first >> bit & 1)};
    }
    void clear(void* value) override { *static_cast<NumberPair*>(value) = {}; }
    void append(void* value, const void* element) override {
        const auto& [bit, negated] = *static_cast<const Tristate*>(element);
        auto& [plain, negative] = *static_cast<NumberPair*>(value);
        (negated ? negative : plain) |= 1u << bit % 32;
    }

private:
    static unsigned all(const void* value) {
        const auto& [plain, negative] = *static_cast<const NumberPair*>(value);
        return plain | negative;
    }
};

class TristateArrayAccessor : public ElementAccessor<Tristate> {
    struct Lists {
        vector<unsigned> plain, negated;
    };

public:
    unsigned count(const void* value) override {
        return lists(value).plain.size() + lists(value).negated.size();
    }
    void get(const void* value, unsigned index, void* element) override {
        const auto& [plain, negated] = lists(value);
        const bool negative = index >= plain.size();
        *static_cast<Tristate*>(element) = {negative ? negated[index - plain.size()] : plain[index],
                                            negative};
    }
    void clear(void* value) override {
        static_cast<Lists*>(value)->plain.clear();
        static_cast<Lists*>(value)->negated.clear();
    }
    void append(void* value, const void* element) override {
        const auto& [number, negative] = *static_cast<const Tristate*>(element);
        auto& [plain, negated] = *static_cast<Lists*>(value);
        (negative ? negated : plain).push_back(number);
    }

private:
    static const Lists& lists(const void* value) { return *static_cast<const Lists*>(value); }
};

class TupleAccessor : public IAccessor {
public:
    TupleAccessor(const member& secondPart, IAccessor* first, const member& firstArray, IAccessor* second,
                  const member& secondArray)
        : secondPart(secondPart), firstArray(firstArray), secondArray(secondArray), first(first),
          second(second) {}

    unsigned elementSize() override { return secondPart.offset + second->elementSize(); }
    void constructElement(void* element) override {
        first->constructElement(element);
        second->constructElement(partOf(element, secondPart));
    }
    void destroyElement(void* element) override {
        first->destroyElement(element);
        second->destroyElement(partOf(element, secondPart));
    }

    unsigned count(const void* value) override {
        return std::min(first->count(partOf(value, firstArray)), second->count(partOf(value, secondArray)));
    }
    void get(const void* value, unsigned index, void* element) override {
        first->get(partOf(value, firstArray), index, element);
        second->get(partOf(value, secondArray), index, partOf(element, secondPart));
    }
    void clear(void* value) override {
        first->clear(partOf(value, firstArray));
        second->clear(partOf(value, secondArray));
    }
    void append(void* value, const void* element) override {
        first->append(partOf(value, firstArray), element);
        second->append(partOf(value, secondArray), partOf(element, secondPart));
    }

private:
    const member secondPart, firstArray, secondArray;
    const Reference<IAccessor> first, second;
};

class MultiConvertor : public ShownWrapper {
public:
    MultiConvertor(IAccessor* accessor, IConvertor* element, bool skipUnset)
        : ShownWrapper(element), accessor(accessor), skipUnset(skipUnset) {}

    string toString(const void* value) override {
        Element scratch(accessor);
        string text;
        bool first = true;
        for (unsigned i = 0, count = accessor->count(value); i < count; ++i) {
            const void* element = scratch.take(value, i);
            if (skipUnset && !inner->isSet(element)) continue;
            if (!first) text += ", ";
            text += inner->toString(element);
            first = false;
        }
        return text;
    }
    bool isSet(const void* value) override { return accessor->count(value) != 0; }
    void clear(void*) override {}

    bool less(const void* a, const void* b) override {
        Element scratchOfA(accessor), scratchOfB(accessor);
        const unsigned countOfA = accessor->count(a), countOfB = accessor->count(b);
        for (unsigned i = 0; i < countOfA && i < countOfB; ++i) {
            const void *elementOfA = scratchOfA.take(a, i), *elementOfB = scratchOfB.take(b, i);
            if (inner->less(elementOfA, elementOfB)) return true;
            if (inner->less(elementOfB, elementOfA)) return false;
        }
        return countOfA < countOfB;
    }
    int getCategory(const void* value) override {
        if (!isSet(value)) return -1;
        return inner->getCategory(Element(accessor).take(value, 0));
    }
    string getCategoryName(const void* value) override {
        if (!isSet(value)) return {};
        return inner->getCategoryName(Element(accessor).take(value, 0));
    }

private:
    const Reference<IAccessor> accessor;
    const bool skipUnset;
};

} // namespace

Element::Element(IAccessor* accessor) : accessor(accessor) {
    check(accessor->elementSize() <= sizeof storage);
    accessor->constructElement(storage);
}

IAccessor* arrayAccessor() { return new VectorAccessor<unsigned>; }
IAccessor* bigArrayAccessor() { return new VectorAccessor<unsigned long long>; }
IAccessor* stringArrayAccessor() { return new VectorAccessor<string>; }
IAccessor* rawArrayAccessor() { return new VectorAccessor<vector<unsigned char>>; }
IAccessor* ip6ArrayAccessor() { return new VectorAccessor<IP6Address>; }
IAccessor* pairArrayAccessor() { return new PairArrayAccessor; }
IAccessor* bitsAccessor() { return new BitsAccessor; }
IAccessor* tristateAccessor() { return new TristateAccessor; }
IAccessor* tristateArrayAccessor() { return new TristateArrayAccessor; }
IAccessor* tupleAccessor(const member& secondPart, IAccessor* first, const member& firstArray,
                         IAccessor* second, const member& secondArray) {
    return new TupleAccessor(secondPart, first, firstArray, second, secondArray);
}
IConvertor* multiConvertor(IAccessor* accessor, IConvertor* element, bool skipUnset) {
    return new MultiConvertor(accessor, element, skipUnset);
}
