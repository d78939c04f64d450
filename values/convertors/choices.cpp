/*
 * Shows and reads numbers that have names in a list. One convertor takes listed names only, two
 * others fall back on an inner convertor for the remaining values, and the last shows a set of
 * bits as names. The fallback pair shares its parsing, which tries the names first and then hands
 * the text to the inner convertor. Lists are held by reference, and a null list is allowed
 * throughout.
 */
#include "values/convertors/choices.h"

#include "base/numberpair.h"
#include "values/convertors/enums.h"
#include "values/kit/valueconvertor.h"
#include "values/kit/wrapper.h"

namespace {

IEventSource* sourceOf(IEnum* names) { return names ? names->getEventSource() : nullptr; }

class EnumConvertor : public ValueConvertor<unsigned> {
public:
    EnumConvertor(IEnum* names, unsigned defaultValue, bool byNumber)
        : names(names), defaultValue(defaultValue), byNumber(byNumber) {}

    void* cast(unsigned id) override {
        // The result travels as void*, so it must be converted to exactly IEnum* first; the
        // receiver casts it back to that type.
        return id == IEnum::castId ? static_cast<IEnum*>(names) : IConvertor::cast(id);
    }
    bool isSet(const void* value) override { return hasValue(names, valueAt<unsigned>(value)); }
    void clear(void* value) override { setValueAt(value, defaultValue); }
    string describe() override { return "selection"; }
    IEventSource* getEventSource() override { return sourceOf(names); }
    int getCategory(const void* value) override { return static_cast<int>(valueAt<unsigned>(value)); }
    unsigned getAttrs(const void* value) override {
        return names ? names->attrs(valueAt<unsigned>(value)) : 0;
    }

protected:
    string print(const unsigned& value) override { return enumValueName(names, value); }
    bool read(const string& text, unsigned& value) override {
        // Set first, so that a text that isn't found doesn't leave the old selection in place.
        value = 0xFFFFFFFF;
        return string2enum(text, names, &value);
    }
    bool before(const unsigned& a, const unsigned& b) override {
        if (byNumber) return a < b;
        // Without a list there are no names to compare, so all values are equal.
        if (a == b || !names) return false;
        string nameOfA, nameOfB; // values without a name come first
        const bool named = names->name(a, &nameOfA);
        // An unnamed `a` precedes a named `b`, and an unnamed `b` never follows anything. Two
        // numbers with the same name are equal.
        return names->name(b, &nameOfB) && (!named || nameOfA < nameOfB);
    }

private:
    const Reference<IEnum> names;
    const unsigned defaultValue;
    const bool byNumber;
};

// The base of the two convertors that take a name from a list, or else any text that the inner convertor
// takes.
class NamedConvertor : public Wrapper {
public:
    NamedConvertor(IEnum* names, IConvertor* inner) : Wrapper(inner), names(names) {}

    IEventSource* getEventSource() override {
        // Held, because the next call may reach the same object, which would then replace and free this
        // source.
        const Reference<IEventSource> kept = sourceOf(names);
        return source = joinEventSources(kept, inner->getEventSource());
    }
    bool parse(void* value, const string& text) override {
        unsigned named;
        // A name wins over a text that the inner convertor could read too. The number is stored as
        // an unsigned, so the inner convertor must work on an unsigned in the same place.
        if (!string2enum(text, names, &named)) return inner->parse(value, unnamed(text));
        setValueAt(value, named);
        return true;
    }
    bool isValid(const string& text) override {
        unsigned named;
        return string2enum(text, names, &named) || inner->isValid(unnamed(text));
    }
    void setNoValue(void* value) override { inner->setNoValue(value); }
    bool takesText() override { return true; } // names can be typed even if `inner` takes no text

protected:
    // The part of a text that is passed to the inner convertor.
    virtual string unnamed(const string& text) { return text; }

    const Reference<IEnum> names;

private:
    Reference<IEventSource> source;
};

class NamedValueConvertor : public NamedConvertor {
public:
    using NamedConvertor::NamedConvertor;

    string toString(const void* value) override {
        const auto number = valueAt<unsigned>(value);
        return hasValue(names, number) ? enumValueName(names, number) : inner->toString(value);
    }
    bool isSet(const void* value) override {
        // A named value counts as set even if the inner convertor sees it as empty, such as a 0
        // that is called "disabled".
        return inner->isSet(value) || (names && names->name(valueAt<unsigned>(value), nullptr));
    }
};

// The list behind a NamedNumberConvertor.
class NamedNumbers : public IEnum {
public:
    NamedNumbers(IEnum* names, IConvertor* number) : names(names), number(number) {}

    void* cast(unsigned id) override { return id == castId ? static_cast<IEnum*>(this) : nullptr; }
    void values(vector<unsigned>& out) override {
        if (names) names->values(out);
    }
    // Only listed numbers are offered, although `name` also succeeds for unlisted ones within the
    // limits.
    bool offers(unsigned value) override { return hasValue(names, value); }
    bool name(unsigned value, string* out) override {
        // The number convertor sets the limits: its own text for the value is checked with its own
        // isValid. Within them, 1500 gives "1500 (jumbo)" and a number without a name gives just
        // its digits.
        string text = number->toString(&value), name;
        const bool named = findName(names, value, &name);
        if (!number->isValid(text)) { // a number outside the limits is shown by its name alone
            if (named && out) *out = name;
            return named;
        }
        if (named) text.append(" (").append(name).append(')');
        // `out` may be null when a caller only asks whether the value has a text.
        if (out) *out = text;
        return true;
    }

private:
    const Reference<IEnum> names;
    const Reference<IConvertor> number;
};

class NamedNumberConvertor : public NamedConvertor {
public:
    // The list gets the same names and inner convertor, so what it offers is written just as
    // toString writes it.
    NamedNumberConvertor(IEnum* names, IConvertor* inner)
        : NamedConvertor(names, inner), list(new NamedNumbers(names, inner)) {}

    void* cast(unsigned id) override {
        return id == IEnum::castId ? static_cast<IEnum*>(list) : IConvertor::cast(id);
    }
    string toString(const void* value) override { return enumValueName(list, valueAt<unsigned>(value)); }

protected:
    // Lets the shown form be typed back: "1500 (jumbo)" passes on "1500". Without " (" the search
    // gives npos and the whole text is passed on. The name in brackets isn't compared with the
    // list.
    string unnamed(const string& text) override { return text.substr(0, text.find(" (")); }

private:
    const Reference<IEnum> list;
};

class SetConvertor : public ShownConvertor<NumberPair> {
public:
    explicit SetConvertor(IEnum* names) : names(names) {}

    bool isSet(const void*) override { return true; }
    string describe() override { return "set"; }
    IEventSource* getEventSource() override { return sourceOf(names); }

protected:
    string print(const NumberPair& set) override {
        vector<unsigned> values;
        if (names) names->values(values);
        string text;
        for (unsigned value : values) {
            // The value is the number of its bit, so value 3 is a member when `first` contains 8.
            // The remainder keeps the shift below 32. Names appear in the order of the list.
            if (!(set.first >> value % 32 & 1)) continue;
            if (!text.empty()) text += ' ';
            text += enumValueName(names, value);
        }
        return text;
    }
    bool before(const NumberPair& a, const NumberPair& b) override {
        // Bits that are also in `second` don't count for the order: first 6 with second 4 compares
        // as 2.
        return (a.first & ~a.second) < (b.first & ~b.second);
    }

private:
    const Reference<IEnum> names;
};

} // namespace

IConvertor* enumConvertor(IEnum* names, unsigned defaultValue, bool byNumber) {
    return new EnumConvertor(names, defaultValue, byNumber);
}
IConvertor* namedValueConvertor(IEnum* names, IConvertor* inner) {
    return new NamedValueConvertor(names, inner);
}
IConvertor* namedNumberConvertor(IEnum* names, IConvertor* inner) {
    return new NamedNumberConvertor(names, inner);
}
IConvertor* setConvertor(IEnum* names) { return new SetConvertor(names); }
