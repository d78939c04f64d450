#include "api/message/message.h"
#include "api/object/iobject.h"
#include "api/owners/iobjectquery.h"
#include "ui/objwin/runwindow.h"
#include "ui/objwin/windows.h"
#include "ui/table/itable.h"
#include "ui/tablepane/itablepane.h"
#include "wtk/panes/surroundedpane.h"

namespace {

bool hasFields(IObject* object) {
    nv::message fields;
    object->pack(fields);
    return fields.flatSize() > nv::message().flatSize();
}

class QueryWindow : public RunWindow {
public:
    QueryWindow(IObjectQuery* query, int layout, bool closeWhenStopped, bool followNewest);
    void* cast(unsigned id) override {
        return id == ITablePane::castId ? getTablePane() : RunWindow::cast(id);
    }
    ITablePane* getTablePane() const { return results; }

private:
    void placeArguments();
    void placeResults(bool followNewest);

    void start() override { query->start(nullptr); }
    void stop() override { query->stop(); }
    void closed() override {
        query->clearStateListener();
        stop();
    }

    const Reference<IObjectQuery> query;
    const Reference<ITablePane> results = createTablePane(false, true);
};

QueryWindow::QueryWindow(IObjectQuery* query, int layout, bool closeWhenStopped, bool followNewest)
    : RunWindow(query->getArguments(), layout, createFrameFor(query->getArguments(), 0), closeWhenStopped),
      query(query) {
    const bool hasArguments = hasFields(object);
    if (hasArguments) {
        placeArguments();
    } else { // the hidden pane still updates the status fields, and is destroyed with the frame
        pane->getWindow()->setVisible(false);
        frame->add(pane->getWindow());
    }
    placeResults(followNewest);
    if (!hasArguments) start();
    query->setStateListener(createStateListener());
    showTitle(query->isRunning());
}

void QueryWindow::placeArguments() {
    SurroundedPane* top = createSurroundedPane(0, 0);
    frame->setTop(top);
    top->setCenter(pane->getWindow());
    top->setRight(makeRunButtons(true));
    results->setMargins({0, 6, 0, 0});
}

void QueryWindow::placeResults(bool followNewest) {
    results->setToolbar(toolbar);
    results->getTable()->setAutoScroll(followNewest);
    results->setMap(query->getResultMap());

    SurroundedPane* body = createSurroundedPane(0, 0);
    frame->setCenter(body);
    body->setCenter(castTo<IWindow>(results));
    statusBar = createStatusBar();
    body->setBottom(statusBar);
    constexpr int countWeight = 10;
    results->getTable()->setStatusText(createStatusText(statusBar, addStatusPart(countWeight)));
}

} // namespace

ObjectPaneWindow* createQueryWindow(IObjectQuery* query, int layout, bool closeWhenStopped,
                                    bool followNewest) {
    return new QueryWindow(query, layout, closeWhenStopped, followNewest);
}
