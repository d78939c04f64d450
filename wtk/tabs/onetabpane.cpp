#include "wtk/tabs/pagelist.h"
#include "wtk/widget/widgets.h"

namespace {

class OneTabPane : public PageList {
public:
    int addTab(const string& title, IBase* page, unsigned order) override;
    void selectNextTab(bool forward) override;
    void select(int index) override;
    void setTabShown(int, bool) override {}
    void loadState(IMessage*) override {}
    void saveState(IMessage*) override {}

    void paint(IDC* dc) override;
    void layout() override;
    Point computeSize(int width, int height) override;
    void onFocus() override {
        if (hasPage(selected)) pages[selected].window->requestFocus();
    }

private:
    Point measureBar();
};

int OneTabPane::addTab(const string& title, IBase* page, unsigned order) {
    auto* window = castTo<IWindow>(page);
    if (!window) return 0;
    const int index = insertPage({title, window, order});
    if (getCount() == 1) selected = 0;
    window->setVisible(index == selected);
    add(window);
    return index;
}

void OneTabPane::selectNextTab(bool forward) {
    if (pages.empty()) return;
    select(forward ? std::min(selected + 1, getCount() - 1) : std::max(selected - 1, 0));
}

void OneTabPane::select(int index) {
    if (index == selected) return;
    showPage(hasPage(index) ? index : -1);
    invalidate(false);
    if (hasPage(selected)) pages[selected].window->requestFocus();
}

Point OneTabPane::measureBar() {
    Point size;
    for (const Page& page : pages) size = panes::larger(size, widgets::measureText(this, page.title));
    return size + Point(14, 10);
}

Point OneTabPane::computeSize(int width, int height) {
    const Point bar = measureBar();
    const Point page = getLargestPage(width, panes::inside(height, bar.y));
    return panes::smaller({std::max(bar.x, page.x), bar.y + page.y}, {panes::largest, panes::largest});
}

void OneTabPane::layout() {
    Rect area = getClientAreaBounds();
    area.top += measureBar().y;
    for (const Page& page : pages) page.window->setBounds(nullptr, area, 0);
}

void OneTabPane::paint(IDC* dc) {
    const Rect area = getClientAreaBounds();
    widgets::fillFace(dc, area);
    const Rect bar(area.corner() + Point(2, 2), {area.width() - 4, measureBar().y - 8});
    dc->fillRect(bar, createSolidBrush(SysColor(COLOR_BTNSHADOW)));
    if (!hasPage(selected)) return;
    widgets::startText(dc, Color(255, 255, 255));
    dc->textOut(area.corner() + Point(6, 4), pages[selected].title);
}

} // namespace

ITabPane* createOneTabPane() { return new OneTabPane; }
