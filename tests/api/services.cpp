#include "api/services.h"

#include <gtest/gtest.h>

#include "base/reference.h"
#include "tests/print.h"
#include "wtk/winmgr/provider.h"

static string calls;

namespace {

class Service : public IService {
public:
    explicit Service(const char* name) : name(name) {}
    string getName() override { return name; }
    void init() override { calls += "init " + name + " "; }
    void start() override { calls += "start " + name + " "; }

private:
    string name;
};

struct Consumer : IObjectConsumer {
    void consume(IWindowProducer* producer) override {
        calls += producer ? "found " + producer->getSubtype() + " " : string("nothing ");
    }
};

} // namespace

TEST(Services, StartInOrderAndAreFoundByName) {
    Reference<Consumer> consumer = new Consumer;
    getServiceManager()->addService(nullptr);
    lookupObject("srvc", "Bridge", 0, consumer);
    for (const char* name : {"Interfaces", "Bridge"}) getServiceManager()->addService(new Service(name));
    getServiceManager()->initServices();
    getServiceManager()->startServices();
    lookupObject("srvc", "Bridge", 0, consumer);
    lookupObject("srvc", "bridge", 0, consumer);
    const Reference<IService> service = new Service("Files");
    EXPECT_EQ(castService(service, IWindowProducer::castId), service);
    EXPECT_EQ(castService(service, 111), nullptr);
    EXPECT_EQ(calls, "init Interfaces init Bridge start Interfaces start Bridge found Bridge nothing ");
}
