#include "wtk/winmgr/windowmanager.h"

#include "base/check.h"
#include "base/eventlistener.h"
#include "base/log.h"
#include "base/map.h"
#include "wtk/persist/settings.h"
#include "wtk/persist/settingsregistry.h"
#include "wtk/window/boundscontext.h"
#include "wtk/window/events.h"
#include "wtk/window/straykeys.h"
#include "wtk/window/timer.h"
#include "wtk/winmgr/mdidesktop.h"
#include "wtk/winmgr/mdipane.h"
#include "wtk/winmgr/provider.h"

namespace {

constexpr unsigned longestWait = 6000; // milliseconds, for the producers of the saved windows
constexpr unsigned mostSteps = 50;     // that a new window goes aside for others of its type

// When the router has too little room for the settings, records of higher levels are dropped first: the
// places of closed windows go before the open windows.
constexpr unsigned openLevel = 0x1000, closedLevel = 0x4000, closedObjectLevel = 0x4400;

// Values in the settings

string readText(IMessage* record, const char* key) {
    const string* text = record->get(key);
    return text ? *text : string();
}

void writeText(IMessage* record, const char* key, const string& text) {
    if (text.empty())
        record->remove(key);
    else
        record->set(key, text);
}

Rect readBounds(IMessage* record) {
    string* bounds = record->get("bounds");
    vector<unsigned> edges;
    if (!bounds || bounds->size() != 8 || !unpackArray16(bounds, edges)) return {};
    const auto edge = [&](int i) { return int(static_cast<std::int16_t>(edges[i])); };
    return {edge(0), edge(1), edge(2), edge(3)};
}

string packBounds(const Rect& bounds) {
    return packArray16(
        {unsigned(bounds.left), unsigned(bounds.top), unsigned(bounds.right), unsigned(bounds.bottom)});
}

unsigned readID(IMessage* record) { // of the window's producer
    const string* id = record->get("tid");
    return id && id->size() == 4 ? unpackNumber(*id) : noSettings;
}

bool readMaximized(IMessage* record) {
    const string* maximized = record->get("maxz");
    return maximized && maximized->size() == 1 && (*maximized)[0];
}

struct OpenWindow {
    Reference<IWindowProducer> producer; // or none
    Reference<IWindow> window;
    string type, subtype;
    void* key = nullptr;                    // only compared
    Reference<IPersistent> persistent = {}; // or none
    Rect savedPlace = {}, firstPlace = {};  // as saved and as opened: the window may have needed more room

    bool is(IWindowProducer* otherProducer, void* otherKey) const {
        return producer.get() == otherProducer && key == otherKey;
    }
    string getKind() const { return type + subtype; }
    void save(IMessage* record, unsigned level) const;
};

void OpenWindow::save(IMessage* record, unsigned level) const {
    record->set("bounds", packBounds(window->getRestoreBounds()));
    record->set("maxz", packArray8({window->isMaximized()}));
    writeText(record, "type", type);
    writeText(record, "subtype", subtype);
    if (persistent) persistent->save(record, level);
}

// A window of the last run that isn't open: its producer is being looked up, or could not be found in time.
struct SavedWindow {
    unsigned settings; // its record, by which it is known
    bool answered = false;
    Reference<IWindowProducer> producer = {}; // null until it is found
};

class WindowManager {
public:
    void init(IWindowManagerHooks* newHooks, IMessage* state);
    // `record`: its saved state, or null. `above`: the window right below which it opens, without the focus;
    // or null.
    void open(IWindowProducer* producer, void* key, IMessage* record, IWindow* above = nullptr);
    void open(OpenWindow opened, IMessage* record, IWindow* above = nullptr);
    void renew(IWindow* window);
    bool isOpen(IWindowProducer* producer, void* key);
    IWindow* getOpened(IWindowProducer* producer, void* key);
    void halt() { halted = true; }
    void save(IMessage* state);
    void stop(IMessage* state);
    void answered(unsigned settings, IWindowProducer* producer, bool isGone);

private:
    void lookUp(unsigned settings);
    SavedWindow* findSaved(unsigned settings);
    int countAwaited() const;
    void waitIsOver(IEvent*);
    void openSaved();
    void forgetSaved(IWindowProducer* producer);

    OpenWindow* find(IWindowProducer* producer, void* key);
    OpenWindow* find(IWindow* window);
    vector<Reference<IWindow>> listFromTheTop();
    void bringForward(Reference<IWindow> window);
    IMessage* findPlace(const OpenWindow& opened);
    Rect choosePlace(const OpenWindow& opened, const Rect& saved);
    bool isCovered(const string& type, const Point& corner);

    void closed(WindowEvent* event);
    void rememberPlace(const OpenWindow& closed);
    unsigned saveOpen(const OpenWindow& opened);

    Reference<IWindowManagerHooks> hooks; // none before the login
    bool halted = false;
    vector<OpenWindow> windows;   // in the order in which they were opened
    vector<SavedWindow> saved;    // in the desktop's order, the top window first
    bool isWaiting = false;       // until the saved windows open
    map<string, unsigned> places; // for each kind of window, the id of the record with its last place
    vector<unsigned> lastSave;    // ids of the records that the last save made; the next save removes them
    const Reference<EventListener> closeListener = bindMember(this, &WindowManager::closed);
};

// Lives as long as the process: windows may close until the very end.
WindowManager& manager() {
    static WindowManager& manager = *new WindowManager;
    return manager;
}

// The last run's windows

class ProducerConsumer : public IObjectConsumer {
public:
    explicit ProducerConsumer(unsigned settings) : settings(settings) {}
    void consume(IWindowProducer* producer) override { manager().answered(settings, producer, !producer); }
    void lookupFailed() override { manager().answered(settings, nullptr, false); }

private:
    const unsigned settings;
};

void WindowManager::init(IWindowManagerHooks* newHooks, IMessage* state) {
    cout << "WindowManager::init" << endl;
    addTimer(longestWait, bindMember(this, &WindowManager::waitIsOver), nullptr, false);
    hooks = newHooks;
    halted = false;
    lastSave.clear();
    places.clear();
    for (unsigned id : readSettingsList(state, "wm-id")) {
        IMessage* record = getSettings(id, nullptr, closedLevel);
        const string kind = record ? readText(record, "type") + readText(record, "subtype") : string();
        if (!kind.empty()) places[kind] = id;
    }
    saved.clear();
    for (unsigned id : readSettingsList(state, "open")) {
        IMessage* record = getSettings(id, nullptr, restoredLevel);
        if (record && record->get("type")) saved.push_back({.settings = id});
    }
    isWaiting = !saved.empty();
    if (!isWaiting) hooks->windowsRestored();
    const vector<SavedWindow> awaited = saved;
    for (const SavedWindow& window : awaited) lookUp(window.settings);
    cout << "WindowManager::init end" << endl;
}

// The provider may answer before this function returns.
void WindowManager::lookUp(unsigned settings) {
    const Reference<IMessage> record = getSettings(settings, nullptr, restoredLevel);
    const Reference<IObjectConsumer> consumer = new ProducerConsumer(settings);
    const string type = readText(record, "type");
    if (!hasProvider(type)) // perhaps an add-on is missing in this run, or the window had no producer
        return record->get("tid") ? consumer->lookupFailed() : consumer->consume(nullptr);
    lookupObject(type, readText(record, "subtype"), readID(record), consumer);
}

SavedWindow* WindowManager::findSaved(unsigned settings) {
    return std::find_if(saved.begin(), saved.end(),
                        [=](const SavedWindow& window) { return window.settings == settings; });
}

int WindowManager::countAwaited() const {
    return int(std::count_if(saved.begin(), saved.end(), [](auto& window) { return !window.answered; }));
}

// A window stays in the layout until it opens, or until its producer has gone.
void WindowManager::answered(unsigned settings, IWindowProducer* producer, bool isGone) {
    const Reference<IWindowProducer> kept = producer;
    cout << "consumeObject objsInLookup=" << countAwaited() << endl;
    if (!producer) cout << "ERROR: no object" << endl;
    SavedWindow* window = findSaved(settings);
    if (window != saved.end() && isGone) {
        removeSettings(settings);
        saved.erase(window);
    } else if (window != saved.end() && isWaiting) {
        window->answered = true;
        window->producer = producer;
    } else {
        cout << "object arrived too late" << endl;
    }
    if (isWaiting && !countAwaited()) openSaved();
}

void WindowManager::waitIsOver(IEvent*) {
    if (isWaiting) openSaved();
}

// The bottom window opens first, so that the windows are stacked as they were.
void WindowManager::openSaved() {
    if (halted) return;
    cout << "openPendingWindows" << endl;
    isWaiting = false;
    const vector<SavedWindow> opening = saved;
    const auto isFound = [](const SavedWindow& window) { return bool(window.producer); };
    saved.erase(std::remove_if(saved.begin(), saved.end(), isFound), saved.end());
    hooks->windowsRestored();
    const Reference<IWindow> desktop = hooks->getDesktop();
    desktop->setVisible(false);
    for (unsigned i = opening.size(); i-- > 0;) {
        if (!opening[i].producer) continue;
        const Reference<IMessage> record = getSettings(opening[i].settings, nullptr, restoredLevel);
        removeSettings(opening[i].settings);
        // An object loses its id when the router removes it, and its window would be that of a new object.
        const bool hasGone = readID(record) != noSettings && opening[i].producer->getID() == noSettings;
        if (!hasGone) open(opening[i].producer, nullptr, record);
    }
    desktop->setVisible(true);
    cout << "openPendingWindows done" << endl;
}

// What the user opens himself needs no restoring any more.
void WindowManager::forgetSaved(IWindowProducer* producer) {
    for (unsigned i = saved.size(); i-- > 0;) {
        const unsigned id = saved[i].settings;
        IMessage* record = getSettings(id, nullptr, restoredLevel);
        if (!record || readText(record, "type") != producer->getType() ||
            readText(record, "subtype") != producer->getSubtype() || readID(record) != producer->getID())
            continue;
        removeSettings(id);
        saved.erase(saved.begin() + i);
    }
}

// Opening

OpenWindow* WindowManager::find(IWindowProducer* producer, void* key) {
    return std::find_if(windows.begin(), windows.end(),
                        [=](const OpenWindow& opened) { return opened.is(producer, key); });
}

OpenWindow* WindowManager::find(IWindow* window) {
    return std::find_if(windows.begin(), windows.end(),
                        [=](const OpenWindow& opened) { return opened.window.get() == window; });
}

bool WindowManager::isOpen(IWindowProducer* producer, void* key) {
    for (const OpenWindow& opened : windows) {
        cout << "ck: " << opened.key << "  " << key << endl;
        if (opened.is(producer, key)) return true;
    }
    return false;
}

IWindow* WindowManager::getOpened(IWindowProducer* producer, void* key) {
    const OpenWindow* opened = find(producer, key);
    return opened == windows.end() ? nullptr : opened->window.get();
}

void WindowManager::open(IWindowProducer* producer, void* key, IMessage* record, IWindow* above) {
    if (!hooks) return;
    const Reference<IWindowProducer> kept = producer;
    if (const OpenWindow* opened = find(producer, key); opened != windows.end())
        return bringForward(opened->window);
    if (!record) forgetSaved(producer);
    const Reference<IBase> made = key ? producer->createWindow(key) : producer->createWindow();
    if (auto* window = castTo<IWindow>(made))
        open({producer, window, producer->getType(), producer->getSubtype(), key}, record, above);
}

void WindowManager::open(OpenWindow opened, IMessage* record, IWindow* above) {
    if (!hooks) return;
    IWindow* window = opened.window;
    hooks->getDesktop()->add(window);
    window->addDestroyListener(closeListener);
    const Reference<IMessage> settings = record ? record : findPlace(opened);
    if (settings) opened.savedPlace = readBounds(settings);
    const Rect place = opened.firstPlace = choosePlace(opened, opened.savedPlace);
    opened.persistent = getPersistent(window);
    windows.push_back(opened);
    window->setBounds(nullptr, place, 0);
    const bool isCut = place.width() == hooks->getDesktopArea().width(); // the desktop may become wider
    if (auto* frame = record || isCut ? castTo<MDIPane>(window) : nullptr) frame->stayWhole();
    window->maximize(settings && readMaximized(settings));
    if (settings && opened.persistent) opened.persistent->load(settings);
    if (auto* desktop = above ? castTo<MDIDesktop>(hooks->getDesktop()) : nullptr)
        desktop->placeBelow(window, above);
    window->setVisible(true);
    window->update();
    if (above) return;
    window->requestFocus();
    hooks->activateWindow(window);
}

void WindowManager::renew(IWindow* window) {
    const OpenWindow* found = find(window);
    if (found == windows.end() || !found->producer) return;
    const ExpectedMove isWhereHeWas;
    const OpenWindow old = *found;
    const Reference<IWindow> focused = IWindow::getFocusWindow();
    const vector<Reference<IWindow>> all = listFromTheTop();
    const auto* place = std::find(all.begin(), all.end(), old.window);
    const Reference<IWindow> above = place == all.begin() ? nullptr : *(place - 1);
    const bool isUnmoved = old.window->getRestoreBounds() == old.firstPlace;
    old.window->destroy();
    if (IMessage* record = findPlace(old); record && isUnmoved && old.savedPlace != Rect())
        record->set("bounds", packBounds(old.savedPlace)); // the new window may fit the place that was saved
    open(old.producer, old.key, nullptr, above);
    if (focused && focused->isRealized()) focused->requestFocus();
}

vector<Reference<IWindow>> WindowManager::listFromTheTop() {
    vector<Reference<IWindow>> listed;
    const HWND desktop = hooks->getDesktop()->getHandle();
    for (HWND handle = GetTopWindow(desktop); handle; handle = GetWindow(handle, GW_HWNDNEXT))
        if (const OpenWindow* opened = find(IWindow::findWindow(handle)); opened != windows.end())
            listed.push_back(opened->window);
    return listed;
}

void WindowManager::bringForward(Reference<IWindow> window) {
    const Rect place = window->getBounds();
    Rect fitted = place;
    fitWindowInTheRect(fitted, window->computeSize(0, 0), hooks->getDesktopArea());
    if (!window->isMaximized() && !(fitted == place)) window->setBounds(nullptr, fitted, 0);
    window->requestFocus();
    hooks->activateWindow(window);
}

// The saved place, or else the middle of the desktop. From there the window steps down and to the right for
// as long as another window of its type has the same top left corner.
Rect WindowManager::choosePlace(const OpenWindow& opened, const Rect& saved) {
    const Rect area = hooks->getDesktopArea();
    IWindow* window = opened.window;
    Rect place;
    if (saved.width() > 0 && saved.height() > 0) {
        place = {saved.corner(), window->computeSize(saved.width(), saved.height())};
    } else {
        const Point size = window->computeSize(IWindow::preferredSize, IWindow::preferredSize);
        place = {{std::max(0, (area.width() - size.x) / 2), std::max(0, (area.height() - size.y) / 2)}, size};
    }
    fitWindowInTheRect(place, window->computeSize(0, 0), area);

    const int step = GetSystemMetrics(SM_CYCAPTION);
    for (unsigned tries = std::min(windows.size(), mostSteps);
         tries > 0 && isCovered(opened.type, place.corner()); --tries) {
        place.moveBy(step, step);
        if (place.right > area.right) place.moveBy(-place.left, 0);
        if (place.bottom > area.bottom) place.moveBy(0, -place.top);
    }
    return place;
}

bool WindowManager::isCovered(const string& type, const Point& corner) {
    return std::any_of(windows.begin(), windows.end(), [&](const OpenWindow& opened) {
        return opened.type == type && opened.window->getBounds().corner() == corner;
    });
}

// Closing

IMessage* WindowManager::findPlace(const OpenWindow& opened) {
    const auto found = places.find(opened.getKind());
    return found == places.end() ? nullptr : getSettings(found->value, nullptr, restoredLevel);
}

void WindowManager::closed(WindowEvent* event) {
    OpenWindow* found = find(event->getWindow());
    if (found == windows.end()) return;
    const OpenWindow closed = *found;
    windows.erase(found);
    if (!halted) rememberPlace(closed);
}

void WindowManager::rememberPlace(const OpenWindow& closed) {
    const string kind = closed.getKind();
    if (kind.empty()) return;
    const bool ofObject = closed.producer && !closed.producer->getType().empty();
    const unsigned level = ofObject ? closedObjectLevel : closedLevel;
    unsigned& id = places.insertUnique(kind, noSettings).first->value;
    closed.save(getSettings(id, &id, level), level);
}

void WindowManager::stop(IMessage* state) {
    const auto isLost = [](const OpenWindow& opened) { return !opened.producer; }; // nothing can reopen it
    windows.erase(std::remove_if(windows.begin(), windows.end(), isLost), windows.end());
    save(state);
    if (hooks) halt();
}

void WindowManager::save(IMessage* state) {
    if (halted || !hooks) return;
    for (unsigned id : lastSave) removeSettings(id);
    vector<unsigned> open;
    for (IWindow* window : listFromTheTop())
        if (const OpenWindow* opened = find(window); !opened->getKind().empty())
            open.push_back(saveOpen(*opened));
    lastSave = open;
    // What could not be restored stays in the list, for the next run.
    for (const SavedWindow& window : saved)
        if (getSettings(window.settings, nullptr, openLevel)) open.push_back(window.settings);
    state->set("open", packArray32(open));

    vector<unsigned> closed;
    for (const auto& [kind, id] : places) closed.push_back(id);
    state->set("wm-id", packArray32(closed));
}

unsigned WindowManager::saveOpen(const OpenWindow& opened) {
    unsigned id;
    IMessage* record = getSettings(noSettings, &id, openLevel);
    opened.save(record, openLevel);
    if (opened.producer) record->set("tid", packData(opened.producer->getID()));
    return id;
}

} // namespace

void initWindowManager(IWindowManagerHooks* hooks, IMessage* state) { manager().init(hooks, state); }
void saveOpenWindows(IMessage* state) { manager().save(state); }
void stopWindowManager(IMessage* state) { manager().stop(state); }
void haltWindowManager() { manager().halt(); }
void renewWindow(IWindow* window) { manager().renew(window); }

void openWindow(IWindowProducer* producer, void* key) { manager().open(producer, key, nullptr); }
void openWindow(IBase* window, const string& type) {
    check(castTo<IWindow>(window));
    manager().open({nullptr, castTo<IWindow>(window), type, {}}, nullptr);
}
bool openedWindow(IWindowProducer* producer, void* key) { return manager().isOpen(producer, key); }
IWindow* getOpenedWindow(IWindowProducer* producer, void* key) { return manager().getOpened(producer, key); }
