#include <algorithm>

#include "base/contains.h"
#include "values/filters/filter.h"
#include "values/filters/filters.h"

namespace {

// Offers the operators and values of the inner filter. `wrap` makes this filter's condition from the inner
// filter's condition; it is not called when the inner filter can't read the text.
template<class Wrap> class WrappingFilter : public IFilter {
public:
    WrappingFilter(IFilter* inner, Wrap wrap) : inner(inner), wrap(std::move(wrap)) {}

    void operators(vector<unsigned>& out) override { inner->operators(out); }
    IEnum* valueEnum() override { return inner->valueEnum(); }
    IFilterPredicate* createPredicate(unsigned op, const string& text) override {
        const Reference<IFilterPredicate> condition = inner->createPredicate(op, text);
        return condition ? wrap(op, condition) : nullptr;
    }

private:
    const Reference<IFilter> inner;
    const Wrap wrap;
};

class UnionFilter : public IFilter {
public:
    explicit UnionFilter(const vector<Reference<IFilter>>& parts) : parts(parts) {}

    void operators(vector<unsigned>& out) override {
        vector<unsigned> all;
        for (auto& part : parts) part->operators(all);
        for (unsigned op : all)
            if (!has(out, op)) out.push_back(op);
    }
    // Only the parts that offer the operator are asked: otherwise an address filter would take the 10 of "<
    // 10" for an address.
    IFilterPredicate* createPredicate(unsigned op, const string& text) override {
        for (auto& part : parts) {
            vector<unsigned> offered;
            part->operators(offered);
            if (!has(offered, op)) continue;
            if (auto* condition = part->createPredicate(op, text)) return condition;
        }
        return nullptr;
    }
    bool routerSide() override {
        return std::any_of(parts.begin(), parts.end(), [](auto& part) { return part->routerSide(); });
    }

private:
    static bool has(const vector<unsigned>& operators, unsigned op) { return contains(operators, op); }

    const vector<Reference<IFilter>> parts;
};

} // namespace

IFilter* optFilter(const member& presence, IFilter* inner) {
    return new WrappingFilter(inner, [=](unsigned op, const Reference<IFilterPredicate>& condition) {
        return new Condition([=](const void* record) {
            const bool present = valueAt<unsigned char>(partOf(record, presence)) != 0;
            return present ? condition->test(record) : IFilter::isNegative(op);
        });
    });
}

IFilter* notFilter(const member&, IFilter* inner) {
    return new WrappingFilter(inner, [](unsigned, const Reference<IFilterPredicate>& condition) {
        return new Condition([=](const void* record) { return condition->test(record); });
    });
}

IFilter* multiFilter(const member& list, IAccessor* accessor, IFilter* element) {
    auto wrap = [list, accessor = Reference<IAccessor>(accessor)](
                    unsigned op, const Reference<IFilterPredicate>& condition) {
        return new Condition([=](const void* record) {
            const void* value = partOf(record, list);
            const unsigned count = accessor->count(value);
            if (count == 0) return IFilter::isNegative(op);
            const bool wantsOne = op == IFilter::Contains; // the other operators need every element to pass
            Element scratch(accessor);
            for (unsigned i = 0; i < count; ++i)
                if (condition->test(scratch.take(value, i)) == wantsOne) return wantsOne;
            return !wantsOne;
        });
    };
    return new WrappingFilter(element, wrap);
}

IFilter* unionFilter(const vector<Reference<IFilter>>& parts) { return new UnionFilter(parts); }
