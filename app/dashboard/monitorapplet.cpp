#include "app/dashboard/monitorapplet.h"

#include "api/object/iobject.h"
#include "app/dashboard/appletview.h"
#include "base/iconvertor.h"

namespace {

struct Monitored {
    string label;
    Reference<IObject> object;
    member field;
    Reference<IConvertor> convertor;
};

class MonitorAppletView : public AppletView {
public:
    MonitorAppletView(IAppletOwner* owner, const Monitored& monitored)
        : AppletView(owner, monitored.label), monitored(monitored) {
        monitored.object->getOwner()->addListener(monitored.object, changeListener);
        refresh(nullptr);
    }
    ~MonitorAppletView() override {
        if (IObjectOwner* source = monitored.object->getOwner())
            source->removeListener(monitored.object, changeListener);
    }

private:
    void refresh(IEvent*) {
        const char* record = reinterpret_cast<const char*>(monitored.object.get());
        setValue(monitored.convertor->toString(record + monitored.field.offset));
    }

    const Monitored monitored;
    const Reference<EventListener> changeListener = bindMember(this, &MonitorAppletView::refresh);
};

class MonitorApplet : public IApplet {
public:
    explicit MonitorApplet(const Monitored& monitored) : monitored(monitored) {}
    IWindow* createView(IAppletOwner* owner) override { return new MonitorAppletView(owner, monitored); }

private:
    const Monitored monitored;
};

} // namespace

IApplet* monitorApplet(const string& label, IObject* object, const member& field, IConvertor* convertor) {
    return new MonitorApplet({label, object, field, convertor});
}
