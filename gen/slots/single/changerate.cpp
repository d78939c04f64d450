#include "gen/slots/single/changerate.h"

#include "api/routing/handler.h"
#include "gen/type/ctype.h"
#include "values/convertors/rates.h"

namespace {

// In milliseconds. Over a shorter time, the jitter in the messages' travel would distort the rate too much.
constexpr unsigned shortestInterval = 900;

// A counter begins at 0 again behind its highest number, but also when it is reset. Only a small step is
// taken for the first.
template<class Count> bool isGrowth(Count from, Count to) {
    const Count largest = ~Count(0) >> (to < from ? 8 : 1);
    return Count(to - from) <= largest;
}

template<class Count, IConvertor* (*createForm)()> class RateOf : public SChangeRate {
    struct Samples {
        Count rate; // must come first: getMbr() points at the start of the struct
        Count last;
        std::uint64_t askedAt; // when the router was asked for `last`
        bool begun;
    };

public:
    void realize(SlotMaster* master) override {
        readOnly = true;
        CType* const type = master->getType();
        sourceSlot = type && source ? type->slot(source) : nullptr;
        if (!sourceSlot || sourceSlot->getMbr().type != mbr_type<Count>())
            refuseDeclaration({"no counter <", source, "> for rate <", name, ">"});
        master->allocateFor<Samples>(this, false);
        type->addGenerated(this, sourceSlot);
    }
    member getMbr() override { return {offset, mbr_type<Count>()}; }
    IConvertor* createConvertor() override { return createForm(); }
    void copy(void* toRecord, const void* fromRecord) override {
        valueIn<Samples>(toRecord) = valueIn<Samples>(fromRecord);
    }

    void generate(void* record) override {
        Samples& samples = valueIn<Samples>(record);
        const Count current = sourceSlot->valueIn<Count>(record);
        const std::uint64_t askedAt = getQuestionTime();
        if (samples.begun && askedAt <= samples.askedAt + shortestInterval) return;

        const std::uint64_t passed = askedAt - samples.askedAt;
        if (samples.begun && isGrowth(samples.last, current))
            samples.rate = 1ull * Count(current - samples.last) * scale / passed;
        samples = {samples.rate, current, askedAt, true};
    }

private:
    Slot* sourceSlot = nullptr;
};

using SBigChangeRate = RateOf<unsigned long long, bigDecimalConvertor>;
using SBigBitChangeRate = RateOf<unsigned long long, bigBitrateConvertor>;

} // namespace

SChangeRate& schangeRate(const char* name) { return declareSlot<RateOf<unsigned, decimalConvertor>>(name); }
SChangeRate& sbigChangeRate(const char* name) { return declareSlot<SBigChangeRate>(name); }

SChangeRate& sbigBitChangeRate(const char* name) {
    SChangeRate& slot = declareSlot<SBigBitChangeRate>(name);
    slot.scale *= 8;
    return slot;
}
