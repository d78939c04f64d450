#include "base/ienum.h"

#include "base/contains.h"

bool IEnum::offers(unsigned value) {
    vector<unsigned> all;
    values(all);
    return contains(all, value);
}

namespace {

class EnumEvent : public IEnumEvent {
public:
    EnumEvent(EventType type, unsigned value, bool more) : type(type), value(value), more(more) {}

    EventType getType() const override { return type; }
    unsigned getValue() const override { return value; }
    bool isMore() const override { return more; }

private:
    const EventType type;
    const unsigned value;
    const bool more;
};

} // namespace

IEnumEvent* createEnumEvent(IEnumEvent::EventType type, unsigned value, bool more) {
    return new EnumEvent(type, value, more);
}
