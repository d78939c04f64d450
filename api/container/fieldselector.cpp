#include "api/container/fieldselector.h"

#include "api/message/message.h"

namespace {

class FieldSelector : public IMapSelector {
public:
    FieldSelector(unsigned field, unsigned parentID) : field(field), parentID(parentID) {}

    void apply(nv::message& request) override { request.setU32(field, parentID); }
    bool matches(const nv::message& object) override {
        const unsigned* value = object.findU32(field);
        return value && *value == parentID;
    }

private:
    unsigned field, parentID;
};

} // namespace

IMapSelector* createFieldSelector(unsigned field, unsigned parentID) {
    return new FieldSelector(field, parentID);
}
