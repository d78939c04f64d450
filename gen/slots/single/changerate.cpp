#include "gen/slots/single/changerate.h"

#include "gen/type/ctype.h"
#include "platform/types.h"
#include "values/convertors/rates.h"

namespace {

// In milliseconds. Over a shorter time, the jitter in the messages' arrival would distort the rate too much.
constexpr unsigned shortestInterval = 900;

template<class Count, IConvertor* (*createForm)()> class RateOf : public SChangeRate {
    struct Samples {
        Count rate; // must come first: getMbr() points at the start of the struct
        Count last;
        DWORD tick;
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
        type->addGenerated(this);
    }
    member getMbr() override { return {offset, mbr_type<Count>()}; }
    IConvertor* createConvertor() override { return createForm(); }
    void copy(void* toRecord, const void* fromRecord) override {
        valueIn<Samples>(toRecord) = valueIn<Samples>(fromRecord);
    }

    void generate(void* record) override {
        Samples& samples = valueIn<Samples>(record);
        const Count current = sourceSlot->valueIn<Count>(record);
        const DWORD now = GetTickCount(), passed = now - samples.tick;
        if (samples.begun && passed <= shortestInterval) return;

        const Count growth = current - samples.last;
        const bool wasReset = std::make_signed_t<Count>(growth) < 0;
        if (samples.begun && !wasReset) samples.rate = 1ull * growth * scale / passed;
        samples = {samples.rate, current, now, true};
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
