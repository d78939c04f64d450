#include "values/convertors/lists.h"

#include <algorithm>

#include "base/reference.h"
#include "values/convertors/enums.h"
#include "values/convertors/numbers.h"
#include "values/kit/limits.h"
#include "values/kit/reader.h"

namespace {

using Numbers = vector<unsigned>;

// Reads items separated by commas up to the end of the text, each with readItem. mayEndOpen allows the text
// to be empty or to end with a comma.
template<class ReadItem> bool readItems(std::string_view text, bool mayEndOpen, ReadItem readItem) {
    TextReader reader(text);
    do {
        reader.skipBlanks();
        if (reader.atEnd()) return mayEndOpen;
        if (!readItem(reader)) return false;
        reader.skipBlanks();
    } while (reader.take(','));
    return reader.atEnd();
}

template<class T> bool readNumber(TextReader& reader, Numbers& list, unsigned base) {
    T number;
    if (!reader.read(number, base)) return false;
    list.push_back(static_cast<unsigned>(number));
    return true;
}

// A name matches only when it is the whole item, because one name may be the beginning of another.
bool readName(TextReader& reader, IEnum* names, const Numbers& named, Numbers& list) {
    string name;
    for (unsigned value : named) {
        if (!findName(names, value, &name) || !reader.rest().starts_with(name)) continue;
        TextReader behind = reader;
        behind.skip(name.size());
        behind.skipBlanks();
        if (!behind.atEnd() && behind.peek() != ',') continue;
        list.insert(list.end(), 2, value);
        reader = behind;
        return true;
    }
    return false;
}

template<class T> class ListConvertor : public ValueConvertor<Numbers> {
public:
    ListConvertor(unsigned base, T min, T max) : base(base), min(min), max(max) {}

protected:
    bool read(const string& text, Numbers& list) override {
        if (readList(text, list)) return true;
        list.clear();
        return false;
    }
    virtual bool readList(const string& text, Numbers& list) = 0;

    string print(const Numbers& list) override {
        string text;
        for (unsigned number : list) {
            if (!text.empty()) text += ',';
            text += ShortText().add(static_cast<T>(number), shownBase(base)).view();
        }
        return text;
    }

    bool accepts(const Numbers& list) override {
        return std::all_of(list.begin(), list.end(), [this](unsigned number) {
            return min <= static_cast<T>(number) && static_cast<T>(number) <= max;
        });
    }

    bool before(const Numbers& a, const Numbers& b) override {
        return std::lexicographical_compare(
            a.begin(), a.end(), b.begin(), b.end(),
            [](unsigned x, unsigned y) { return static_cast<T>(x) < static_cast<T>(y); });
    }

    const unsigned base;
    const T min, max;
};

class NumberListConvertor : public ListConvertor<unsigned> {
public:
    using ListConvertor::ListConvertor;

    string describe() override { return "list of numbers"; }

protected:
    bool readList(const string& text, Numbers& list) override { return string2numberList(text, &list, base); }
};

class RangeListConvertor : public ListConvertor<unsigned> {
public:
    RangeListConvertor(unsigned base, unsigned min, unsigned max, unsigned fullFrom, unsigned fullTo,
                       IEnum* names)
        : ListConvertor(base, min, max), names(names) {
        if (fullFrom != fullTo) full = {fullFrom, fullTo};
    }

    bool isSet(const void* value) override {
        const auto& list = valueAt<Numbers>(value);
        return list.size() >= 2 && !(list == full);
    }
    void clear(void* value) override { setValueAt(value, full); }
    string describe() override { return "list of ranges"; }

protected:
    string print(const Numbers& list) override {
        string text, name;
        for (unsigned i = 0; i < list.size(); i += 2) {
            const unsigned from = list[i], to = i + 1 < list.size() ? list[i + 1] : from;
            if (i) text += ',';
            if (from == to && findName(names, from, &name)) {
                text += name;
                continue;
            }
            ShortText item;
            item.add(from, shownBase(base));
            if (from != to) (item << '-').add(to, shownBase(base));
            text += item.view();
        }
        return text;
    }

    bool readList(const string& text, Numbers& list) override {
        return string2rangeList(text, &list, base, names);
    }

    bool before(const Numbers& a, const Numbers& b) override {
        for (unsigned i = 0; i < a.size() && i < b.size(); i += 2)
            if (a[i] != b[i]) return a[i] < b[i];
        return a.size() < b.size();
    }

private:
    Numbers full;
    const Reference<IEnum> names;
};

template<class T> class CountedListConvertor : public ListConvertor<T> {
public:
    CountedListConvertor(unsigned minCount, unsigned maxCount, unsigned base, T min, T max)
        : ListConvertor<T>(base, min, max), minCount(minCount), maxCount(maxCount) {}

    string describe() override {
        ShortText text;
        describeLimits(text,
                       {"list of numbers greater then ", "list of numbers in range ", "list of numbers"},
                       this->min, this->max, [](T limit) { return limit; });
        const bool limited = maxCount != 0xFFFFFFFF;
        if (minCount || limited) text << " with";
        if (minCount) text << " at least " << minCount;
        if (minCount && limited) text << " and";
        if (limited) text << " at most " << maxCount;
        if (minCount || limited) text << " elements";
        return text;
    }

protected:
    bool readList(const string& text, Numbers& list) override {
        list.clear();
        return readItems(text, false,
                         [&](TextReader& reader) { return readNumber<T>(reader, list, this->base); });
    }
    bool accepts(const Numbers& list) override {
        return ListConvertor<T>::accepts(list) && minCount <= list.size() && list.size() <= maxCount;
    }

private:
    const unsigned minCount, maxCount;
};

} // namespace

IConvertor* numberListConvertor(unsigned base, unsigned min, unsigned max) {
    return new NumberListConvertor(base, min, max);
}

IConvertor* rangeListConvertor(unsigned base, unsigned min, unsigned max, unsigned fullFrom, unsigned fullTo,
                               IEnum* names) {
    return new RangeListConvertor(base, min, max, fullFrom, fullTo, names);
}

IConvertor* countedListConvertor(unsigned minCount, unsigned maxCount, unsigned base, unsigned min,
                                 unsigned max) {
    return new CountedListConvertor<unsigned>(minCount, maxCount, base, min, max);
}

IConvertor* countedIntegerListConvertor(unsigned minCount, unsigned maxCount, unsigned base, int min,
                                        int max) {
    return new CountedListConvertor<int>(minCount, maxCount, base, min, max);
}

bool string2numberList(std::string_view text, vector<unsigned>* list, unsigned base) {
    list->clear();
    return readItems(text, true,
                     [=](TextReader& reader) { return readNumber<unsigned>(reader, *list, base); });
}

bool string2rangeList(std::string_view text, vector<unsigned>* list, unsigned base, IEnum* names) {
    Numbers named;
    if (names) names->values(named);
    list->clear();
    return readItems(text, true, [&](TextReader& reader) {
        if (readName(reader, names, named, *list)) return true;
        if (!readNumber<unsigned>(reader, *list, base)) return false;
        reader.skipBlanks();
        if (reader.take('-')) return readNumber<unsigned>(reader, *list, base);
        list->push_back(list->back());
        return true;
    });
}
