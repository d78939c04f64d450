/*
 * Provides the functions that code under test asks of the running client, answered from plain
 * variables which a test sets beforehand. The functions of the client are weak, so a test program
 * may define its own in their place without a clash at link time.
 */
#include "tests/client.h"

#include "base/client.h"
#include "base/ieventsource.h"
#include "base/listeners.h"
#include "base/map.h"

// Created at first use, so it is ready even for static initialisers in other files.
static map<string, string>& options() {
    static map<string, string> options;
    return options;
}
static unsigned crashSocket = 0xFFFFFFFF;
static IWindow* mainWindow = nullptr;
static unsigned uptime = 0;
static bool hidingPasswords = true;

namespace {
struct Notifier : IEventSource {
    void addListener(EventListener* listener) override { listeners.add(listener); }
    void removeListener(EventListener* listener) override { listeners.remove(listener); }
    Listeners listeners;
};
} // namespace

static Notifier* hidePasswordsNotifier() {
    // This reference keeps the notifier alive for the whole run, however often others take and
    // drop theirs.
    static const Reference<Notifier> notifier = new Notifier;
    return notifier.get();
}

void setRunOption(const string& name, const string& value) { options()[name] = value; }
unsigned getCrashSocket() { return crashSocket; }
void setMainWindow(IWindow* windowOrNull) { mainWindow = windowOrNull; }
void setUptime(unsigned seconds) { uptime = seconds; }

void setHidingPasswords(bool hide) {
    // Stored before the listeners are told, so that they already read the new value when they ask.
    hidingPasswords = hide;
    hidePasswordsNotifier()->listeners.tell(nullptr);
}

// An option that was not set is entered with an empty value and returned as such.
[[gnu::weak]] string getRunOption(const string& name) { return options()[name]; }
[[gnu::weak]] void setCrashSocket(unsigned socket) { crashSocket = socket; }
[[gnu::weak]] IWindow* getMainWindow() { return mainWindow; }
[[gnu::weak]] unsigned getUptime() { return uptime; }
[[gnu::weak]] bool isHidingPasswords() { return hidingPasswords; }
[[gnu::weak]] IEventSource* getHidePasswordsNotifier() { return hidePasswordsNotifier(); }
[[gnu::weak]] RouterDescription getRouterDescription() { return {}; }
[[gnu::weak]] void addRouterDescriptionListener(EventListener* listener) {
    // Taking and dropping a reference destroys a listener that nobody else holds, which would
    // otherwise leak.
    const Reference<EventListener> neverTold = listener;
}
