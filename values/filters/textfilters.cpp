#include "values/convertors/booleans.h"
#include "values/convertors/enums.h"
#include "values/filters/filter.h"
#include "values/filters/filters.h"

namespace {

constexpr std::initializer_list<unsigned> textOperators = {IFilter::Contains, IFilter::ContainsNot,
                                                           IFilter::Is, IFilter::IsNot};

// `textOf` answers a pointer to the field's text, or null if the field has none. It is given a spare string
// in which it may build that text.
template<class Text> IFilter* createTextFilter(const member& m, IEnum* names, Text textOf) {
    auto create = [=](unsigned op, const string& wanted) -> IFilterPredicate* {
        if (op > IFilter::IsNot) return nullptr;
        const bool whole = op == IFilter::Is || op == IFilter::IsNot;
        return new Condition([=](const void* record) {
            string space;
            const string* text = textOf(partOf(record, m), space);
            const bool matches = text && (whole ? *text == wanted : text->find(wanted) != string::npos);
            return matches != IFilter::isNegative(op);
        });
    };
    return new FilterOf(textOperators, names, create);
}

// A filter with the choices "yes" and "no": a row passes if `holds`, applied to its field, gives that answer.
template<class T, class Test> IFilter* createBoolFilter(const member& m, Test holds) {
    static const char* answers[] = {"no", "yes", nullptr};
    auto create = [=](unsigned, const string& text) -> IFilterPredicate* {
        bool wanted;
        if (!parseBool(text, &wanted)) return nullptr;
        return createCondition<T>(m, [=](T field) { return holds(field) == wanted; });
    };
    return new FilterOf({IFilter::Is}, createEnum(answers), create);
}

} // namespace

IFilter* textFilter(const member& m, IEnum* names) {
    return createTextFilter(m, names,
                            [](const void* field, string&) { return static_cast<const string*>(field); });
}

IFilter* objectTypeFilter(const member& m, IConvertor* shown, IEnum* names) {
    return createTextFilter(m, names,
                            [shown = Reference<IConvertor>(shown)](const void* field, string& text) {
                                text = shown->toString(field);
                                return &text;
                            });
}

IFilter* enumValueFilter(const member& m, IEnum* names) {
    return createTextFilter(m, names, [names = Reference<IEnum>(names)](const void* field, string& text) {
        return names && names->name(valueAt<unsigned>(field), &text) ? &text : nullptr;
    });
}

IFilter* setFilter(const member& m, IEnum* names) {
    auto create = [m, names = Reference<IEnum>(names)](unsigned op, const string& text) -> IFilterPredicate* {
        unsigned value;
        if (op > IFilter::ContainsNot || !string2enum(text, names, &value)) return nullptr;
        return createCondition<unsigned>(m, [=](unsigned set) {
            const bool contains = set >> value % 32 & 1;
            return contains != IFilter::isNegative(op);
        });
    };
    return new FilterOf({IFilter::Contains, IFilter::ContainsNot}, names, create);
}

IFilter* boolFilter(const member& m) {
    return createBoolFilter<unsigned char>(m, [](unsigned char field) { return field != 0; });
}

IFilter* invBoolFilter(const member& m) {
    return createBoolFilter<unsigned char>(m, [](unsigned char field) { return field == 0; });
}

IFilter* bitFilter(const member& m, unsigned value) {
    return createBoolFilter<unsigned>(m, [=](unsigned field) { return field == value; });
}
