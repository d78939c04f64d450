#include "api/services.h"

#include "api/container/provider.h"
#include "base/reference.h"
#include "base/vector.h"

namespace {

class ServiceManager : public IServiceManager, public IObjectProvider {
public:
    void addService(IService* service) override {
        if (!service) return;
        if (services.empty()) registerProvider("srvc", this);
        services.push_back(service);
    }
    void initServices() override {
        for (auto& service : services) service->init();
    }
    void startServices() override {
        for (auto& service : services) service->start();
    }
    void provide(const string& name, unsigned, IObjectConsumer* consumer) override {
        IWindowProducer* producer = nullptr;
        for (auto service = services.begin(); service != services.end() && !producer; ++service)
            producer = (*service)->getProducer(name);
        consumer->consume(producer);
    }

private:
    vector<Reference<IService>> services;
};

} // namespace

IServiceManager* getServiceManager() {
    static auto& manager = *new Reference<IServiceManager>(new ServiceManager);
    return manager;
}
