#include "values/convertors/age.h"
#include "values/convertors/enums.h"
#include "values/convertors/intervals.h"
#include "values/convertors/numbers.h"
#include "values/filters/filter.h"
#include "values/filters/filters.h"
#include "values/kit/reader.h"

namespace {

constexpr std::initializer_list<unsigned> comparisons = {IFilter::Is,   IFilter::IsNot, IFilter::Below,
                                                         IFilter::UpTo, IFilter::Above, IFilter::From};
constexpr std::initializer_list<unsigned> rangeComparisons = {
    IFilter::Is,   IFilter::Contains, IFilter::ContainsNot, IFilter::Below,
    IFilter::UpTo, IFilter::Above,    IFilter::From};

template<class T> bool compare(unsigned op, T field, T value) {
    switch (op) {
    case IFilter::Is:
        return field == value;
    case IFilter::IsNot:
        return field != value;
    case IFilter::Below:
        return field < value;
    case IFilter::UpTo:
        return field <= value;
    case IFilter::Above:
        return field > value;
    case IFilter::From:
        return field >= value;
    default:
        return false;
    }
}

template<class T> bool compareRange(unsigned op, T from, T to, T value) {
    switch (op) {
    case IFilter::Contains:
        return from <= value && value <= to;
    case IFilter::ContainsNot:
        return value < from || value > to;
    case IFilter::Is:
        return from == value;
    case IFilter::Below:
    case IFilter::UpTo:
        return compare(op, to, value);
    case IFilter::Above:
    case IFilter::From:
        return compare(op, from, value);
    default:
        return false;
    }
}

// `read` parses the typed text into a T, and answers whether it succeeded.
template<class T, class Read> IFilter* createNumberFilter(const member& m, IEnum* names, Read read) {
    auto create = [=](unsigned op, const string& text) -> IFilterPredicate* {
        T value;
        if (!read(text, &value)) return nullptr;
        return createCondition<T>(m, [=](T field) { return compare(op, field, value); });
    };
    return new FilterOf(comparisons, names, create);
}

template<class T> IFilter* createRangeFilter(const member& m) {
    auto create = [=](unsigned op, const string& text) -> IFilterPredicate* {
        T value;
        if (text.empty() || !string2number(text, value)) return nullptr;
        return createCondition<NumberPair>(m, [=](const NumberPair& range) {
            return compareRange(op, static_cast<T>(range.first), static_cast<T>(range.second), value);
        });
    };
    return new FilterOf(rangeComparisons, nullptr, create);
}

} // namespace

IFilter* numberFilter(const member& m, unsigned base, IEnum* names) {
    return createNumberFilter<unsigned>(
        m, names, [base, names = Reference<IEnum>(names)](const string& text, unsigned* value) {
            if (string2enum(text, names, value)) return true;
            return base == 10 ? string2unit(text, value) : !text.empty() && string2number(text, *value, base);
        });
}

IFilter* integerFilter(const member& m) {
    return createNumberFilter<int>(m, nullptr, [](const string& text, int* value) {
        return !text.empty() && string2number(text, *value);
    });
}

IFilter* bigNumberFilter(const member& m) {
    return createNumberFilter<unsigned long long>(
        m, nullptr, [](const string& text, unsigned long long* value) {
            return !text.empty() && string2bigUnit("0" + text, value); // "k" alone is 0k
        });
}

IFilter* fixedPointFilter(const member& m, unsigned divisor) {
    return createNumberFilter<int>(
        m, nullptr, [=](const string& text, int* value) { return string2fixed(text, value, divisor); });
}

IFilter* intervalFilter(const member& m, unsigned divisor) {
    return createNumberFilter<unsigned>(m, nullptr, [=](const string& text, unsigned* value) {
        return string2interval(text, value, divisor);
    });
}

static IFilter* createAgeFilter(const member& m, unsigned divisor, unsigned (*measure)(unsigned, unsigned)) {
    auto create = [=](unsigned op, const string& text) -> IFilterPredicate* {
        unsigned age;
        if (!string2interval(text, &age, 1)) return nullptr;
        return createCondition<unsigned>(m, [=](unsigned stamp) {
            return stamp == neverHappened ? op == IFilter::IsNot : compare(op, measure(stamp, divisor), age);
        });
    };
    return new FilterOf(comparisons, nullptr, create);
}

IFilter* ageFilter(const member& m, unsigned divisor) { return createAgeFilter(m, divisor, ageOf); }
IFilter* countdownFilter(const member& m, unsigned divisor) {
    return createAgeFilter(m, divisor, remainingUntil);
}

IFilter* rangeFilter(const member& m) { return createRangeFilter<unsigned>(m); }
IFilter* integerRangeFilter(const member& m) { return createRangeFilter<int>(m); }
