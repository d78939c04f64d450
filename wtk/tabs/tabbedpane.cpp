#include "base/check.h"
#include "wtk/persist/settingsrecord.h"
#include "wtk/tabs/pagelist.h"
#include "wtk/widget/imenu.h"
#include "wtk/widget/widgets.h"
#include "wtk/window/ipageswitch.h"
#include "wtk/window/navigation.h"

namespace {

constexpr int selectedGrowth = 2; // pixels that the selected tab grows by, to both sides and upwards

// Where the tabs are. When they don't all fit, only the tabs from `first` to `last` are drawn, and a "..."
// behind them opens a menu of all tabs.
struct Strip {
    vector<Rect> tabs; // empty: the strip must be computed again
    Rect more;         // where the "..." is
    bool overflows = false;
    int first = 0, last = -1;

    int getWidth(int from, int to) const { return tabs[to].right - tabs[from].left; }
    int getNarrowWidth() const;
    void chooseTabs(int selected, int room);
    void moveToStart();
};

class TabbedPane : public PageList, public IPageSwitch {
public:
    int addTab(const string& title, IBase* page, unsigned order) override;
    void selectNextTab(bool forward) override;
    void select(int index) override;
    void selectPage(IWindow* page) override;
    void setTabShown(int index, bool shown) override;
    void loadState(IMessage* record) override;
    void saveState(IMessage* record) override;

    void* cast(unsigned id) override {
        return id == IPageSwitch::castId ? static_cast<IPageSwitch*>(this) : PageList::cast(id);
    }
    string getText() override;
    void paint(IDC* dc) override;
    void layout() override;
    Point computeSize(int width, int height) override;
    void onFocus() override { focusFirstChild(this); }
    bool onLButtonDown(int, const Point& point) override;
    bool onLButtonUp(int, const Point& point) override;
    bool onLButtonDblClick(int keys, const Point& point) override { return onLButtonDown(keys, point); }

private:
    Strip measureTabs(const Point& corner);
    void updateStrip();
    int getStripBottom();
    void stripChanged();
    int findTab(const Point& point); // the tab's index; getCount() for the "...", -1 for none
    void openMenu();

    void paintTab(IDC* dc, const Rect& place, const string& title) const;
    void paintSelected(IDC* dc, const Rect& place, const string& title) const;

    Strip strip;
    int pressed = -1; // the tab with the mouse button down on it
};

// Pages

int TabbedPane::addTab(const string& title, IBase* page, unsigned order) {
    auto* window = castTo<IWindow>(page);
    check(window);
    window->setVisible(false);
    const int index = insertPage({title, window, order});
    add(window);
    if (getCount() == 1) select(0);
    stripChanged();
    return index;
}

// If the focus was on the old page, it moves to the new page.
void TabbedPane::select(int index) {
    if (!hasPage(index)) return;
    const bool focused = hasPage(selected) && holdsFocus(pages[selected].window);
    showPage(index);
    stripChanged();
    if (hasFocus()) // the old page has no fields
        focusFirstChild(this);
    else if (focused)
        requestFocus();
}

void TabbedPane::selectPage(IWindow* page) {
    for (int i = 0; i < getCount(); ++i)
        if (pages[i].window.get() == page && i != selected) return select(i);
}

void TabbedPane::selectNextTab(bool forward) {
    const int count = getCount();
    int next = selected;
    for (int tried = 0; tried < count; ++tried) {
        next = forward ? (next + 1) % count : (next > 0 ? next : count) - 1;
        if (pages[next].shown) return select(next);
    }
    showPage(-1);
}

void TabbedPane::setTabShown(int index, bool shown) {
    if (!hasPage(index) || pages[index].shown == shown) return;
    pages[index].shown = shown;
    if (shown ? selected < 0 : index == selected) selectNextTab(true);
    stripChanged();
}

void TabbedPane::loadState(IMessage* record) {
    const string* title = record->get("tab");
    const int index = title ? findPage(*title) : -1;
    if (index >= 0 && pages[index].shown) select(index);
}

void TabbedPane::saveState(IMessage* record) {
    record->set("tab", hasPage(selected) ? pages[selected].title : string());
}

// The strip

string TabbedPane::getText() {
    string titles;
    for (const Page& page : pages)
        if (page.shown) titles += titles.empty() ? page.title : "\t" + page.title;
    return titles;
}

void TabbedPane::stripChanged() {
    strip = {};
    invalidate(false);
}

// All tabs in one row, however long.
Strip TabbedPane::measureTabs(const Point& corner) {
    Strip all;
    Point at = corner + Point(2, 3);
    const auto place = [&](const string& title) {
        return Rect(at, widgets::measureText(this, title) + Point(12, 8));
    };
    for (int i = 0; i < getCount(); ++i) {
        Rect tab(at, {0, 0});
        if (pages[i].shown) {
            tab = place(pages[i].title);
            at.x = tab.right;
            if (i == selected) tab.extend({selectedGrowth, selectedGrowth, selectedGrowth, 0});
        }
        all.tabs.push_back(tab);
    }
    all.more = place("...");
    all.last = getCount() - 1;
    return all;
}

void TabbedPane::updateStrip() {
    if (!strip.tabs.empty() || pages.empty()) return;
    const Rect area = getClientAreaBounds();
    strip = measureTabs(area.corner());
    strip.overflows = strip.tabs.back().right > area.right;
    if (!strip.overflows) return;
    strip.chooseTabs(selected, area.right - strip.tabs[0].left - strip.more.width());
    strip.moveToStart();
}

int TabbedPane::getStripBottom() {
    updateStrip();
    return pages.empty() ? getClientAreaBounds().top : strip.more.bottom;
}

// Chooses the tabs to draw: always the selected tab and the tab before it, then as many following tabs as
// fit. If that reaches the last tab, earlier tabs fill the room that is left.
void Strip::chooseTabs(int selected, int room) {
    const int count = int(tabs.size());
    first = std::max(0, selected - 1);
    while (first > 0 && !tabs[first].width()) --first;
    last = std::min(std::max(first + 1, selected), count - 1);
    while (last + 1 < count && getWidth(first, last + 1) <= room) ++last;
    if (last < count - 1) return;
    while (first > 0 && getWidth(first - 1, last) <= room) --first;
}

// The width that any three neighbouring tabs and the "..." need.
int Strip::getNarrowWidth() const {
    int width = 0;
    for (int i = 0; i + 2 < int(tabs.size()); ++i) width = std::max(width, getWidth(i, i + 2) + 4);
    return width + more.width();
}

void Strip::moveToStart() {
    const int distance = tabs[first].left - tabs[0].left;
    for (Rect& tab : tabs) tab.moveBy(-distance, 0);
    more.moveBy(tabs[last].right - tabs.back().right - distance, 0);
}

int TabbedPane::findTab(const Point& point) {
    updateStrip();
    const auto isOn = [&](int i) {
        return i >= strip.first && i <= strip.last && strip.tabs[i].includes(point);
    };
    if (isOn(selected)) return selected;
    for (int i = strip.first; i <= strip.last; ++i)
        if (isOn(i)) return i;
    return strip.overflows && strip.more.includes(point) ? getCount() : -1;
}

bool TabbedPane::onLButtonDown(int, const Point& point) {
    const int tab = findTab(point);
    if (tab < 0) return false;
    if (tab == getCount()) {
        openMenu();
    } else {
        pressed = tab;
        captureCursor();
    }
    return true;
}

bool TabbedPane::onLButtonUp(int, const Point& point) {
    if (pressed < 0) return false;
    releaseCursor();
    const int tab = std::exchange(pressed, -1);
    if (findTab(point) != tab) return true;
    select(tab);
    focusFirstChild(this);
    return true;
}

void TabbedPane::openMenu() {
    const Reference<IMenu> menu = createPopupMenu();
    for (int i = 0; i < getCount(); ++i)
        if (pages[i].shown) menu->addItem(i + 1, pages[i].title, i == selected);
    vector<Reference<IWindow>> offered;
    for (const Page& page : pages) offered.push_back(page.window);
    const unsigned chosen = menu->track(this, toScreen({strip.more.left, strip.more.bottom}));
    if (chosen && isRealized()) selectPage(offered[chosen - 1]);
}

// Sizes

Point TabbedPane::computeSize(int width, int height) {
    const Strip all = measureTabs({0, 0});
    Point size;
    if (!pages.empty()) size = {all.tabs.back().right, all.more.bottom};
    const int fewer = getCount() - 2;
    if (width == preferredSize) // a new window has room for all tabs, also when the last is selected
        size.x = all.more.left + selectedGrowth;
    else if (size.x > width && getCount() > 3 && (width <= 0 || all.tabs[fewer].right > width))
        size.x = all.getNarrowWidth();
    const Point page = getLargestPage(panes::inside(width, 4), panes::inside(height, size.y + 3));
    return panes::smaller({std::max(size.x, page.x + 4), size.y + page.y + 3},
                          {panes::largest, panes::largest});
}

void TabbedPane::layout() {
    strip = {};
    Rect area = getClientAreaBounds();
    area.top = getStripBottom();
    area.narrow({2, 1, 2, 2});
    for (const Page& page : pages) page.window->setBounds(nullptr, area, 0);
}

// Painting

void TabbedPane::paint(IDC* dc) {
    const Rect area = getClientAreaBounds();
    widgets::fillFace(dc, area);
    widgets::startText(dc, SysColor(COLOR_BTNTEXT));

    Rect frame = area;
    if (!pages.empty()) frame.top = getStripBottom() - 1;
    dc->selectPen(createPen(SysColor(COLOR_BTNHIGHLIGHT)));
    dc->drawTopLeftLines(frame);
    dc->selectPen(createPen(SysColor(COLOR_BTNSHADOW)));
    dc->drawBottomRightLines(frame);

    updateStrip();
    if (strip.overflows) paintTab(dc, strip.more, "...");
    for (int i = strip.last; i >= strip.first; --i)
        if (i != selected && strip.tabs[i].width()) paintTab(dc, strip.tabs[i], pages[i].title);
    if (hasPage(selected) && pages[selected].shown)
        paintSelected(dc, strip.tabs[selected], pages[selected].title);
}

void TabbedPane::paintTab(IDC* dc, const Rect& place, const string& title) const {
    Rect tab = place;
    --tab.bottom;
    const SysColor face(COLOR_BTNFACE);
    dc->fillRect(tab, createSolidBrush(face.brightness(90)));
    dc->selectPen(createPen(face.brightness(120)));
    dc->drawTopLeftLines(tab);
    dc->selectPen(createPen(face.brightness(80)));
    dc->drawLine(tab.right - 1, tab.top, tab.right - 1, tab.bottom);
    dc->textOut(tab.corner() + Point(6, 4), title);
}

// The selected tab overlaps its neighbours, and covers the line of the page's frame below it.
void TabbedPane::paintSelected(IDC* dc, const Rect& tab, const string& title) const {
    widgets::fillFace(dc, tab);
    dc->selectPen(createPen(SysColor(COLOR_BTNHIGHLIGHT)));
    dc->drawTopLeftLines(tab);
    dc->selectPen(createPen(SysColor(COLOR_BTNSHADOW)));
    dc->drawLine(tab.right - 1, tab.top, tab.right - 1, tab.bottom - 1);
    dc->textOut(tab.corner() + Point(8, 4), title);
}

} // namespace

ITabPane* createTabbedPane() { return new TabbedPane; }
