#include "gen/slots/commands/forget.h"

#include "gen/slots/kit/neighbours.h"
#include "gen/type/ctype.h"

namespace {

class SForget : public Slot {
public:
    explicit SForget(const char* slotName) : slotName(slotName) {}

    void realize(SlotMaster* master) override {
        type = master->getType();
        forgotten = &slotNamed(master, slotName, "sforget");
    }

    // The order of the rows doesn't matter: views load their values only after the whole form is built.
    void addView(IObjectPane*, void* record, bool, Views&) override {
        for (Slot* slot : type->slots) {
            if (!slot || (slot != forgotten && slot->parent != forgotten)) continue;
            slot->dtor(record);
            slot->ctor(record);
        }
    }

private:
    const char* const slotName;
    CType* type = nullptr;
    Slot* forgotten = nullptr;
};

} // namespace

Slot& sforget(const char* slotName) { return declare<SForget>(slotName); }
