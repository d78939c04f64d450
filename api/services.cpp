#include "api/services.h"

#include "wtk/winmgr/provider.h"

namespace {

class ServiceManager : public IServiceManager, public IObjectProvider {
public:
    void addService(IService* service) override {
        if (!service) return;
        if (services.empty()) registerProvider("srvc", this);
        services.push_back(service);
    }
    void initServices() override {
        for (unsigned i = 0; i < services.size(); ++i) services[i]->init(); // init may add more services
    }
    void startServices() override {
        for (unsigned i = 0; i < services.size(); ++i) services[i]->start();
    }
    vector<Reference<IService>> getServices() override { return services; }
    void provide(const string& name, unsigned, IObjectConsumer* consumer) override {
        IWindowProducer* producer = nullptr;
        for (auto service = services.begin(); service != services.end() && !producer; ++service)
            producer = (*service)->getProducer(name);
        producer ? consumer->consume(producer) : consumer->lookupFailed(); // perhaps an add-on is missing
    }

private:
    vector<Reference<IService>> services;
};

} // namespace

IService* castService(IService* service, unsigned id) {
    return id == IWindowProducer::castId ? service : nullptr;
}

void* IService::cast(unsigned id) { return castService(this, id); }

IServiceManager* getServiceManager() {
    static auto& manager = *new Reference<IServiceManager>(new ServiceManager);
    return manager;
}
