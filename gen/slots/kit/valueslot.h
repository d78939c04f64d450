#pragma once

#include <new>

#include "api/message/identifiers.h"
#include "api/message/member.h"
#include "gen/type/slot.h"

// A slot whose member is one T. How the member is placed, constructed, copied and freed follows from T. A
// subclass only says what a new record holds (initial), and supplies its binders, convertor and filter.
template<class T, class Base = ATextSlot> class AValueSlot : public Base {
public:
    using Value = T;

    void realize(SlotMaster* master) override {
        Base::realize(master);
        master->allocateFor<T>(this, !startsZeroed());
        master->registerSlot(this, this->readOnly, this->optional);
    }
    member getMbr() override { return {this->offset, mbr_type<T>()}; }

    void ctor(void* record) override { new (this->memberIn(record)) T(initial()); }
    void dtor(void* record) override { valueOf(record).~T(); }
    void copy(void* toRecord, const void* fromRecord) override { valueOf(toRecord) = valueOf(fromRecord); }

protected:
    virtual T initial() { return {}; }
    virtual bool startsZeroed() { // true: the initial value is all zero bytes, so no ctor is needed
        if constexpr (std::is_trivially_copyable_v<T>) return initial() == T{};
        return false;
    }

    T& valueOf(void* record) const { return this->template valueIn<T>(record); }
    const T& valueOf(const void* record) const { return this->template valueIn<T>(record); }
};

// A value slot whose column is aligned to the right, as numbers are.
template<class T> class ANumericSlot : public AValueSlot<T> {
public:
    int getColumnAlignment() override { return ATextSlot::alignRight; }
};

// What every `id` does: gives the slot its binder, and returns the slot for chaining.
template<class Kind> Kind& bound(Kind& slot, IField* binder) {
    slot.field(binder);
    return slot;
}
