#include "wtk/window/notifier.h"

#include <algorithm>
#include <iterator>

#include "base/check.h"
#include "base/listeners.h"
#include "base/map.h"

namespace {

constexpr unsigned always = 0xFFFFFFFF;

struct Registration {
    Reference<EventListener> listener;
    unsigned message, value;
    unsigned lastDelivery = always; // once removed: the number of the last delivery that it may still get

    bool wants(unsigned sent, unsigned sentValue) const {
        return (!message || message == sent) && (!value || value == sentValue);
    }
};

struct Registrations {
    vector<Registration> all;
    unsigned deliveries = 0; // counts the calls of notify, and so numbers them
    int running = 0;         // deliveries in progress
};

class Notifier : public WindowNotifier {
public:
    void addListener(IWindow* window, EventListener* listener, unsigned message, unsigned value) override {
        check(window != nullptr);
        windows[window].all.push_back({listener, message, value});
    }

    void removeListener(IWindow* window, EventListener* listener, unsigned message, unsigned value) override {
        const auto found = windows.find(window);
        if (found == windows.end()) return;
        for (Registration& one : found->value.all)
            if (one.listener.get() == listener && one.message == message && one.value == value)
                one.lastDelivery = std::min(one.lastDelivery, found->value.deliveries);
        tidy(found);
    }

    void removeListeners(IWindow* window) override {
        const auto found = windows.find(window);
        if (found == windows.end()) return;
        for (Registration& one : found->value.all) one.lastDelivery = 0;
        tidy(found);
    }

    void notify(IWindow* window, unsigned message, unsigned value, IEvent* event) override {
        const Reference<IEvent> kept = event;
        const auto found = windows.find(window);
        if (found == windows.end()) return;
        Registrations& registrations = found->value; // tidy() doesn't erase this entry during a delivery
        const unsigned delivery = ++registrations.deliveries;
        ++registrations.running;
        for (unsigned i = 0; i < registrations.all.size(); ++i) {
            const Registration& one = registrations.all[i];
            if (delivery <= one.lastDelivery && one.wants(message, value)) tell(one.listener, event);
        }
        --registrations.running;
        tidy(found);
    }

private:
    using Windows = map<IWindow*, Registrations>;

    void tidy(Windows::iterator window) {
        vector<Registration>& all = window->value.all;
        if (window->value.running || std::none_of(all.begin(), all.end(), isRemoved)) return;
        vector<Registration> before; // released last: a listener's destructor may call the notifier
        before.swap(all);
        std::remove_copy_if(before.begin(), before.end(), std::back_inserter(all), isRemoved);
        if (all.empty()) windows.erase(window);
    }

    static bool isRemoved(const Registration& one) { return one.lastDelivery != always; }

    Windows windows;
};

} // namespace

// Never destroyed: windows use the notifier until the very end of the process.
WindowNotifier* getWindowNotifier() {
    static auto& notifier = *new Reference<WindowNotifier>(new Notifier);
    return notifier;
}
