#include "values/convertors/enums.h"

#include <string_view>

#include "base/characters.h"
#include "base/reference.h"
#include "values/kit/reader.h"

namespace {

class TableEnum : public IEnum {
public:
    void* cast(unsigned id) override { return id == castId ? static_cast<IEnum*>(this) : nullptr; }
};

bool answer(string* out, const char* name) {
    if (out) *out = name;
    return true;
}

class NamesEnum : public TableEnum {
public:
    explicit NamesEnum(const char** names) : names(names) {}

    void values(vector<unsigned>& out) override {
        for (unsigned i = 0; names[i]; ++i)
            if (*names[i]) out.push_back(i);
    }
    bool name(unsigned value, string* out) override {
        for (unsigned i = 0; names[i]; ++i)
            if (i == value) return answer(out, names[i]);
        return false;
    }
    bool offers(unsigned value) override { return name(value, nullptr) && *names[value]; }

private:
    const char** const names;
};

class MapEnum : public TableEnum {
public:
    explicit MapEnum(const MapEntry* rows) : rows(rows) {}

    void values(vector<unsigned>& out) override {
        for (auto* row = rows; row->name; ++row) out.push_back(row->value);
    }
    bool name(unsigned value, string* out) override {
        for (auto* row = rows; row->name; ++row)
            if (row->value == value) return answer(out, row->name);
        return false;
    }
    bool offers(unsigned value) override { return name(value, nullptr); }

private:
    const MapEntry* const rows;
};

class UnionEnum : public TableEnum {
public:
    UnionEnum(IEnum* first, IEnum* second) : first(first), second(second) {}

    void values(vector<unsigned>& out) override {
        vector<unsigned> others;
        first->values(out);
        second->values(others);
        out.insert(out.end(), others.begin(), others.end());
    }
    bool name(unsigned value, string* out) override {
        return first->name(value, out) || second->name(value, out);
    }
    bool offers(unsigned value) override { return first->offers(value) || second->offers(value); }
    IEventSource* getEventSource() override {
        // Held, because the next call may reach the same object, which would then replace and free this
        // source.
        const Reference<IEventSource> kept = first->getEventSource();
        return source = joinEventSources(kept, second->getEventSource());
    }

private:
    const Reference<IEnum> first, second;
    Reference<IEventSource> source;
};

class ExtraValueEnum : public TableEnum {
public:
    ExtraValueEnum(IEnum* inner, unsigned value, const char* name)
        : inner(inner), extraValue(value), extraName(name) {}

    void values(vector<unsigned>& out) override {
        inner->values(out);
        out.insert(out.begin(), 1, extraValue);
    }
    bool name(unsigned value, string* out) override {
        return value == extraValue ? answer(out, extraName) : inner->name(value, out);
    }
    bool offers(unsigned value) override { return value == extraValue || inner->offers(value); }
    IEventSource* getEventSource() override { return inner->getEventSource(); }

private:
    const Reference<IEnum> inner;
    const unsigned extraValue;
    const char* const extraName;
};

class JoinedEventSource : public IEventSource {
public:
    JoinedEventSource(IEventSource* first, IEventSource* second) : first(first), second(second) {}

    void addListener(EventListener* listener) override {
        first->addListener(listener);
        second->addListener(listener);
    }
    void removeListener(EventListener* listener) override {
        first->removeListener(listener);
        second->removeListener(listener);
    }

private:
    const Reference<IEventSource> first, second;
};

} // namespace

IEnum* createEnum(const char** names) { return new NamesEnum(names); }
IEnum* createEnum(const MapEntry* rows) { return new MapEnum(rows); }
IEnum* unionEnum(IEnum* first, IEnum* second) { return new UnionEnum(first, second); }
IEnum* extraValueEnum(IEnum* inner, unsigned value, const char* name) {
    return new ExtraValueEnum(inner, value, name);
}

bool findName(IEnum* names, unsigned value, string* name) {
    return names && names->name(value, name) && !name->empty();
}

string enumValueName(IEnum* names, unsigned value) {
    string name;
    return findName(names, value, &name) ? name : "unknown";
}

bool string2enum(const string& text, IEnum* names, unsigned* value) {
    vector<unsigned> values;
    if (names) names->values(values);
    string name;
    for (unsigned candidate : values) {
        if (!names->name(candidate, &name) || name != text) continue;
        *value = candidate;
        return true;
    }
    return false;
}

bool hasValue(IEnum* names, unsigned value) { return names && names->offers(value); }

IEventSource* joinEventSources(IEventSource* first, IEventSource* second) {
    if (!first) return second;
    return second ? new JoinedEventSource(first, second) : first;
}

string name2key(const char* name, unsigned length) {
    string key = string(std::string_view(name).substr(0, length));
    for (char& c : key) c = isBlank(c) ? '-' : toLowerCase(c);
    return key;
}
