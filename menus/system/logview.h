#pragma once

#include "base/ienum.h"
#include "menus/system/loglines.h"
#include "wtk/edit/icombobox.h"
#include "wtk/widget/scrollbar.h"

// The router's log as three columns: time, topics, and the message on as many lines as it needs. While the
// view shows the newest line it follows the store; scrolled back, it holds still and pauses the store. The
// store outlives the view, and reports changes only to the view that was made last.
class LogView : public IWindow {
public:
    static constexpr int lineHeight = 15;

    LogView(LogStore& store, IEnum* topicNames);
    ~LogView() override { leaveStore(); }

    void setFilterCombo(IComboBox* combo); // its text is "all", or the name of the one log to show

    void realize(IWindow* parent) override;
    void destroyed() override;
    Point computeSize(int width, int height) override;
    void layout() override;
    void paint(IDC* dc) override;
    IWindow* getTooltipWindow(const Point& point) override;

    int getDialogCode(const MSG*) override { return DLGC_WANTARROWS; }
    void onFocus() override {}
    bool onKeyDown(int key, int) override;
    bool onLButtonDown(int, const Point&) override;
    bool onMouseWheel(int, const Point&, int distance) override;

    // For tests and benchmarks: the entries' rows, and the first line in sight.
    LogLines& getLines() { return lines; }
    int getTopLine() const { return scrollBar->getValue(); }

private:
    Rect getTextArea(); // beside the scroll bar
    int getPage();
    int getLastTopLine() { return std::max(0, lines.size() - getPage()); }
    int getWrapWidth();
    IDC* createMeasuringDC();
    string getTopicText(const LogEntry& entry);
    void paintEntry(IDC* dc, const Rect& row, const LogEntry& entry);

    void rebuildLines(int wrapWidth);
    void showEnd();
    void scrollBy(int distance);
    void setFollowing(bool follow);

    void onScroll(ScrollEvent* event);
    void onStoreChanged(IEvent*);
    void onRefresh(IEvent*);
    void onFilterChanged(IEvent*);
    void onTopicsChanged(IEvent*) { invalidate(false); }
    bool isObserver() const { return store.getObserver() == storeListener; }
    void leaveStore();

    LogStore& store;
    const Reference<IEnum> topicNames;
    const Reference<ScrollBar> scrollBar = createScrollBar(true);
    Reference<IComboBox> filterCombo;
    const Reference<EventListener> storeListener = bindMember(this, &LogView::onStoreChanged);
    const Reference<EventListener> topicListener = bindMember(this, &LogView::onTopicsChanged);
    const Reference<EventListener> filterListener = bindMember(this, &LogView::onFilterChanged);

    string filter; // empty: all logs
    LogLines lines;
    bool following = true;
    bool isBehind = false; // the store has changed since the lines were made
    unsigned refreshTimer = noTimer;
    int timeWidth = 0; // of the first column; measured when the view is realized
    int wheelRest = 0;
};

// The window of the launcher's entry "Log": a LogView below a combo box that chooses the log.
IWindow* createLogWindow(LogStore& store, IEnum* topicNames, IEnum* logNames);
