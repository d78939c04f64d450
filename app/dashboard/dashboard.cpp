#include "app/dashboard/dashboard.h"

#include <algorithm>

#include "wtk/exchange/dragging.h"
#include "wtk/exchange/icopyhooks.h"
#include "wtk/exchange/ipastehooks.h"
#include "wtk/persist/settings.h"
#include "wtk/persist/settingsregistry.h"
#include "wtk/widget/imenu.h"
#include "wtk/widget/widgets.h"
#include "wtk/window/boundscontext.h"
#include "wtk/window/panes.h"

static constexpr Insets margins{2, 0, 4, 0};
static constexpr int gap = 4, lowest = 16;
static constexpr int noPlace = -1;

// The commands of the context menu
static constexpr unsigned addCommand = 1, removeCommand = 2, firstAppletCommand = 3;

namespace {

class Dashboard : public IAppletOwner,
                  public IWindow,
                  public IPersistent,
                  public IPasteHooks,
                  public ICopyHooks {
public:
    Dashboard() { registerPersistent(this, this); }
    ~Dashboard() override { unregisterPersistent(this, this); }

    void offer(IApplet* applet, const string& name) { offers.push_back({name, applet}); }

    void realize(IWindow* parent) override {
        createLightCanvas(parent, WS_CHILD | WS_CLIPCHILDREN, 0);
        registerDropTarget(this, this);
    }
    void destroyed() override { unregisterDropTarget(this); }
    Point computeSize(int width, int height) override;
    void layout() override;
    void paint(IDC* dc) override;
    bool onRButtonUp(int keys, const Point& point) override;

    void showMenu(IWindow* view, IMenu* menuOrNull) override;
    void drag(IWindow* view, const Point& point) override;

    void load(IMessage* record) override;
    void save(IMessage* record, unsigned level) override;

    // Only the dashboard's own views can be dropped here, and only to change their order.
    bool fill(IBase*, IDataObject*) override { return true; }
    bool complete(IDataObject*) override { return true; }
    void dataReleased(IDataObject*) override {}
    unsigned canPaste(IBase* target, IDataObject* data, const Point& position) override;
    bool paste(IBase* target, IDataObject* data, const Point& position) override;
    void leave(IBase*, IDataObject*) override { markPlace(noPlace); }

private:
    struct Offer {
        string name;
        Reference<IApplet> applet;
    };
    struct View {
        Reference<IWindow> window;
        string name; // of the offer that the view was made from
    };

    IWindow* addView(const Offer& offer); // the caller lays the views out again
    void removeView(IWindow* window);
    View* find(IWindow* window) {
        return std::find_if(views.begin(), views.end(), [&](View& view) { return view.window == window; });
    }
    void addOffers(IMenu* menu, const string& prefix);
    void track(IMenu* menu, const Point& point, IWindow* view); // `view` is null for a click beside the views
    void markPlace(int place);

    vector<Offer> offers;
    vector<View> views; // from right to left
    Reference<IWindow> dragged;
    int markedPlace = noPlace; // the index in `views` at which the dragged view would land
};

} // namespace

// Layout and painting

Point Dashboard::computeSize(int width, int height) {
    int tallest = views.empty() ? lowest : 0;
    for (const View& view : views) tallest = std::max(tallest, int(panes::natural(view.window).y));
    return {std::max(0, width), std::max(tallest, height)};
}

// Views that don't fit at the left are hidden until there is room.
void Dashboard::layout() {
    const Rect area = getClientAreaBounds().narrow(margins);
    const Reference<IBoundsContext> batch = createBoundsContext();
    int right = area.right, room = area.width();
    for (const View& view : views) {
        const Point size = view.window->computeSize(room, area.height());
        const Point corner(right - size.x, area.top + (area.height() - size.y) / 2);
        view.window->setVisible(corner.x >= 0);
        if (corner.x >= 0) view.window->setBounds(batch, {corner, size}, 0);
        room = std::max(0, room - size.x);
        right = corner.x - gap;
    }
}

void Dashboard::paint(IDC* dc) {
    const Rect area = getClientAreaBounds();
    widgets::fillFace(dc, area);
    if (markedPlace == noPlace) return;
    const int x =
        markedPlace ? views[markedPlace - 1].window->getBounds().left - 3 : area.right - margins.right;
    dc->fillRect({x, 0, x + 2, area.bottom}, createSolidBrush(Color(0, 0, 0)));
}

// The menu

IWindow* Dashboard::addView(const Offer& offer) {
    IWindow* window = offer.applet->createView(this);
    if (!window) return nullptr;
    views.push_back({window, offer.name});
    add(window);
    return window;
}

void Dashboard::removeView(IWindow* window) {
    View* view = find(window);
    if (view == views.end()) return;
    const Reference<IWindow> leaving = window;
    views.erase(view);
    leaving->destroy();
    relayout();
}

void Dashboard::addOffers(IMenu* menu, const string& prefix) {
    for (unsigned i = 0; i < offers.size(); ++i)
        menu->addItem(firstAppletCommand + i, prefix + offers[i].name, false);
}

void Dashboard::track(IMenu* menu, const Point& point, IWindow* view) {
    const unsigned command = menu->track(this, toScreen(point));
    if (command == removeCommand)
        removeView(view);
    else if (command >= firstAppletCommand && command - firstAppletCommand < offers.size() &&
             addView(offers[command - firstAppletCommand]))
        relayout();
}

bool Dashboard::onRButtonUp(int, const Point& point) {
    if (offers.empty()) return true;
    const Reference<IMenu> menu = createPopupMenu();
    addOffers(menu, "Add ");
    track(menu, {point.x, getBounds().bottom}, nullptr);
    return true;
}

void Dashboard::showMenu(IWindow* view, IMenu* menuOrNull) {
    const Reference<IMenu> menu = menuOrNull ? menuOrNull : createPopupMenu();
    if (!offers.empty()) {
        const Reference<IMenu> submenu = createPopupMenu();
        addOffers(submenu, {});
        menu->addSubmenu(addCommand, "Add", submenu);
    }
    menu->addItem(removeCommand, "Remove", false);
    const Rect place = view->getBounds();
    track(menu, {place.left, place.bottom}, view);
}

// Reordering by drag and drop

void Dashboard::drag(IWindow* view, const Point& point) {
    if (find(view) == views.end()) return;
    dragged = view;
    doDragging(this, this, point);
    dragged = nullptr;
}

void Dashboard::markPlace(int place) {
    if (place == markedPlace) return;
    markedPlace = place;
    invalidate(false);
    update();
}

unsigned Dashboard::canPaste(IBase*, IDataObject*, const Point& position) {
    if (!dragged) return 0;
    markPlace(int(std::count_if(views.begin(), views.end(), [&](const View& view) {
        const Rect place = view.window->getBounds();
        return view.window->isVisible() && position.x < place.left + place.width() / 2;
    })));
    return moves;
}

bool Dashboard::paste(IBase*, IDataObject*, const Point&) {
    const int place = std::exchange(markedPlace, noPlace);
    View* view = find(dragged);
    if (place == noPlace || view == views.end()) return false;
    const View moved = *view;
    const int from = int(view - views.begin());
    views.erase(view);
    views.insert(views.begin() + place - (from < place), 1, moved);
    invalidate(false);
    layout();
    return true;
}

// The user's settings hold one record for each view, with the name of its applet. The view may save state of
// its own in the same record.

static IMessage* findViewRecord(unsigned id, string& name) {
    IMessage* record = getSettings(id, nullptr, restoredLevel);
    return record && unpackData(record->get("name"), name) ? record : nullptr;
}

void Dashboard::load(IMessage* record) {
    for (unsigned id : readSettingsList(record, "dboard")) {
        string name;
        const Reference<IMessage> state = findViewRecord(id, name);
        const auto isNamed = [&](const Offer& offer) { return offer.name == name; };
        const Offer* offer = std::find_if(offers.begin(), offers.end(), isNamed);
        IWindow* window = state && offer != offers.end() ? addView(*offer) : nullptr;
        if (IPersistent* persistent = window ? getPersistent(window) : nullptr) persistent->load(state);
    }
    relayout();
}

void Dashboard::save(IMessage* record, unsigned level) {
    vector<unsigned> ids = readSettingsList(record, "dboard");
    string name;
    for (unsigned i = views.size(); i < ids.size(); ++i)
        if (findViewRecord(ids[i], name)) removeSettings(ids[i]);
    ids.resize(views.size(), noSettings);
    for (unsigned i = 0; i < views.size(); ++i) {
        const Reference<IMessage> state = getSettings(ids[i], &ids[i], level + 1);
        state->set("name", packData(views[i].name));
        if (IPersistent* persistent = getPersistent(views[i].window)) persistent->save(state, level + 1);
    }
    record->set("dboard", packArray32(ids));
}

// The process has one dashboard, which is never freed.
static Reference<Dashboard>& dashboard() {
    static auto& dashboard = *new Reference<Dashboard>;
    return dashboard;
}

IWindow* createDashboard() { return dashboard() = new Dashboard; }

void addToDashboard(IApplet* applet, const string& name) { dashboard()->offer(applet, name); }
