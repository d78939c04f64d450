#include "app/launcher/launcher.h"

#include <algorithm>

#include "app/launcher/launcherwindow.h"
#include "base/listeners.h"
#include "wtk/window/events.h"

namespace {

class LauncherEntry : public IMenuEntry {
public:
    LauncherEntry(const string& name, EventListener* listener) : name(name), listener(listener) {}
    string getName() override { return name; }
    unsigned getNumber() override { return 0; }
    void activate() override { tell(listener, createEvent()); }

private:
    const string name;
    const Reference<EventListener> listener;
};

class LauncherGroup : public LauncherEntry {
public:
    LauncherGroup(const string& name, bool sorted) : LauncherEntry(name, nullptr), sorted(sorted) {}
    unsigned count() override { return children.size(); }
    IMenuEntry* child(unsigned i) override { return i < children.size() ? children[i].entry.get() : nullptr; }
    bool add(IMenuEntry* entry, unsigned order) override {
        const string name = entry->getName();
        const auto comesLater = [&](const Child& child) {
            return sorted ? child.entry->getName().compare(name) > 0 : child.order > order;
        };
        children.insert(std::find_if(children.begin(), children.end(), comesLater), 1, {entry, order});
        return true;
    }

private:
    struct Child {
        Reference<IMenuEntry> entry;
        unsigned order;
    };
    vector<Child> children;
    const bool sorted; // by name, else by order
};

class OpenWindowListener : public EventListener {
public:
    explicit OpenWindowListener(IWindowProducer* producer) : producer(producer) {}
    void onEvent(IEvent*) override { openWindow(producer, nullptr); }

private:
    const Reference<IWindowProducer> producer;
};

} // namespace

// The process has one launcher, which is never freed.
static Reference<LauncherWindow>& launcher() {
    static auto& launcher = *new Reference<LauncherWindow>;
    return launcher;
}

IWindow* createLauncher() { return launcher() = new LauncherWindow(new LauncherGroup({}, false)); }

void addToLauncher(IMenuEntry* entry, unsigned order) {
    launcher()->getGroup()->add(entry, order);
    launcher()->entriesChanged();
}

void addToLauncher(EventListener* listener, const string& name, unsigned order) {
    addToLauncher(new LauncherEntry(name, listener), order);
}

void addToLauncher(IWindowProducer* producer, const string& name, unsigned order) {
    addToLauncher(new OpenWindowListener(producer), name, order);
}

static IMenuEntry* findEntry(const string& name) {
    IMenuEntry* root = launcher()->getGroup();
    for (unsigned i = 0; i < root->count(); ++i)
        if (root->child(i)->getName() == name) return root->child(i);
    return nullptr;
}

void addToLauncherGroup(EventListener* listener, const string& group, const string& name, unsigned order) {
    const Reference<IMenuEntry> entry = new LauncherEntry(name, listener);
    Reference<IMenuEntry> found = findEntry(group);
    if (!found) {
        found = new LauncherGroup(group, true);
        addToLauncher(found, order);
    }
    found->add(entry, order); // does nothing if the entry of that name is no group
}

void addToLauncherGroup(IWindowProducer* producer, const string& group, const string& name, unsigned order) {
    addToLauncherGroup(new OpenWindowListener(producer), group, name, order);
}
