#include "api/message/message.h"
#include "base/address.h"
#include "values/convertors/mac.h"
#include "values/convertors/networks.h"
#include "values/filters/filter.h"
#include "values/filters/filters.h"

namespace {

constexpr std::initializer_list<unsigned> membership = {IFilter::In, IFilter::NotIn};

// A filter whose text is a range of addresses. `isIn` answers whether the field, a T in network byte order,
// lies in the range, which it gets in host byte order.
template<class T, class Test> IFilter* createRangeFilter(const member& m, Test isIn) {
    auto create = [=](unsigned op, const string& text) -> IFilterPredicate* {
        unsigned first, last;
        if (!string2ipRange(text, &first, &last)) return nullptr;
        const NumberPair range = {ip4Swapped(first), ip4Swapped(last)};
        return createCondition<T>(
            m, [=](const T& field) { return isIn(field, range) != (op == IFilter::NotIn); });
    };
    return new FilterOf(membership, nullptr, create);
}

bool lies(unsigned address, const NumberPair& range) {
    return range.first <= ip4Swapped(address) && ip4Swapped(address) <= range.second;
}

class NetworkCondition : public IRouterPredicate {
public:
    NetworkCondition(const member& m, unsigned op, const NumberPair& wanted, const nv::message& forRouter)
        : m(m), op(op), wanted(wanted), forRouter(forRouter) {}

    bool test(const void* record) override {
        const auto network = valueAt<NumberPair>(partOf(record, m));
        if (op == IFilter::Is) return network == wanted;
        const auto [address, mask] = network;
        const bool inside =
            (address & wanted.second) == wanted.first && ((address | ~mask) & wanted.second) == wanted.first;
        return inside != (op == IFilter::NotIn);
    }
    nv::message message() override { return forRouter; }

private:
    const member m;
    const unsigned op;
    const NumberPair wanted;
    const nv::message forRouter;
};

class NetworkFilter : public IFilter {
public:
    NetworkFilter(const member& m, IField* binder) : m(m), binder(binder) {}

    void operators(vector<unsigned>& out) override {
        out.push_back(In);
        out.push_back(Is);
        if (!binder) out.push_back(NotIn); // the router has no "not in" operator
    }
    IFilterPredicate* createPredicate(unsigned op, const string& text) override {
        NumberPair wanted;
        if (!string2network(text, &wanted.first, &wanted.second) || (wanted.first & ~wanted.second))
            return nullptr;
        return new NetworkCondition(m, op, wanted, messageFor(op, wanted));
    }
    bool routerSide() override { return binder; }

private:
    nv::message messageFor(unsigned op, NumberPair wanted) {
        constexpr nv::u32_id kind(0xfe0017);
        constexpr unsigned inside = 6, equal = 0;
        nv::message message;
        if (!binder) return message;
        message.setU32(kind.tag(), op == In ? inside : equal);
        binder->pack(message, &wanted);
        return message;
    }

    const member m;
    const Reference<IField> binder;
};

} // namespace

IFilter* ipAddressFilter(const member& m) { return createRangeFilter<unsigned>(m, lies); }

IFilter* networkFilter(const member& m) {
    return createRangeFilter<NumberPair>(m, [](const NumberPair& field, const NumberPair& range) {
        return lies(field.first, range) && ip4Swapped(field.second) <= range.second;
    });
}

IFilter* networkEnumFilter(const member& m, IField* binder) { return new NetworkFilter(m, binder); }

IFilter* macAddressFilter(const member& m) {
    using Bytes = vector<unsigned char>;
    auto create = [=](unsigned op, const string& text) -> IFilterPredicate* {
        Bytes prefix;
        if (!string2mac(text, &prefix, false)) return nullptr;
        return createCondition<Bytes>(m, [=](const Bytes& field) {
            if (!field.empty() && field.size() != macSize) return false; // not a MAC address
            const bool begins =
                prefix.size() <= field.size() && std::equal(prefix.begin(), prefix.end(), field.begin());
            return begins != (op == IFilter::NotIn);
        });
    };
    return new FilterOf(membership, nullptr, create);
}
