#include "api/container/functionfactory.h"
#include "api/message/message.h"
#include "api/object/iobject.h"

namespace {

class FunctionObjectFactory : public IObjectFactory {
public:
    FunctionObjectFactory(ObjectMaker maker, unsigned kindField)
        : defaultMaker(maker), kindField(kindField) {}

    void addKind(unsigned kind, const string& name, ObjectMaker maker, bool listed) override {
        kinds.push_back({kind, name, maker, listed});
    }
    void setDefaultMaker(ObjectMaker maker) override { defaultMaker = maker; }
    IPacker* getPacker() override;
    IObject* create(const nv::message& message) override;
    IObject* createKind(unsigned kind) override { return createOfKind(kind, nv::message()); }
    void listKinds(vector<KindName>& names) override;

private:
    struct Kind {
        unsigned kind;
        string name;
        ObjectMaker maker;
        bool listed; // the user can add objects of this kind
    };

    IObject* createOfKind(unsigned kind, const nv::message& message);

    ObjectMaker defaultMaker; // may be null
    unsigned kindField;       // noID: all objects are of one kind
    vector<Kind> kinds;
};

} // namespace

static IObject* make(ObjectMaker maker, const nv::message& message) {
    return maker ? static_cast<IObject*>(maker(message)) : nullptr;
}

IPacker* FunctionObjectFactory::getPacker() {
    const Reference<IObject> prototype = make(defaultMaker, nv::message());
    return prototype ? prototype->getPacker() : nullptr;
}

IObject* FunctionObjectFactory::create(const nv::message& message) {
    if (kindField == noID) return make(defaultMaker, message);
    return createOfKind(message.getU32(kindField, noID), message);
}

IObject* FunctionObjectFactory::createOfKind(unsigned kind, const nv::message& message) {
    auto known =
        std::find_if(kinds.begin(), kinds.end(), [=](const Kind& other) { return other.kind == kind; });
    IObject* object = make(known == kinds.end() ? defaultMaker : known->maker, message);
    if (object) object->setID(noID);
    return object;
}

void FunctionObjectFactory::listKinds(vector<KindName>& names) {
    names.clear();
    for (auto& kind : kinds)
        if (kind.listed) names.push_back({kind.name, kind.kind});
}

IObjectFactory* createFunctionFactory(ObjectMaker maker, unsigned kindField) {
    return new FunctionObjectFactory(maker, kindField);
}
